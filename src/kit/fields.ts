import { firstFailure, type Check } from '@common/check'

/** The button that stands in the place of what a goods line lacks. */
const LACK = 'button.text-warning'
/** The labels of fields, and what each stands in. A goods line shows what its own page edits. */
const LABELS = `.van-cell__title, .amount-field > header > span, .required, .goods-line dt, ${LACK}`
const ROWS = '.van-cell, .amount-field, .picture-field, .chain-tiles, dl > div, .info-card'

/** What the field says where it holds nothing, such as "请选择承运商". */
const hintIn = (row: Element) =>
  row.querySelector('.placeholder')?.textContent ??
  row.querySelector<HTMLInputElement>('input, textarea')?.placeholder ??
  ''

/** Without the words that all notices and hints have. */
const subjectOf = (text: string) => text.replace(/请|选择|输入|填写|上传|不能为空|[:：\s]/g, '')

/**
 * How many characters of a label stand in the notice; 0 where fewer than half do. Many notices use
 * other words: "请选择收货地址" is said of "详细地址".
 */
function likeness(label: string, notice: string) {
  const characters = [...subjectOf(label)]
  const shared = characters.filter((character) => notice.includes(character)).length
  return shared > 1 && shared * 2 >= characters.length ? shared : 0
}

const isRequired = (row: Element) =>
  row.matches('.van-cell--required') || !!row.querySelector('.required')

const textsIn = (row: Element) =>
  [...row.querySelectorAll<HTMLInputElement>('input, textarea')].map(({ value }) => value)

const shownIn = (row: Element) => row.querySelector('dd')?.textContent ?? ''

const isNegative = (row: Element) =>
  [shownIn(row), ...textsIn(row)].some((text) => parseFloat(text) < 0)

function isEmpty(row: Element) {
  const holds = (selector: string) => !!row.querySelector(selector)
  const shown = shownIn(row)
  return (
    row.matches(LACK) ||
    holds('.placeholder, .empty') ||
    (holds('[role=radio]') && !holds('[aria-checked=true]')) ||
    (holds('.file-picker') && !holds('.file-tile')) ||
    ['-', '暂无'].includes(shown) ||
    // A figure that must be given is 0 at first.
    parseFloat(shown) === 0 ||
    textsIn(row).some((text) => Number(text) === 0)
  )
}

const openTick = () =>
  document.querySelector('.page:not(.covered) [role=checkbox][aria-checked=false]')

/** The field that a notice is about, or else the first that is still to be filled. */
function fieldNamedIn(notice: string) {
  if (notice.includes('勾选')) return openTick()
  // Before a colon stands the line, and a building site's name may hold any word.
  const subject = subjectOf(notice.replace(/^.*：(?=.)/, ''))
  const fields = [...document.querySelectorAll(`.page:not(.covered) :is(${LABELS})`)].map(
    (title) => {
      const row = title.closest(ROWS) ?? title
      const [label, hint] = [title.textContent, hintIn(row)]
      const score = Math.max(likeness(label, subject), likeness(hint, subject))
      // Of fields that fit alike, a required one goes first. Of two lines with this field, the one without
      // a figure goes before one with a typed 0.
      const first = (isRequired(row) ? 0.5 : 0) + (textsIn(row).includes('') ? 0.25 : 0)
      return { row, score: score && score + first }
    },
  )
  const named = fields
    .filter(({ score }) => score)
    .sort((one, other) => other.score - one.score)
    .map(({ row }) => row)
  const isMissing = (row: Element) => isRequired(row) && isEmpty(row)
  const negative = notice.endsWith('不能小于0') ? named.find(isNegative) : undefined
  return negative ?? named.find(isEmpty) ?? named[0] ?? fields.map(({ row }) => row).find(isMissing)
}

/** The text of the first failed check of a form, whose field is brought into view. */
export function showFailure(checks: Check[]) {
  const fault = firstFailure(checks)
  if (fault) fieldNamedIn(fault)?.scrollIntoView({ block: 'nearest', behavior: 'smooth' })
  return fault
}
