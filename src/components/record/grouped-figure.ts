import { h, type FunctionalComponent } from 'vue'

/** A sum or a weight. What has no decimals may be a number of another kind, such as a telephone. */
const WITH_DECIMALS = /^(\D?-?)(\d{4,})(\.\d+)$/

/** A figure with a gap after each three digits. The gap is style alone, so the text stays whole. */
export const GroupedFigure: FunctionalComponent<{ text: string }> = ({ text }) => {
  const [, sign, whole, decimals] = WITH_DECIMALS.exec(text) ?? []
  if (!whole) return text
  const groups = whole.match(/\d{1,3}(?=(\d{3})*$)/g)!
  const last = groups.pop()
  return [sign, ...groups.map((group) => h('span', { class: 'thousands' }, group)), last + decimals]
}
GroupedFigure.props = ['text']
