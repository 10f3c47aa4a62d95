const FIGURE_WITH_UNIT = /^(.?-?[\d,.]+) ?(元\/吨|元|吨|天|件|%)$/

/** A value as its figure and its unit, given or written after it. No figure has no unit. */
export function splitUnit(value: string | number | null | undefined, given?: string) {
  const text = String(value ?? '')
  const [, figure = text, unit = given] = (!given && FIGURE_WITH_UNIT.exec(text)) || []
  return { figure, unit: figure && unit }
}
