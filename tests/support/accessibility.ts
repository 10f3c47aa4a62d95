import type { Page } from '@playwright/test'
import axe from 'axe-core'

/** The colours of the title bars and the tab bar are given; nothing else may be this faint. */
const GIVEN_COLOURS = ['#1777ff', '#7a7e83']

/** What axe finds against WCAG 2.1 A and AA in the part of the page that is in reach. */
async function axeFaults(page: Page) {
  if (await page.evaluate(() => !('axe' in window))) await page.evaluate(axe.source)
  const { violations } = await page.evaluate(() =>
    (window as unknown as { axe: typeof axe }).axe.run(
      { exclude: ['.page.covered'] },
      {
        runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa'],
        resultTypes: ['violations'],
        iframes: false,
      },
    ),
  )
  return violations.flatMap(({ id, nodes }) =>
    nodes.flatMap(({ html, any: [check] }) => {
      const colours = id === 'color-contrast' ? [check.data.fgColor, check.data.bgColor] : []
      if (colours.some((colour) => GIVEN_COLOURS.includes(colour))) return []
      return [id, ...colours, html.replace(/ data-v-\w+=""/g, '').slice(0, 120)].join(' ')
    }),
  )
}

/** Targets too small for a finger, buttons whose text breaks, and content beyond the screen. */
const sizeFaults = (page: Page) =>
  page.locator('.page:not(.covered)').evaluate((screen) => {
    const LEAST = 39.5
    const faults: string[] = []
    const controls = 'button, input, a[href], [tabindex="0"]:not([role=dialog], [role=radiogroup])'

    for (const control of screen.querySelectorAll<HTMLElement>(controls)) {
      const { width, height } = control.getBoundingClientRect()
      if (!width || control.matches(':disabled')) continue
      const text = control.innerText.trim() || control.ariaLabel || control.className
      const name = `<${control.localName}> ${text.slice(0, 20)}`
      if (width < LEAST || height < LEAST) faults.push(`${name} is ${width | 0} × ${height | 0}`)

      if (!control.matches('.van-button, .link, [role=tab], [role=menuitem]')) continue
      const label = control.querySelector<HTMLElement>('.van-button__text')
      const wraps = label && label.offsetHeight > 2 * parseFloat(getComputedStyle(label).fontSize)
      if (wraps || control.scrollWidth > control.clientWidth + 1) faults.push(`${name} breaks`)
    }

    const boxes = 'main, .card, .page-footer, .nav-bar, .figure-grid, .sheet-body'
    for (const box of screen.querySelectorAll<HTMLElement>(boxes)) {
      if (box.scrollWidth > box.clientWidth + 1) {
        faults.push(`${box.className || box.localName} overflows: ${box.innerText.slice(0, 20)}`)
      }
    }
    return faults
  })

export const faultsOf = async (page: Page) => [
  ...(await axeFaults(page)),
  ...(await sizeFaults(page)),
]
