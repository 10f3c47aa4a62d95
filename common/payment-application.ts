/** An application for payment against credits. */
export interface Payapply {
  id: number
  totalPrice: number
  createTime: string
}
