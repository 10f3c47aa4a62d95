import { reactive } from 'vue'
import type { Check } from '@common/check'
import { appEvents, onAppEvent, type AppEvents } from '@/kit/events'
import { messageBar } from '@/kit/feedback'
import { showFailure } from '@/kit/fields'
import { navigateBack, navigateTo, type PageQuery } from '@/kit/navigation'
import { onNavigationBarButtonTap, usePage, useQuery } from '@/kit/page'
import type { Route } from '@/kit/page-table'
import { stack } from '@/kit/stack'
import { useBusy } from './useBusy'
import { useGuardedPage, useUnsaved } from './useUnsaved'

interface Options<Line, Event extends keyof AppEvents> {
  /** The app-wide event by which the line goes back to its form. */
  event: Event
  /** What the page shows where the query brings no line. */
  empty: Line
  /** Run in order. The text of the first that fails is shown, and the page stays. */
  checks(line: Line): Check[]
  /** How a failed check is shown; in the message bar where absent. */
  say?(text: string): void
  /** What the event carries: the line with its figures, and its place in the form. */
  result(line: Line): AppEvents[Event]
}

/** The form's side: opens an editor with a copy of the line. `place` tells where the line stands. */
export const openLineEditor = (route: Route, line: object, place: PageQuery) =>
  navigateTo(route, { item: JSON.stringify(line), ...place })

/** The form's side: takes the line back. Forms further down the stack did not ask for it. */
export function onLineEdited<
  Event extends keyof AppEvents,
  // Several editors share an event; the form knows which of them it opens.
  Line extends AppEvents[Event] = AppEvents[Event],
>(event: Event, handler: (line: Line) => unknown) {
  const { page } = usePage()
  const unsaved = useUnsaved()
  onAppEvent(event, (line) => {
    if (stack.value.at(-2) !== page) return
    handler(line as Line)
    unsaved.mark()
  })
}

/** The line that the page was opened with; undefined where its address is damaged. */
export function useQueryLine<Line extends object>(): Line | undefined {
  const { item = '' } = useQuery()
  try {
    return JSON.parse(item)
  } catch {
    return undefined
  }
}

/**
 * A page that edits one line of the form below it; answers the line for its fields to write.
 * The title bar's button hands the line back, and going back drops it after a question.
 */
export function useLineEditor<Line extends object, Event extends keyof AppEvents>(
  options: Options<Line, Event>,
) {
  const line = reactive({ ...options.empty, ...useQueryLine() }) as Line
  useGuardedPage()

  const { run: save } = useBusy(() => {
    const fault = showFailure(options.checks(line))
    if (fault) return (options.say ?? messageBar.error)(fault)
    // A reload keeps this page, but not the form that is to take the line.
    if (!stack.value.at(-2)) return messageBar.error('原单据已关闭，请返回后重新编辑')
    appEvents.emit(options.event, options.result(line))
    return navigateBack()
  })
  onNavigationBarButtonTap(save)

  return line
}
