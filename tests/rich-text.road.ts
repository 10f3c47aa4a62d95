/*
 * Bundles the HTML cleaner, loads it into a browser page and compares its output with the expected
 * markup, case by case.
 */
import { resolve } from 'node:path'
import { expect, test } from '@playwright/test'
import { build, type Rollup } from 'vite'

/**
 * Each pair is the input and the exact result. A "<" that starts no real tag has to survive as
 * text, as in a<b or <PO12>, while an unwanted tag such as o:p goes and its text stays.
 */
const CASES = [
  ['<p><b>螺纹钢</b><script>alert(1)</script></p>', '<p><b>螺纹钢</b></p>'],
  ['<img src="/files/a.png" onerror="alert(1)">', '<img src="/files/a.png">'],
  ['<p class="van-overlay"><input type="password"></p>', '<p></p>'],
  ['<a href="javascript:alert(1)">a</a>', '<a>a</a>'],
  ['到货量<PO数量时，余款暂不支付', '到货量&lt;PO数量时，余款暂不支付'],
  ['见<PO12>：a<b 时付5%，<3天', '见&lt;PO12>：a&lt;b 时付5%，&lt;3天'],
  [
    '<!-- 5<6 --><o:p>一</o:p><br/><p style="color: red">二</p>',
    '一<br><p style="color: red">二</p>',
  ],
  ['<<img src=x onerror=alert(1)>', '&lt;<img src="x">'],
  ['<a href="//elsewhere.test">a</a>', '<a>a</a>'],
  [
    '<a href="https://elsewhere.test" target="_top">a</a>',
    '<a href="https://elsewhere.test" target="_blank" rel="noopener noreferrer">a</a>',
  ],
]

// The cleaner relies on a real browser's parser, which the unit tests' DOM is not.
test('formatted text from outside keeps its formatting and nothing that acts', async ({ page }) => {
  // The bundle stays in memory and defines a global named html, through which the page reaches
  // cleanHtml. No config file is read, so the path aliases are given here.
  const [{ output }] = (await build({
    configFile: false,
    resolve: { alias: { '@': resolve('src'), '@common': resolve('common') } },
    logLevel: 'warn',
    build: { write: false, lib: { entry: 'src/utils/html.ts', name: 'html', formats: ['iife'] } },
  })) as Rollup.RollupOutput[]
  await page.addScriptTag({ content: output[0].code })

  for (const [given, shown] of CASES) {
    // JSON.stringify turns the input into a quoted literal, so its quotation marks cannot break
    // the script.
    expect(await page.evaluate(`html.cleanHtml(${JSON.stringify(given)})`)).toBe(shown)
  }
})
