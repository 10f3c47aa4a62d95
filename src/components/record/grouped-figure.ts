import { h, type FunctionalComponent } from 'vue'

const LONG_FIGURE = /^(\D?-?)(\d{4,})(\.\d+)?$/

/**
 * A figure and its unit, with a gap after each three digits. The gap is style alone, so the text
 * stays whole. What has neither decimals nor a unit may be an id or a telephone, and has no gaps.
 */
export const GroupedFigure: FunctionalComponent<{ text: string; unit?: string }> = ({
  text,
  unit,
}) => {
  const [, sign, whole, decimals = ''] = LONG_FIGURE.exec(text) ?? []
  const unitShown = unit && h('span', { class: 'unit' }, unit)
  if (!whole || !(decimals || unit)) return unitShown ? [text, unitShown] : text
  const groups = whole.match(/\d{1,3}(?=(\d{3})*$)/g)!
  const last = groups.pop() + decimals
  return [sign, ...groups.map((group) => h('span', { class: 'thousands' }, group)), last, unitShown]
}
GroupedFigure.props = ['text', 'unit']

/** How wide a figure is, in digits: a point is half as wide, and a gap a quarter. Words are 0. */
export function digitsWide(figure: string) {
  const [, whole, decimals = ''] = /^\D?(-?\d+)(\.\d+)?$/.exec(figure) ?? []
  if (!whole) return 0
  return figure.length - (decimals ? 0.5 : 0) + Math.floor((whole.length - 1) / 3) / 4
}
