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

export default defineConfig({
  plugins: [vue(), tailwindcss(), widgetsKeepToThemselves],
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
