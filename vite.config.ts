import { readdirSync, readFileSync } from 'node:fs'
import { readFile, writeFile } from 'node:fs/promises'
import { fileURLToPath } from 'node:url'
import { promisify } from 'node:util'
import { brotliCompress } from 'node:zlib'
import tailwindcss from '@tailwindcss/vite'
import vue from '@vitejs/plugin-vue'
import type { Plugin } from 'vite'
import { defineConfig } from 'vitest/config'
import { ways } from './scripts/ways.ts'

const backend = `http://127.0.0.1:${process.env.PORT ?? 8090}`

/** Vant's widgets bring rules for every button and text of the app, which would win over the app's own from then on. */
const widgetsKeepToThemselves: Plugin = {
  name: 'widgets-keep-to-themselves',
  enforce: 'pre',
  transform(code, id) {
    if (id.endsWith('vant/es/style/base.css')) return code.replace(readFileSync(id.replace('base.css', 'normalize.css'), 'utf8').trim(), '')
  },
}

/** The build's own way to fetch the parts of the app gives in to a lost line; the platform has another. */
const partsComeWhole: Plugin = {
  name: 'parts-come-whole',
  enforce: 'pre',
  apply: 'build',
  load: id => id === '\0vite/preload-helper.js' ? `export { importWhole as __vitePreload } from '@/platform/parts'` : undefined,
}

/** Packs what a phone fetches once, here, instead of anew for each visitor. */
const packed: Plugin = {
  name: 'packed',
  apply: 'build',
  async writeBundle({ dir = 'dist' }, bundle) {
    await Promise.all(Object.keys(bundle).filter(file => /\.(js|css|html|wasm)$/.test(file)).map(async file => {
      await writeFile(`${dir}/${file}.br`, await promisify(brotliCompress)(await readFile(`${dir}/${file}`)))
    }))
  },
}

/** What stays on the phone: all of the app but the voices, which only shops need. */
const serviceWorker: Plugin = {
  name: 'service-worker',
  apply: 'build',
  async writeBundle({ dir = 'dist' }, bundle) {
    const pictures = readdirSync('public/static', { recursive: true, encoding: 'utf8' }).filter(file => /^(?!voice).*\.\w+$/.test(file))
    const files = [...Object.keys(bundle).filter(file => /\.(js|css)$/.test(file)).map(file => `/${file}`), ...pictures.map(file => `/static/${file}`)]
    const [startPage, worker] = await Promise.all([`${dir}/index.html`, 'src/platform/service-worker.js'].map(file => readFile(file, 'utf8')))
    await writeFile(`${dir}/service-worker.js`, `const START_PAGE = ${JSON.stringify(startPage)}\nconst FILES = ${JSON.stringify(files)}\n${worker}`)
  },
}

interface Modules { getModuleInfo: (id: string) => Record<'importers' | 'dynamicImporters', string[]> | null }

/** The entry page itself comes with the app; this is what it fetches when it stands. */
function servesEntryPage(id: string, modules: Modules, seen = new Set<string>()): boolean {
  if (/src.pages.chat.chat\.vue/.test(id)) return true
  if (seen.has(id)) return false
  seen.add(id)
  const { importers = [], dynamicImporters = [] } = modules.getModuleInfo(id) ?? {}
  return [...importers, ...dynamicImporters].some(importer => servesEntryPage(importer, modules, seen))
}

/** What pages share comes in one file, not in dozens of crumbs: a slow line takes six at a time. It brings the entry page no more than that needs. */
const shared = { test: /src.(components|composables|utils|shared|platform)|@lucide/, minShareCount: 2 }
const groups = [
  // The table of pages changes with each of them; the app's own file stays as phones have kept it.
  { name: 'app', test: /src.App\.vue/, priority: 1 },
  { ...shared, debugName: 'soon', name: (id: string, modules: Modules) => servesEntryPage(id, modules) ? 'soon' : null },
  { ...shared, name: 'pieces' },
]

export default defineConfig({
  plugins: [vue(), tailwindcss(), widgetsKeepToThemselves, partsComeWhole, ways, packed, serviceWorker],
  // Neither the app nor its widgets are written that way.
  define: { __VUE_OPTIONS_API__: false },
  // Who runs the town stands in its contracts, which the app and the backend both show.
  envPrefix: ['VITE_', 'OPERATOR_'],
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  build: {
    // The oldest phones that the README names.
    target: ['chrome107', 'safari16.4'],
    modulePreload: {
      polyfill: false,
      // A part of one file is told as well.
      resolveDependencies: (file, others, { hostType }) => others.length || hostType === 'html' ? others : [file],
    },
    // On a slow machine it would tell those who start a town how long its plugins take.
    rolldownOptions: { output: { codeSplitting: { groups } }, checks: { bundlerTimings: false } },
  },
  server: {
    proxy: Object.fromEntries(
      ['/api', '/job', '/coupon', '/media', '/pay', '/staff', '/v1', '/ws'].map(path => [path, { target: backend, ws: path === '/ws' }]),
    ),
  },
  test: {
    include: ['src/**/*.test.ts', 'server/**/*.test.ts', 'tests/*.test.ts'],
    silent: 'passed-only',
    isolate: false,
    // A machine that others use too is slow, not wrong.
    testTimeout: 120_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 20_000 } },
    // Before the test tool itself, which puts back the clock that it knew first.
    execArgv: [`--import=${new URL('tests/clock.mjs', import.meta.url)}`],
    globalSetup: 'scripts/learn.mjs',
    setupFiles: ['tests/browser-stand-ins.ts'],
  },
})
