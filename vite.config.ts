import tailwindcss from '@tailwindcss/vite'
import vue from '@vitejs/plugin-vue'
import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'
import { defineConfig } from 'vitest/config'

const backend = `http://127.0.0.1:${process.env.PORT ?? 8090}`

/** Vant's widgets bring rules for every button and text of the app, which would win over the app's own from then on. */
const widgetsKeepToThemselves: Plugin = {
  name: 'widgets-keep-to-themselves',
  enforce: 'pre',
  transform(code, id) {
    if (id.endsWith('vant/es/style/base.css')) return code.replace(readFileSync(id.replace('base.css', 'normalize.css'), 'utf8').trim(), '')
  },
}

/** The browser fetches the entry page while it still reads the app's script. */
const entryPageComesEarly: Plugin = {
  name: 'entry-page-comes-early',
  transformIndexHtml(html, { bundle = {} }) {
    const page = Object.values(bundle).find(file => file.type === 'chunk' && file.facadeModuleId?.endsWith('/pages/chat/chat.vue'))
    if (page?.type !== 'chunk') return
    const files = [page.fileName, ...page.imports].filter(file => !html.includes(file))
    return files.map(file => ({ tag: 'link', attrs: { rel: 'modulepreload', crossorigin: true, href: `/${file}` } }))
  },
}

interface Modules { getModuleInfo: (id: string) => Record<'importers' | 'dynamicImporters', string[]> | null }

/** What the entry page needs at once, or with `later` also what it fetches when it stands. */
function servesEntryPage(id: string, modules: Modules, later: boolean, seen = new Set<string>()): boolean {
  if (/src.pages.chat.chat\.vue/.test(id)) return true
  if (seen.has(id)) return false
  seen.add(id)
  const { importers = [], dynamicImporters = [] } = modules.getModuleInfo(id) ?? {}
  return [...importers, ...later ? dynamicImporters : []].some(importer => servesEntryPage(importer, modules, later, seen))
}

/** What pages share comes in a few files, not in dozens of crumbs, and none brings the entry page more than it needs. */
const shared = { test: /src.(components|composables|utils|platform)/, minShareCount: 2 }
const sharedWithEntryPage = (name: string, later: boolean) =>
  ({ ...shared, debugName: name, name: (id: string, modules: Modules) => servesEntryPage(id, modules, later) ? name : null })
const groups = [
  { name: 'app', tags: ['$initial' as const] },
  sharedWithEntryPage('first', false),
  sharedWithEntryPage('soon', true),
  { ...shared, name: 'pieces' },
]

export default defineConfig({
  plugins: [vue(), tailwindcss(), widgetsKeepToThemselves, entryPageComesEarly],
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  build: {
    target: 'es2022',
    modulePreload: { polyfill: false },
    rolldownOptions: { output: { codeSplitting: { groups } } },
  },
  server: {
    proxy: Object.fromEntries(
      ['/api', '/job', '/media', '/ws'].map(path => [path, { target: backend, ws: path === '/ws' }]),
    ),
  },
  test: {
    include: ['src/**/*.test.ts', 'server/**/*.test.ts', 'tests/*.test.ts'],
    silent: 'passed-only',
    setupFiles: ['tests/browser-stand-ins.ts'],
  },
})
