/** Lets so many pieces of work run side by side. The others wait, and start in their order. */
export function createLanes(count: number) {
  const waiting: (() => void)[] = []
  let free = count

  return async <Result>(work: () => Promise<Result>) => {
    if (free) free--
    else await new Promise<void>((start) => waiting.push(start))
    try {
      return await work()
    } finally {
      const startNext = waiting.shift()
      if (startNext) startNext()
      else free++
    }
  }
}
