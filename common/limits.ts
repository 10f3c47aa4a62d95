// What no real deal reaches: a figure beyond these is a slip of the finger.

/** On one line. */
export const MOST_TONNES = 1_000_000
export const TOO_HEAVY = `重量不能超过${MOST_TONNES}吨`

/** Of one line on one truck, loaded or sold. More was meant as kilograms, or lost its decimal mark. */
export const MOST_ON_A_TRUCK = 200

/** Yuan. */
export const LEAST_AMOUNT = 0.01

/** Keeps every sum of money exact to the cent in a double. */
export const LARGEST_FIGURE = 1e12
export const TOO_MUCH = '金额过大，请核对重量和单价'

/** Of a payment period. */
export const MOST_DAYS = 3650
export const TOO_LONG = `账期天数不能超过${MOST_DAYS}天`
