const MULTIPLIER = 48_271
const MODULUS = 2 ** 31 - 1

/** Like `Math.random`, but a seed always gives the same numbers, so a failure can be repeated. */
export const seededRandom = (seed: number) => () => (seed = (seed * MULTIPLIER) % MODULUS) / MODULUS
