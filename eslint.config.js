/*
 * Builds a flat ESLint configuration whose own rules guard the direction of imports, the
 * comparison of ids, the use of the platform and the moves between pages. The helpers turn lists
 * such as CHAIN and AREAS into rule entries, and the call at the end spreads these over file
 * patterns. Order counts there: where two entries set one rule for the same file, the later
 * replaces the earlier, so narrower patterns follow wider ones. The areas are read from the text
 * of areas.ts, so the layout of that file matters here.
 */
import { readFileSync } from 'node:fs'
import js from '@eslint/js'
import prettier from 'eslint-config-prettier'
import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'

/**
 * Tests are left out, so they may import across the border; forbidInTests brings them back for the
 * patterns that bind them too.
 */
const forbid = (files, ...patterns) => ({
  files,
  ignores: ['**/*.test.ts'],
  rules: { '@typescript-eslint/no-restricted-imports': ['error', { patterns }] },
})
/**
 * The empty ignores must follow the spread: with the one from forbid, the entry would exclude the
 * very files it names.
 */
const forbidInTests = (folders, ...patterns) => ({
  ...forbid(
    folders.map((folder) => `${folder}/*.test.ts`),
    ...patterns,
  ),
  ignores: [],
})
const layers = (...names) => ({
  group: [...names.map((name) => `@/${name}/*`), '@server/*'],
  message: 'Imports run one way; see ARCHITECTURE.md.',
})

/** The app's imports run one way: a folder uses those above it in this list, and none below. */
const CHAIN = [
  ['kit'],
  ['api'],
  ['store'],
  ['utils'],
  ['composables', 'components'],
  ['features'],
  ['pages'],
]

/**
 * Catches the alias and the relative way round it: "@/kit/x" as well as "../../src/kit/x".
 */
const appCode = {
  regex: '^@/|/src/',
  message: 'What app and server share lives in common/.',
}
const serverCode = { regex: '^@server/|/server/', message: 'common/ imports nothing of ours.' }

/**
 * Matches "../partners" and "../partners/index", but not "../partners/records".
 */
const areaIndex = {
  regex: '^\\.\\./[\\w-]+(/index)?$',
  message: "An area's index is for areas.ts alone; import the file that holds what you need.",
}

/** The areas' folders, in the order of `areas.ts`: an area builds only on those before it. */
const areasFile = readFileSync(new URL('server/service/areas.ts', import.meta.url), 'utf8')
/**
 * Takes the lines of two spaces, a name ending in Area and a comma, then finds each name's folder
 * in its import. Where no import of that form exists, match gives null and the configuration fails
 * to load, rather than leaving an area unchecked.
 */
const AREAS = Array.from(
  areasFile.matchAll(/^ {2}(\w+Area),$/gm),
  ([, area]) => areasFile.match(`{ ${area} } from './(.+)'`)[1],
)
/**
 * For areas a, b and c, the call for a yields "^\.\./(b|c)/", so a file of a may not import
 * "../b/records".
 */
const laterAreas = (at) => ({
  regex: `^\\.\\./(${AREAS.slice(at + 1).join('|')})/`,
  message: 'It comes later in areas.ts. What must happen there belongs in its `follows`.',
})

/** The files named `seed`, `demo`, `demo-…` and `…-demo`. */
const demoRecords = {
  regex: '[/-](seed|demo)$|/demo-[\\w-]+$',
  allowTypeImports: true,
  message: 'Business code stands without the demo records.',
}
/** An area's index names its own seed. */
const othersDemoRecords = { ...demoRecords, regex: `^(?!\\./seed$).*(${demoRecords.regex})` }

/** `a.id === b` and the like, except against a literal. */
const ID = '/^(id|userid|tenantid|.+Id)$/'
/**
 * The exemption looks at the right side: `id === 3` and `id !== undefined` pass, while `3 === id`
 * is reported like `a.id === b.id`.
 */
const idComparison = {
  selector: `BinaryExpression[operator=/^[!=]==$/]:not([right.type="Literal"]):not([right.name="undefined"]) > :matches(Identifier[name=${ID}], MemberExpression[property.name=${ID}], ChainExpression[expression.property.name=${ID}])`,
  message: 'An id may arrive as a number or as text: use sameId or findById of common/loose.',
}

const lookbehind = {
  selector: 'Literal[regex.pattern=/\\(\\?<[=!]/]',
  message: 'Safari before 16.4 knows no lookbehind, and runs nothing of a file that holds one.',
}

/**
 * "URL.parse" is forbidden on URL alone. ".showPopover" splits into an empty object name, which
 * becomes undefined, so the property is forbidden on whatever object it is read from.
 */
