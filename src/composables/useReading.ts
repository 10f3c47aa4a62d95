import { onScopeDispose, ref, watch } from 'vue'
import { ownSavesOf, startReading } from '@/api/saves'
import { onAppEvent } from '@/kit/events'
import { isAsking, toast } from '@/kit/feedback'
import { inForeground } from '@/kit/foreground'
import { holdPage } from '@/kit/hold'
import { openOver, usePage, type PageContext } from '@/kit/page'
import { readAgainOrLogIn } from '@/utils/interceptor'

/** Answers what shows the reply, or nothing where the call has failed or another has overtaken it. */
type Read = () => Promise<(() => unknown) | undefined>

interface Reading {
  read: Read
  /** Whether an earlier reply is on screen. */
  isFilled(): boolean
  /** Why the last call failed. */
  failure(): string
  /** Read again only where the user asks for it. */
  manual?: boolean
}

// Forms, dialogs and questions start from what their page shows, and what they save would undo whatever
// it does not show yet. So this is how a page follows what is stored:
//
// - It is read again while it is shown and nothing is open over it (`readWhenFree`). A reply that comes
//   over a dialog opened meanwhile is left out, and what it tells does not count as seen.
// - Once the user has saved something of it, it is behind until a reading that began after that is on
//   screen. While it is read it takes no taps, nor after a reading that failed: a tap then reads it again.

/** What takes twice as long as the last reading may never be answered, but no less and no more than this. */
const [SOONEST_MS, LATEST_MS] = [5_000, 15_000]

/** How a machine reads what its page shows, while the user goes on there. */
export function useReading(reading: Reading) {
  const context = reading.manual ? undefined : usePage()
  if (context) return followStored(context, reading)
  const show = async (how = reading.read) => void (await how())?.()
  return { readNow: () => show(), readWhenFree: () => show(), readOn: show }
}

function followStored(context: PageContext, { read, isFilled, failure }: Reading) {
  const { page, shown } = context
  page.followsStored = true

  // What stands in a sheet itself does not wait for that.
  const openBefore = page.sheets.size
  const isFree = () =>
    shown.value && page.sheets.size <= openBefore && !isAsking() && !context.isEdited?.()
  const isDue = ref(false)
  const readWhenFree = () => void (isDue.value = true)
  watch(
    () => isDue.value && isFree(),
    (goes) => goes && readNow(),
  )
  onAppEvent('savedLate', readWhenFree)

  /** How many of the user's saves are on screen. */
  let shownSaves = ownSavesOf(page)
  const isBehind = () => ownSavesOf(page) > shownSaves

  let endHold: (() => void) | undefined
  let running = 0
  let begun = 0
  /** How long the last reading took, as far as is known. */
  let took = 0
  function letGo() {
    endHold?.()
    endHold = undefined
  }
  onScopeDispose(letGo)

  /** Reads by `how`, and shows it unless the user is at work on what was shown before. */
  async function show(how: Read, isAtWork: () => boolean) {
    const end = startReading(page)
    running++
    begun = Date.now()
    const present = await how().finally(() => running--)
    if (present) took = Date.now() - begun
    const isShown = !!present && !(isFilled() && (isAtWork() || context.isEdited?.()))
    end(isShown)
    if (isShown) present()
    else if (present) {
      letGo()
      readWhenFree()
    }
    return isShown
  }

  async function readNow() {
    // A list that another page covers shows what is new before the user comes back to it.
    if (isFilled() && !inForeground.value) return readWhenFree()
    isDue.value = false
    const saves = ownSavesOf(page)
    if (isFilled() && isBehind()) endHold ??= holdPage(context, { onRefused: tryAgain })
    // The dialog by which the user has saved something may be closing still.
    const openThen = openOver(page)
    const isShown = await show(read, () => openOver(page).some((open) => !openThen.includes(open)))
    if (!isShown) return
    shownSaves = saves
    if (isBehind()) readWhenFree()
    else letGo()
  }

  async function tryAgain() {
    const waited = Date.now() - begun
    if (running && waited < Math.min(Math.max(2 * took, SOONEST_MS), LATEST_MS)) return
    if (running) took = waited
    await readNow()
    if (endHold && !running) readAgainOrLogIn(failure(), () => toast(failure()))
  }

  /** Reads more of the same, which may also tell anew what is there already. */
  const readOn = (how: Read) => show(how, () => openOver(page).length > openBefore)

  return { readNow, readWhenFree, readOn }
}
