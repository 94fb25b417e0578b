/** Which pages each page leads to, read from the sources: the app fetches them ahead. */
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

const PAGES = 'src/pages'

/** What `utils/links` opens by a name of its own. */
const named: Record<string, string[]> = {
  openShop: ['pages/mall/business-detail'],
  openPost: ['pages/community/post-detail'],
  openProduct: ['food', 'retail', 'service'].map(kind => `pages/mall/product-${kind}`),
}

const routesIn = (source: string) => [...source.matchAll(/'\/?(pages\/[\w/-]+)[?']/g)].map(([, route]) => route)

/** The buttons above the conversation are the backend's records. */
const quickEntries = routesIn(readFileSync('server/promotion/offers/sample.ts', 'utf8'))
/** Where merchants, partners and their people work. */
const centers = routesIn(readFileSync('src/utils/identity/role-login.ts', 'utf8'))

function waysOf(page: string): string[] {
  const folder = `${PAGES}/${page}`
  const parts = existsSync(folder) ? readdirSync(folder).filter(file => !file.includes('.test.')).map(file => `${folder}/${file}`) : []
  const source = [`${folder}.vue`, ...parts].map(file => readFileSync(file, 'utf8')).join('\n')
  // Cards are what people tap first.
  const fromCards = Object.entries(named).filter(([name]) => source.includes(`${name}(`)).flatMap(([, routes]) => routes)
  const all = [...page === 'chat/chat' ? quickEntries : [], ...fromCards, ...routesIn(source), ...source.includes('centers[') ? centers : []]
  return [...new Set(all)].filter(route => route !== `pages/${page}` && existsSync(`src/${route}.vue`))
}

export function pageWays(): Record<string, string[]> {
  const pages = readdirSync(PAGES, { recursive: true, encoding: 'utf8' }).filter(file => file.endsWith('.vue')).map(file => file.slice(0, -4).replaceAll('\\', '/'))
  const isPage = (page: string) => !existsSync(`${PAGES}/${page.slice(0, page.lastIndexOf('/'))}.vue`)
  return Object.fromEntries(pages.filter(isPage).map(page => [`pages/${page}`, waysOf(page)]).filter(([, ways]) => ways.length))
}

export const ways: Plugin = {
  name: 'ways',
  resolveId: id => id === 'virtual:ways' ? `\0${id}` : undefined,
  load: id => id === '\0virtual:ways' ? `export default ${JSON.stringify(pageWays())}` : undefined,
}
