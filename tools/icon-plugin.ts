import { readdirSync } from 'node:fs'
import { basename, resolve } from 'node:path'
import type { Plugin } from 'vite'

const folder = resolve('src/assets/icons')

const BASE = `
.van-icon { position: relative; display: inline-block; line-height: 1; font-style: normal; vertical-align: -0.125em }
.van-icon::before { content: ''; display: block; width: 1em; height: 1em; background: currentColor; mask: var(--glyph) center / contain no-repeat }
.van-cell > .van-icon { display: flex; align-items: center }
`

/**
 * One chevron, turned: the browser has drawn it before the first page opens, which needs its left
 * one.
 */
export const TURNED = {
  'arrow-down': 'rotate(90deg)',
  'arrow-left': 'scaleX(-1)',
  'arrow-up': 'rotate(-90deg)',
}

const glyph = (name: string, file = name) =>
  `.van-icon-${name} { --glyph: url("@/assets/icons/${file}.svg") }`

/** Puts our own glyphs in place of Vant's icon font: NAME.svg is `<VanIcon name="NAME">`. */
export function icons(): Plugin {
  return {
    name: 'kestrine:icons',
    enforce: 'pre',
    load(id) {
      if (!id.endsWith('/vant/es/icon/index.css')) return
      const rules = readdirSync(folder).map((file) => glyph(basename(file, '.svg')))
      const turned = Object.entries(TURNED).map(
        ([name, turn]) =>
          `${glyph(name, 'arrow')} .van-icon-${name}::before { transform: ${turn} }`,
      )
      return [BASE, ...rules, ...turned].join('\n')
    },
  }
}
