/** Products from words and photos. A text is truly read; of photos only the samples are known, any other is refused. */
import { basename } from 'node:path'
import { useAi } from '../../billing/ai-usage'
import { flat, waitFor } from '../../core/area'
import { type Call, type KeeperCall, refuse, type Texts } from '../../core/call'
import { choiceOf } from '../../core/choices'
import { photoName } from '../../tools/photos'
import { readDescription } from './read-description'
import type { ProductKind } from './record'
import { menu, priceList, shelf } from './sample-photos'

const scenes = { retail: 'retail', food: 'menu', service: 'service' } as const

/** Only a merchant's own uses are counted, not those of a partner's employee. */
function noteUse(call: KeeperCall, kind: ProductKind, summary: string) {
  if (call.caller?.kind === 'merchant') useAi(call.store, call.ownShop.id, choiceOf(scenes, kind) ?? 'retail', summary)
}

export function readText(call: KeeperCall<{ text: string; product_type?: string }>) {
  const { place, area, minutes, ...product } = readDescription(call.text('text') || refuse('请先输入商品描述'))
  noteUse(call, call.text('product_type') as ProductKind, product.name ? `读出了“${product.name}”` : '读出了商品描述')
  return call.text('product_type') === 'service'
    ? { ...product, duration: minutes, service_type: place && (place === 'home' ? 3 : 2), service_area: area }
    : product
}

interface Photo { path: string; name?: string }
interface Row { name: string; price?: number; [field: string]: unknown }

/** What stands on the photo that each kind of shop takes. */
const readable: Record<ProductKind, { photo: string; rows: Row[] }> = {
  retail: { photo: 'shelf', rows: shelf.map(({ name, price, spec, unit }) => ({ name, price, spec, unit })) },
  food: { photo: 'menu', rows: menu.map(({ tastes, unit = '份', ...dish }) => ({ ...dish, unit, taste_tags: tastes })) },
  service: { photo: 'price-list', rows: priceList.map(({ minutes, ...service }) => ({ ...service, duration: minutes })) },
}

async function photosOf(call: Call<{ images?: Texts; image?: Texts }>): Promise<Photo[]> {
  if (!call.caller) refuse('请先登录', 401)
  const photos = call.pictures('images', 'image')
  return Promise.all(photos.map(async path => {
    const file = await call.backend.uploads.read(basename(path))
    return { path, name: file && photoName(file.body) }
  }))
}

function read(call: KeeperCall, photos: Photo[], kind: ProductKind): Row[] {
  const { photo, rows } = choiceOf(readable, kind) ?? refuse('请选择商品类型')
  const found = photos.filter(({ name }) => name === photo).flatMap(({ path }) => rows.map(row => ({ ...row, image: path })))
  if (!found.length) refuse('暂时识别不了这张照片，请用「单品创建」逐个添加')
  noteUse(call, kind, `从照片识别出${found.length}件`)
  return found
}

export const readMenu = waitFor(photosOf, (call: KeeperCall<{ images?: Texts; image?: Texts }>, photos: Photo[]) => read(call, photos, 'food').map(inMerchantWords))
export const readPriceList = waitFor(photosOf, (call: KeeperCall<{ images?: Texts; image?: Texts }>, photos: Photo[]) => read(call, photos, 'service'))

/** Employees send several photos of any kind of shop and read `price`, as residents do. */
export const readShelf = waitFor(photosOf, (call: KeeperCall<{ images?: Texts; product_type?: string; image?: Texts }>, photos: Photo[]) => {
  if (call.field('images')) return read(call, photos, call.text('product_type') as ProductKind || 'retail')
  const rows = read(call, photos, 'retail')
  return flat({ data: rows.map(inMerchantWords), validation: { totalErrors: rows.filter(({ price }) => !price).length, totalWarnings: 0 } })
})

const inMerchantWords = ({ price, image: _, ...row }: Row) => ({ ...row, sell_price: price })
