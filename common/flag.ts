// A yes/no field travels as 1 or 0, and a real service may send either as text.

export const YES = 1
export const NO = 0

type Flag = number | string | null | undefined

export const isYes = (flag: Flag) => Number(flag) === YES

/** A flag that is missing says neither yes nor no. */
export const isNo = (flag: Flag) => String(flag) === String(NO)
