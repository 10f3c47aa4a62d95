import { watch } from 'vue'

/** Wraps a call so that one that is superseded ends at once, with undefined. */
export function newestOnly<Args extends unknown[], Result>(
  call: (...args: Args) => Promise<Result>,
) {
  let supersede = () => {}
  return async (...args: Args): Promise<Result | undefined> => {
    supersede()
    const superseded = new Promise<undefined>((end) => (supersede = () => end(undefined)))
    return Promise.race([call(...args), superseded])
  }
}

export const wait = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms))

/** Settles once the condition, which does not hold yet, does. */
export const until = (condition: () => boolean) =>
  new Promise<unknown>((resolve) => watch(condition, resolve, { once: true }))

/** What to tell the user of a failed call. A fault of our own is logged instead of shown. */
export function failureText(reason: unknown) {
  if (typeof reason === 'string') return reason || '加载失败'
  console.error(reason)
  return '加载失败'
}

/** Work that never overlaps itself: all calls made while it runs share one further run. */
export function coalesced<Result>(work: () => Promise<Result>) {
  let last: Promise<unknown> = Promise.resolve()
  let next: Promise<Result> | undefined
  function start() {
    next = undefined
    return work()
  }
  return () => (last = next ??= last.then(start, start))
}