const TOO_NEW = ['AbortSignal.timeout', 'AbortSignal.any', 'URL.canParse', 'URL.parse']
  .concat('Response.json', 'document.startViewTransition', '.checkVisibility', '.showPopover')
  .map((name) => name.split('.'))
  .map(([object, property]) => ({
    object: object || undefined,
    property,
    message: 'The oldest browsers that the app runs on lack it; vite.config.ts names them.',
  }))

const MOVES = ['navigateTo', 'redirectTo', 'reLaunch', 'switchTab', 'navigateBack'].concat(
  'openAddress',
  'closeFrom',
  'reopenPage',
)

/** A page opens or closes nothing by itself once the user has left it during a call. */
const lateMove = {
  // A stack, since functions nest: entering one pushes its own flag and leaving it pops that, so
  // an await in an inner function does not mark the outer one.
  create(context) {
    /** For each function around the present place, whether it has waited for anything but a move. */
    const waited = []
    const isMove = (node) => MOVES.includes(node.callee?.name)
    // Such a callback starts out as having waited: in `load().then(() => navigateTo(page))` the
    // move is late although no await is written.
    const isCallback = ({ parent }) => /^(then|catch|finally)$/.test(parent.callee?.property?.name)
    return {
      ':function': (node) => waited.push(isCallback(node)),
      ':function:exit': () => waited.pop(),
      'AwaitExpression:exit'({ argument }) {
        // Set on leaving the await, so moves written before it pass and those after it are
        // reported. The flag stays set even if the await stood in one branch.
        if (!isMove(argument)) waited[waited.length - 1] = true
      },
      CallExpression(node) {
        if (!isMove(node) || !waited.at(-1)) return
        context.report({ node, message: 'The user may be elsewhere by now: see useFollowUp.' })
      },
    }
  },
}

/**
 * The prettier entry follows the presets because it switches off formatting rules that they turn
 * on.
 */
export default ts.config(
  { ignores: ['.cache', 'dist', 'data', 'test-results', 'src/components.d.ts'] },
  js.configs.recommended,
  ts.configs.recommended,
  vue.configs['flat/recommended'],
  prettier,
  {
    languageOptions: { parserOptions: { parser: ts.parser } },
    rules: {
      'no-undef': 'off',
      eqeqeq: ['error', 'always', { null: 'ignore' }],
      '@typescript-eslint/no-unused-vars': ['error', { ignoreRestSiblings: true }],
      'vue/multi-word-component-names': 'off',
      'vue/require-default-prop': 'off',
    },
  },
  ...CHAIN.map((row, at) =>
    forbid(
      row.map((folder) => `src/${folder}/**`),
      layers(...CHAIN.slice(at + 1).flat()),
    ),
  ),
  forbid(['common/**'], appCode, serverCode),
  forbid(['server/**'], appCode),
  forbidInTests(['server/**', 'common/**'], appCode),
  forbid(['server/service/*/**'], appCode, areaIndex, demoRecords),
  forbid(['server/service/*/index.ts'], appCode, areaIndex, othersDemoRecords),
  forbid(['server/service/*/{seed,demo,demo-*,*-demo}.ts'], appCode, areaIndex),
  // Of a rule that is set twice, a file keeps only the last; so these rows use another than `forbid`.
  ...AREAS.map((area, at) => ({
    files: [`server/service/${area}/**`],
    ignores: ['**/*.test.ts'],
    rules: { 'no-restricted-imports': ['error', { patterns: [laterAreas(at)] }] },
  })),
  {
    files: ['src/**', 'common/**'],
    ignores: ['**/*.test.ts'],
    rules: {
      'no-restricted-syntax': ['error', idComparison, lookbehind],
      'vue/no-restricted-syntax': ['error', idComparison],
      'no-restricted-properties': ['error', ...TOO_NEW],
    },
  },
  {
    files: ['src/{composables,components,features,pages}/**'],
    ignores: ['**/*.test.ts'],
    plugins: { app: { rules: { 'late-move': lateMove } } },
    rules: { 'app/late-move': 'error' },
  },
  {
    files: ['src/**'],
    ignores: ['src/kit/**', '**/*.test.ts'],
    rules: {
      'no-restricted-globals': [
        'error',
        ...['window', 'document', 'navigator', 'location', 'history', 'localStorage']
          .concat('fetch', 'XMLHttpRequest', 'WebSocket', 'Notification')
          .map((name) => ({ name, message: 'Only src/kit/ touches the platform.' })),
      ],
    },
  },
)
