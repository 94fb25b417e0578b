/** What customers ask the shop is answered in its own words. */
import { products } from '../../catalog/products/tables'
import type { Question } from './question'

/** Says nothing of what is asked. */
const COMMON = /[有没的我们你我您能不可以吗怎么回咋说是用什在这那了呢吧人家客问会要答该几点\s，,。？?·]/g
const signsOf = (text: string) => new Set(text.replace(COMMON, ''))

/** What the shop says of itself answers what its customers ask. */
export function tellClients({ store, shop, said: { about } }: Question): string {
  if (/[开关]门|营业|几点/.test(about) && shop.hours) return `可以这样回：“我们${shop.hours.replace('-', '到')}都在，欢迎您来。”`
  const wanted = signsOf(about.replace(/.*?问/, ''))
  const onShelf = store.all(products, { shopId: shop.id, onSale: true, deletedAt: null }).map(({ name, description }) => `${name}：${description}`)
  const lines = [...shop.tags, ...shop.profileTags, ...`${shop.intro}。${shop.story}`.split(/[。！；\n]/), ...onShelf].filter(Boolean)
  const shared = (line: string) => { const signs = signsOf(line); return [...wanted].filter(sign => signs.has(sign)).length }
  const best = lines.toSorted((a, b) => shared(b) - shared(a))[0]
  return best && wanted.size && shared(best) >= wanted.size / 2 ? `可以照店铺资料回：“${best.replace(/。$/, '')}。”`
    : '店铺资料里没写这个，照实回他就行。常有人问的，写进商户中心的“SEO画像”，小管家以后能替你答。'
}
