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

export default defineConfig({
  plugins: [vue(), tailwindcss(), widgetsKeepToThemselves, entryPageComesEarly],
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  build: { target: 'es2022', modulePreload: { polyfill: false } },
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
