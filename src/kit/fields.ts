/** Each kind of form row, and where its label stands. */
const LABELS = '.van-cell__title, .amount-field > header > span, .picture-field > figcaption'
const ROWS = '.van-cell, .amount-field, .picture-field'

const labelOf = (title: Element) => title.textContent.replace(/[:：\s]/g, '')

function isEmpty(row: Element) {
  const holds = (selector: string) => !!row.querySelector(selector)
  const inputs = [...row.querySelectorAll<HTMLInputElement>('input, textarea')]
  return (
    holds('.placeholder, .empty') ||
    (holds('[role=radio]') && !holds('[aria-checked=true]')) ||
    // A figure that must be given is 0 at first.
    inputs.some(({ value }) => Number(value) === 0)
  )
}

/** Brings the empty field that a notice names into view; without one, nothing moves. */
export function showFieldNamedIn(notice: string) {
  const titles = [...document.querySelectorAll(`.page:not(.covered) :is(${LABELS})`)]
  const [named] = titles
    .filter((title) => labelOf(title) && notice.includes(labelOf(title)))
    .sort((one, other) => labelOf(other).length - labelOf(one).length)
    .map((title) => title.closest(ROWS)!)
    .filter(isEmpty)
  named?.scrollIntoView({ block: 'nearest', behavior: 'smooth' })
}
