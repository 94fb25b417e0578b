/** Products from words and photos: what can't be read stays absent, so that nobody sells at a guessed price. */
import { basename } from 'node:path'
import { useAi, whySpent } from '../../billing/ai-usage/quota'
import { flat, waitFor } from '../../core/area'
import { type KeeperCall, refuse, type Texts } from '../../core/call'
import { isChoice } from '../../core/choices'
import { filled } from '../../tools/language-model/written'
import { readGoods, readPackage } from '../../tools/photos'
import type { Goods } from '../../tools/photos/goods'
import { type Described, readDescription } from './read-description'
import type { ProductKind } from './record'
import { inOneGroup } from './sizes'

/** As many as an employee's page sends. */
const MOST_PHOTOS = 9

const kinds = {
  retail: { scene: 'retail', nothing: '没有读到价签。请把价签一起拍清楚，没有价签的商品请逐个添加' },
  food: { scene: 'menu', nothing: '没有读到菜名和价格。请把菜单拍清楚，或逐个添加' },
  service: { scene: 'service', nothing: '没有读到服务和价格。请把价目表拍清楚，或逐个添加' },
} as const

function kindIn(call: KeeperCall<{ product_type?: string }>): ProductKind {
  const kind = call.text('product_type')
  return isChoice(kinds, kind) ? kind : 'retail'
}

/** Only a merchant's own uses are counted, not those of a partner's employee. Who has none left hears it before anything is read. */
function mustHaveUse(call: KeeperCall, kind: ProductKind) {
  const shop = call.tendedShop
  const spent = call.caller?.kind === 'merchant' && whySpent(call.store, shop.id, kinds[kind].scene)
  if (spent) refuse(spent)
}
function noteUse(call: KeeperCall, kind: ProductKind, summary: string) {
  if (call.caller?.kind === 'merchant') useAi(call.store, call.ownShop.id, kinds[kind].scene, summary)
}

type TextCall = KeeperCall<{ text: string; product_type?: string; image?: string }>
const described = (call: TextCall) => readDescription(call.text('text') || refuse('请先输入商品描述'), kindIn(call) !== 'service')

/** What the merchant says counts; the package on their photo tells only the name and the size that they leave out. */
export const readText = waitFor(async (call: TextCall) => {
  const { name, spec, unit = '' } = described(call)
  mustHaveUse(call, kindIn(call))
  const isLoose = /[斤两克]/.test(unit)
  const photo = kindIn(call) === 'retail' && !(name && (spec || isLoose)) && call.picture('image')
  const file = photo && await call.backend.uploads.read(basename(photo))
  return file ? readPackage(call, file.body) : {}
}, (call: TextCall, printed) => {
  const { place, area, minutes, sizes, ...product } = { ...printed, ...described(call), ...readByModel(call, printed) }
  noteUse(call, kindIn(call), product.name ? `读出了“${product.name}”` : '读出了商品描述')
  if (kindIn(call) === 'service') return { ...product, name: product.name && serviceName(product.name, product.spec), duration: minutes, service_type: place && (place === 'home' ? 3 : 2), service_area: area }
  if (!sizes) return product
  const price = Math.min(...sizes.map(size => size.price))
  return { ...product, spec: undefined, price, spec_options: [inOneGroup(sizes, price)] }
})

function readByModel(call: TextCall, printed: { name?: string; spec?: string }): Described {
  const { price, minutes, ...texts } = filled(call, {
    facts: `店主说：${call.text('text')}${printed.name ? `\n包装上印着：${printed.name} ${printed.spec ?? ''}` : ''}`, wish: '把店主说的这一件商品填成上架的资料，他说的算数',
  }, {
    name: { about: '商品名，不带价格和规格', longest: 30 }, price: { about: '卖多少元' }, spec: { about: '规格，例如 500ml、大份', longest: 20 }, unit: { about: '按什么卖，例如 份、瓶', longest: 4 },
    description: { about: '一两句给顾客看的介绍', longest: 120 }, minutes: { about: '服务要多少分钟' }, area: { about: '上门服务的范围', longest: 40 },
  })
  return { ...texts, ...price && { price: Number(price) }, ...minutes && { minutes: Number(minutes) } }
}

type PhotoCall = KeeperCall<{ images?: Texts; image?: Texts; product_type?: string }>
type Found = Goods & { image: string }

const goodsOn = (kindOf: (call: PhotoCall) => ProductKind) => async (call: PhotoCall): Promise<Found[]> => {
  const kind = kindOf(call)
  mustHaveUse(call, kind)
  const photos = call.pictures('images', 'image')
  if (photos.length > MOST_PHOTOS) refuse(`一次最多识别${MOST_PHOTOS}张照片`)
  const found: Found[] = []
  for (const image of photos) {
    const file = await call.backend.uploads.read(basename(image))
    if (file) found.push(...(await readGoods(call, file.body)).map(goods => ({ ...goods, image })))
  }
  return found.length ? found : refuse(kinds[kind].nothing)
}
const noteFound = (call: PhotoCall, kind: ProductKind, found: Found[]) => noteUse(call, kind, `从照片识别出${found.length}件`)

/** Services have no sizes: what else tells two apart belongs to the name. */
const serviceName = (name: string, spec?: string) => spec ? `${name}（${spec}）` : name

/** As pages show them. */
const rowsOf: Record<ProductKind, (found: Found) => { name: string; price?: number; image: string; [field: string]: unknown }> = {
  retail: ({ name, price, spec, unit, description, image }) => ({ name, price, spec, unit, description, image }),
  food: ({ name, price, spec, unit = '份', description = '', image }) => {
    const [choice, tastes] = /(?:^|[\s·]+)可选\s*(.+)$/.exec(description) ?? []
    return { name, price, spec, unit, image, description: choice ? description.replace(choice, '') : description, taste_tags: tastes?.split(/[、,，/]\s*/) }
  },
  service: ({ name, price, spec, minutes, description, image }) => ({ name: serviceName(name, spec), price, duration: minutes, description, image }),
}
const inMerchantWords = ({ price, image: _, ...row }: ReturnType<typeof rowsOf[ProductKind]>) => ({ ...row, sell_price: price })

export const readMenu = waitFor(goodsOn(() => 'food'), (call: PhotoCall, found: Found[]) => {
  noteFound(call, 'food', found)
  return found.map(rowsOf.food).map(inMerchantWords)
})
export const readPriceList = waitFor(goodsOn(() => 'service'), (call: PhotoCall, found: Found[]) => {
  noteFound(call, 'service', found)
  return found.map(rowsOf.service)
})

/** Employees send several photos of any kind of shop and read `price`, as residents do. */
export const readShelf = waitFor(goodsOn(kindIn), (call: PhotoCall, found: Found[]) => {
  noteFound(call, kindIn(call), found)
  const rows = found.map(rowsOf[kindIn(call)])
  if (call.field('images')) return rows
  const results = found.flatMap(({ price, isDoubtful }, row) => isDoubtful ? [price ? { row, field: 'name', reason: '名称可能有误' } : { row, field: 'sell_price', reason: '没有读到价格' }] : [])
  const totalErrors = results.filter(({ field }) => field === 'sell_price').length
  return flat({ data: rows.map(inMerchantWords), validation: { totalErrors, totalWarnings: results.length - totalErrors, results } })
})
