// Names that the compiler cannot check: page files, glyphs, pictures and dictionaries.
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { basename } from 'node:path'
import { expect, test } from 'vitest'
import { pages } from '@/pages'
import { isSave } from '@server/cloud/sent-saves'
import { areas } from '@server/service/areas'
import { TURNED } from '../tools/icon-plugin'

const filesIn = (folder: string) => readdirSync(folder, { recursive: true, encoding: 'utf8' })

/**
 * Paths are relative to the working directory, so the tests have to run from the project's root.
 * The lookbehind drops `a.test.ts` and `a.d.ts`, and the extension drops the folders that a
 * recursive listing also returns.
 */
const sources = ['src', 'common', 'server']
  .flatMap((folder) => filesIn(folder).map((file) => `${folder}/${file}`))
  .filter((file) => /(?<!\.test|\.d)\.(ts|vue)$/.test(file))
  .map((file) => ({ file, text: readFileSync(file, 'utf8') }))

const dictionaries = areas.flatMap((area) => Object.keys(area.dictionaries ?? {}))
const isGlyph = (name: string) => name in TURNED || existsSync(`src/assets/icons/${name}.svg`)
// Tiles name a picture in the same field in which buttons name a glyph.
const isGlyphOrTile = (name: string) =>
  isGlyph(name) || existsSync(`public/static/menu/${name}.svg`)

// Each row holds a kind of name, a pattern whose one group captures the name, and the check for
// it. The patterns need their g flag, as matchAll throws without it.
test.each<[string, RegExp, (name: string) => boolean]>([
  ['route', /['"`]\/pages\/([\w/-]+)['"`?]/g, (name) => name in pages],
  [
    'dictionary',
    /(?:useDict\(|getDicts\(|dictionary:)\s*'(\w+)'/g,
    (name) => dictionaries.includes(name),
  ],
  ['glyph', /(?:<VanIcon[^>]*\sname|\s(?:left-|right-)?icon)="([\w-]+)"/g, isGlyph],
  ['icon', /\bicon: '([\w-]+)'/g, isGlyphOrTile],
  ['picture', /['"`(](\/static\/[\w/-]+\.\w+)/g, (name) => existsSync(`public${name}`)],
])('every %s that the code names exists', (_, pattern, exists) => {
  const named = sources.flatMap(({ file, text }) =>
    [...text.matchAll(pattern)].map(([, name]) => ({ file, name })),
  )
  // Without this, a pattern that has stopped matching would pass the next check with an empty
  // list.
  expect(named).not.toEqual([])
  expect(named.filter(({ name }) => !exists(name))).toEqual([])
})

test('what the app posts as a reading, and so may send twice, is none of the saves', () => {
  // The lookahead wants a bracket right after the name, so an import of it is no call.
  const calls = sources.flatMap(({ text }) => [
    ...text.matchAll(/\breadByPost\b(?=[<(])[^'`]*['`](.+?)['`]/g),
  ])
  expect(calls).not.toEqual([])
  const saves = calls.filter(([, url]) => isSave({ method: 'post', url }))
  expect(saves.map(([, url]) => url)).toEqual([])
})

test('no dictionary is declared twice', () => {
  expect(dictionaries.filter((name, at) => dictionaries.indexOf(name) !== at)).toEqual([])
})

test('a state has one colour in all dictionaries', () => {
  const entries = areas.flatMap((area) => Object.values(area.dictionaries ?? {}).flat())
  const styled = entries.filter(([, , style]) => style)
  // For a repeated label the map keeps the last style, so an earlier entry with another one is
  // listed: of red and then blue, the red one.
  const styleOf = new Map(styled.map(([, label, style]) => [label, style]))
  expect(styled.filter(([, label, style]) => styleOf.get(label) !== style)).toEqual([])
})

test('the page files are just those of the page table', () => {
  // Only a file inside a folder whose own name starts with a small letter counts as a page:
  // `my/my.vue` gives `my/my`, `my/Card.vue` gives nothing.
  const names = filesIn('src/pages').flatMap(
    (file) => /^(.*\/[a-z][^/]*)\.vue$/.exec(file)?.[1] ?? [],
  )
  expect(names.sort()).toEqual(Object.keys(pages).sort())
})

test('what the foot of a detail page offers is tried in src/pages/actions', () => {
  const tables = filesIn('src/pages/actions').map((file) =>
    readFileSync(`src/pages/actions/${file}`, 'utf8'),
  )
  const named = [...tables.join().matchAll(/\bpage: '(.+?)'/g)].map(([, page]) => page)
  const tried = sources.filter(({ file }) => named.some((page) => file === `src/pages/${page}.vue`))
  const offering = sources.filter(
    ({ file, text }) => /<(Action|Approval)Bar\b/.test(text) && !file.startsWith('src/components'),
  )
  // A page counts as tried if a table names it, or if a named page's text has its file name
  // between a slash and a quote, as an import does.
  const missing = offering.filter(
    ({ file }) =>
      !tried.some((page) => page.file === file || page.text.includes(`/${basename(file)}'`)),
  )
  expect(missing.map(({ file }) => file)).toEqual([])
})
