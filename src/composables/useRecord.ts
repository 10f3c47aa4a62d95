import { reactive } from 'vue'
import { isWarning } from '@common/conversation'
import type { ApiResult } from '@common/protocol'
import { dataOf } from '@/api/request'
import { readAs } from '@/api/saves'
import { onAppEvent } from '@/kit/events'
import { toast } from '@/kit/feedback'
import { onRefused, onShowAgain, usePage, usePageIfAny } from '@/kit/page'
import { topPage } from '@/kit/stack'
import { failureText, newestOnly } from '@/utils/async'
import { useReading } from './useReading'

interface Options<Data> {
  /** For forms: never read again by itself, since that would wipe what was typed. */
  once?: boolean
  /** For forms that do follow what is stored, until the user has entered something. */
  isEdited?(): boolean
  /** After each good read. */
  onRead?(record: Data): unknown
}

export interface RecordSource<Data> {
  record?: Data
  /** Why the last read failed; empty while one runs. */
  failure: string
  reload(): Promise<void>
  /** The same once the page is shown and no dialog is open over it, whose copies would be out of date. */
  reloadWhenFree(): unknown
}

/**
 * A record, read at once, whenever the page is shown again, when another firm may have answered, and
 * after a refusal, since a colleague may have been quicker. `RecordView` shows it.
 */
export function useRecord<Data>(
  read: () => Promise<ApiResult<Data>>,
  { once, isEdited, onRead }: Options<Data> = {},
) {
  const page = usePageIfAny()?.page
  const ask = newestOnly(() => readAs(page, read))
  if (isEdited) usePage().isEdited = isEdited

  async function readRecord() {
    source.failure = ''
    try {
      const reply = await ask()
      if (!reply) return
      const record = dataOf(reply)
      return () => {
        source.record = record
        onRead?.(record)
      }
    } catch (reason) {
      source.failure = failureText(reason)
      // The record on screen stays, and may be out of date now. One that was left concerns nobody.
      if (source.record && page === topPage.value) toast(source.failure)
    }
  }

  const { readNow: reload, readWhenFree: reloadWhenFree } = useReading({
    read: readRecord,
    isFilled: () => !!source.record,
    failure: () => source.failure,
    manual: once,
  })
  const source = reactive({ failure: '', reload, reloadWhenFree }) as RecordSource<Data>
  reload()
  if (!once) {
    onShowAgain(reloadWhenFree)
    onRefused(reloadWhenFree)
    // So the service tells what another firm has done, but not with which record.
    onAppEvent('userChatMsg', (message) => isWarning(message) && reloadWhenFree())
  }
  onAppEvent('reconnected', () => source.failure && reloadWhenFree())
  return source
}

/** What no single reply brings, read once; `assemble` fails with a text for the user. */
export const useAssembled = <Data>(assemble: () => Promise<Data>) =>
  useRecord(async () => ({ code: 200, msg: '', data: await assemble() }), { once: true })
