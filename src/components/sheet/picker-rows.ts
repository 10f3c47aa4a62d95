import type { ListSource } from '@/composables/usePagedList'

/** What a picker offers, and what it says of a row beside its label. */
export interface PickerRows<Row> {
  /** The rows themselves, or the list function that is asked for them at each opening. */
  from: Row[] | ListSource<Row>
  caption?: (row: Row) => string
  note?: (row: Row) => string | null | undefined
  chosen?: (row: Row) => boolean
  /** Leads each row with the first two characters of its label. */
  badges?: boolean
  /** Adds a search bar that fills this field of the list function's query. */
  search?: {
    field: string
    placeholder: string
    /** Leaving the bar searches too. */
    onLeave?: boolean
  }
  empty?: string
  /** There are only a few: the sheet is no higher than they need, though it has to ask for them. */
  few?: boolean
}
