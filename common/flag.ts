// A yes/no field travels as 1 or 0, and a real service may send either as text, or true and false.

export const YES = 1
export const NO = 0

type Flag = boolean | number | string | null | undefined

export const isYes = (flag: Flag) => Number(flag) === YES

/** A flag that is missing says neither yes nor no. */
export const isNo = (flag: Flag) => flag === false || String(flag) === String(NO)
