import { onAppEvent } from '@/kit/events'

/**
 * For what a page reads beside its record, such as a choice or a preset. The user is told of a failure
 * once, and it is read again once the line is back.
 */
export function useSideReading<Args extends unknown[]>(read: (...args: Args) => Promise<unknown>) {
  let missed: Args | undefined

  async function readNow(...args: Args) {
    missed = undefined
    try {
      await read(...args)
    } catch (reason) {
      missed = args
      throw reason
    }
  }

  onAppEvent('reconnected', () => missed && readNow(...missed).catch(() => {}))
  return readNow
}
