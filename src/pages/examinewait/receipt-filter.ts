import { DELIVERY_RECEIPT_STATES } from '@common/delivery-receipt'
import { getStorage } from '@/kit/storage'

export interface StatusChoice {
  status?: number | string
  label: string
}

/** Labels by status, as JSON, for a service with states of its own. The app only reads it. */
const STATUS_TABLE = 'express_remain_status'

function storedChoices(): StatusChoice[] {
  try {
    const table: Record<string, string> = JSON.parse(getStorage(STATUS_TABLE))
    return Object.entries(table).map(([status, label]) => ({ status, label }))
  } catch {
    return []
  }
}

/** What the list of receipts can be narrowed to: the stored table's states, or else our own. */
export function statusChoices(): StatusChoice[] {
  const stored = storedChoices()
  return [{ label: '全部' }, ...(stored.length ? stored : DELIVERY_RECEIPT_STATES)]
}
