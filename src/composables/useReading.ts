import { isBehind, startReading } from '@/api/saves'
import { onAppEvent } from '@/kit/events'
import { holdPage } from '@/kit/hold'
import { usePage, useReadWhenFree, watchCopies } from '@/kit/page'

interface Reading {
  /** Answers what shows the reply, or nothing where there is nothing new to show. */
  read(): Promise<(() => unknown) | undefined>
  /** Whether an earlier reply is on screen. */
  isFilled(): boolean
  /** Read again only where the user asks for it. */
  manual?: boolean
}

/**
 * How a machine reads what its page shows, while the user goes on there. Forms, dialogs and questions
 * start from what is shown. So a reply that comes when one of them is open already is left out, and the
 * page is read again afterwards; and it takes no taps while it reads what the user has just saved.
 */
export function useReading({ read, isFilled, manual }: Reading) {
  const context = manual ? undefined : usePage()

  async function readNow() {
    if (!context) return void (await read())?.()
    const isCopied = watchCopies(context)
    const letGo = isBehind(context.page) ? holdPage(context) : undefined
    const end = startReading(context.page)
    try {
      const show = await read()
      const isShown = !!show && !(isFilled() && isCopied())
      end(isShown)
      if (isShown) show()
      else if (show) readWhenFree()
    } finally {
      letGo?.()
    }
  }

  const readWhenFree = context ? useReadWhenFree(readNow) : readNow
  if (context) onAppEvent('savedLate', readWhenFree)
  return { readNow, readWhenFree }
}
