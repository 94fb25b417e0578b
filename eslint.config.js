import { createHash } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'
import stylistic from '@stylistic/eslint-plugin'
import baseline from 'eslint-plugin-baseline-js'
import sortImports from 'eslint-plugin-simple-import-sort'
import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'

/** What phones before iOS 17 and Chromium 111 don't have. */
const newerMethods = ['toSorted', 'toReversed', 'toSpliced', 'isWellFormed', 'toWellFormed']
/** They are there on the phones that the README names, or the code asks for them first. */
const usable = ['badging', 'js-modules-workers', 'navigation', 'offscreen-canvas', 'requestidlecallback', 'screen-wake-lock', 'share', 'vibration', 'window']

/** What a button has its name by: a text, a label, or a widget that shows a text. */
const speaking = 'VText[value=/\\S/], VElement > VExpressionContainer, VIdentifier[name="aria-label"], VElement[rawName=/^(slot|Fact|Known)$/]'
/** Where something is decided. */
const decided = ':matches(UnaryExpression[operator="!"], IfStatement, LogicalExpression, ConditionalExpression)'
const cutDay = {
  selector: 'CallExpression:matches([callee.property.name=/^(slice|substring|substr)$/][arguments.1.value=10], [callee.property.name="split"])[callee.object.callee.property.name="toISOString"]',
  message: 'It is UTC, and the town has a time of its own: ask `dayOf`.',
}

const browserGlobals = ['window', 'document', 'navigator', 'localStorage', 'sessionStorage', 'location', 'history']

/** Whether a call gives a promise is told by another file: what lint remembers of a folder holds while all of it stays. */
const stateOf = folder => readdirSync(folder, { recursive: true }).filter(file => file.endsWith('.ts'))
  .reduce((hash, file) => hash.update(readFileSync(`${folder}/${file}`)), createHash('sha1')).digest('hex')

/** Functions of the app whose answer takes a while: `!` makes "no" of each, and the compiler says nothing. */
const slow = readdirSync('src', { recursive: true }).filter(file => file.endsWith('.ts'))
  .flatMap(file => [...readFileSync(`src/${file}`, 'utf8').matchAll(/^export (?:async function (\w+)|const (\w+) = async\b)/gm)].map(([, declared, arrow]) => declared ?? arrow))

