/** A payment that was made. */
export interface Payrecord {
  id: number
  payPrice: number
  payTime: string
}
