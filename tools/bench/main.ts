/*
 * Each measure gets a server started just for it, while one browser serves them all. They run
 * strictly in turn, so that no two compete for the processor, and a measure's figures are printed
 * as soon as it ends.
 */
import { readdirSync } from 'node:fs'
import { chromium } from '@playwright/test'
import { browserOptions } from '../../tests/support/browser'
import { TestServer } from '../../tests/support/server'
import type { Measure } from './measure'

/** Runs every file in measures/, or those whose names hold the argument, and prints the figures. */

const folder = new URL('measures/', import.meta.url)
const files = readdirSync(folder).filter((file) => file.includes(process.argv[2] ?? ''))
const browser = await chromium.launch(browserOptions())

for (const file of files) {
  const measure: Measure = (await import(new URL(file, folder).href)).default
  const server = await new TestServer().start()
  const figures = await measure({ browser, server }).finally(() => server.dispose())
  for (const { name, value, unit, atMost } of figures) {
    // A value equal to its aim counts as within it.
    const aim = atMost ? ` (${value <= atMost ? 'within' : 'OVER'} the aim of ${atMost})` : ''
    console.log(`${value.toFixed(1).padStart(9)} ${unit.padEnd(3)} ${name}${aim}`)
  }
}
await browser.close()