/** What holds a moment, by its name: "2026-12-24T17:30:00Z" is the 25th in the town. */
const moment = '/^(at|valid(From|Until))$|At$/'
const uncutInSql = {
  create: context => ({
    TemplateLiteral({ quasis, expressions }) {
      for (const [index, value] of expressions.entries()) {
        const isCut = /(substr|strftime)\((?:'[^']*', *)?$/.test(quasis[index].value.raw) && /(^|\.)at$|At$/.test(context.sourceCode.getText(value))
        if (isCut) context.report({ node: value, message: 'It is UTC, and the town has a time of its own: ask `dayOfRow`.' })
      }
    },
  }),
}

const forgottenAwait = {
  create: context => ({
    [`ExpressionStatement > CallExpression[callee.name=/^((api|merchant)(Get|Post|Put|Delete)|${slow.join('|')})$/]`](node) {
      context.report({ node, message: 'What fails is told nowhere: `await` it, or say `void` where nobody needs to know.' })
    },
  }),
}

export default ts.config(
  { ignores: ['dist', 'dist-earlier', 'node_modules', '.data', 'test-results', 'playwright-report'] },
  ...ts.configs.recommended,
  ...vue.configs['flat/essential'],
  {
    // The code of several people looks like one's; `npm run lint -- --fix` sees to it.
    extends: [stylistic.configs.customize({ arrowParens: false, braceStyle: '1tbs', jsx: false, quoteProps: 'as-needed' })],
    rules: {
      '@stylistic/arrow-parens': ['error', 'as-needed'],
      '@stylistic/member-delimiter-style': ['error', { multiline: { delimiter: 'none' }, singleline: { delimiter: 'semi' } }],
      '@stylistic/list-style': 'off',
      // Word lists may be long.
      '@stylistic/max-len': ['error', { code: 200, ignoreStrings: true, ignoreTemplateLiterals: true, ignoreRegExpLiterals: true, ignoreUrls: true }],
      '@stylistic/max-statements-per-line': 'off',
      '@stylistic/multiline-ternary': 'off',
      '@stylistic/no-mixed-operators': 'off',
    },
  },
  {
    plugins: { 'sort-imports': sortImports },
    rules: { 'sort-imports/imports': ['error', { groups: [['^node:', '^@?\\w', '^@/', '^\\.\\.', '^\\.', '^\\u0000']] }] },
  },
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: ts.parser } },
  },
  {
    rules: {
      'vue/multi-word-component-names': 'off',
      'no-undef': 'off',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
      eqeqeq: ['error', 'smart'],
    },
  },
  {
    files: ['src/**/*.{ts,vue}'],
    ignores: ['src/**/*.test.ts'],
    plugins: { baseline },
    rules: {
      'baseline/use-baseline': ['error', { available: 2022, includeWebApis: { preset: 'auto', useTypes: 'off' }, includeJsBuiltins: { preset: 'auto' }, ignoreFeatures: usable }],
      'no-restricted-properties': ['error', ...newerMethods.map(property => ({ property, message: 'Older phones lack it.' }))],
    },
  },
  {
    // Only the platform layer knows the browser, so that the app can move to another shell.
    files: ['src/**/*.{ts,vue}'],
    ignores: ['src/platform/**', 'src/**/*.test.ts', 'src/utils/ui.ts'],
    rules: {
      'no-restricted-globals': ['error', ...browserGlobals.map(name => ({ name, message: 'Use the platform layer.' }))],
      'no-restricted-imports': ['error', { paths: [{ name: '@/platform/dialogs', importNames: ['showToast', 'showLoading', 'hideLoading'], message: 'Speak through `ui`.' }] }],
      'no-restricted-syntax': ['error', {
        selector: 'CallExpression[callee.name=/^(navigateTo|redirectTo|reLaunch)$/] > :matches(Literal, TemplateLiteral)',
        message: 'Use `openPage` and its kin, which know the routes.',
      }, {
        selector: `${decided} > CallExpression[callee.object.name="ui"][callee.property.name="confirm"]`,
        message: 'Their answer takes a while: `await` it.',
      }, {
        selector: `UnaryExpression[operator="!"] > CallExpression[callee.name=/^(${slow.join('|')})$/]`,
        message: 'Their answer takes a while: `await` it.',
      }, cutDay, {
        selector: 'CallExpression[callee.object.name="MemberWS"][callee.property.name="on"]',
        message: 'Listen by `useMemberNews`, which ends with the page.',
      }],
      'vue/no-restricted-syntax': ['error', {
        selector: `VElement[rawName=/^(a|button|HUDButton)$/]:not(:has(${speaking}))`,
        message: 'Who can’t see its sign needs its name: give it an `aria-label`.',
      }],
    },
  },
  {
    // The compiler doesn't read them for lint: it knows what takes a while by its name.
    files: ['src/**/*.vue'],
    plugins: { forgotten: { rules: { await: forgottenAwait } } },
    rules: { 'forgotten/await': 'error' },
  },
  {
    files: ['src/**/*.ts'],
    languageOptions: { parserOptions: { projectService: true } },
    settings: { app: stateOf('src') },
    rules: { '@typescript-eslint/no-floating-promises': 'error' },
  },
  {
    files: ['server/**/*.ts'],
    languageOptions: { parserOptions: { projectService: true } },
    settings: { backend: stateOf('server') },
    plugins: { moments: { rules: { 'uncut-in-sql': uncutInSql } } },
    rules: {
      '@typescript-eslint/no-floating-promises': 'error',
      '@typescript-eslint/no-misused-promises': 'error',
      'no-restricted-properties': ['error', { property: 'toFixed', message: 'Records hold fen: `fenToYuan` of `src/shared/format.ts` shows them as yuan, `yuanText` what is in yuan already.' }],
      'no-restricted-syntax': ['error', {
        selector: 'MemberExpression[computed=true] > CallExpression.property[callee.object.name="call"][callee.property.name!="pathId"]',
        message: 'Ask `choiceOf`: "constructor" stands in every object.',
      }, {
        selector: 'CallExpression[callee.property.name="change"] Property > Identifier.value[name="undefined"]',
        message: 'A change leaves alone what is undefined: null empties a field.',
      }, cutDay, {
        selector: `CallExpression > MemberExpression.callee[property.name=/^(slice|substring|substr|split)$/]:matches([object.name=${moment}], [object.property.name=${moment}])`,
        message: 'It is UTC, and the town has a time of its own: ask `core/town-time.ts`.',
      }],
      'moments/uncut-in-sql': 'error',
      'no-restricted-imports': ['error', { patterns: [{ regex: '/src/(?!shared/|types/|legal/)', message: 'What phone and backend both hold to stands in `src/shared`.' }] }],
    },
  },
  {
    files: ['src/platform/**/*.{ts,vue}'],
    rules: {
      'no-restricted-imports': ['error', { patterns: [{ group: ['@/utils/*', '@/pages/*', '@/components/*', '@/composables/*'], message: 'The platform knows nothing of the app.' }] }],
    },
  },
)
