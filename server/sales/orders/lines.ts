/** What is ordered, and what it costs: that is the town's to say, never the phone's. */
import { shortageText } from '../../../src/shared/stock'
import type { Id } from '../../../src/types/id'
import type { Yuan } from '../../../src/types/numbers'
import { inFen, inYuan } from '../../billing/money/amounts'
import { type Product, products } from '../../catalog/products/tables'
import type { Shop } from '../../catalog/shops/tables'
import { type Call, refuse } from '../../core/call'
import type { OrderLine } from './tables'

export const MOST_PIECES = 999
const MOST_LINES = 100

/** A cart names its lines, each with the price that it showed. */
export const cartOf = (call: Call<{ products?: unknown }>) => {
  const lines = call.field('products')
  return Array.isArray(lines) ? lines as unknown[] : undefined
}

/** A cart's lines, or the one product that was chosen. */
export function linesOf(call: Call<Choice & { products?: unknown; product_id?: unknown }>, shop: Shop): OrderLine[] {
  const lines = cartOf(call)
  if (lines?.length === 0) refuse('请选择商品')
  if (lines && lines.length > MOST_LINES) refuse(`一次最多预订${MOST_LINES}种商品`)
  if (lines) return inStock(call, lines.map(line => lineOf(call.with(line), shop)))
  return call.field('product_id') ? inStock(call, [lineOf(call, shop)]) : []
}

/** What others have ordered may never be fetched: it keeps nothing from anybody. */
function inStock({ store }: Call, lines: OrderLine[]): OrderLine[] {
  for (const [productId, wanted] of piecesIn(lines)) {
    const { name, stock } = store.find(products, productId)!
    const why = shortageText(stock, wanted)
    if (why) refuse(lines.length > 1 ? name + why : why)
  }
  return lines
}

/** How many of each product, in whatever sizes. */
export function piecesIn(lines: OrderLine[]): Map<number, number> {
  const pieces = new Map<number, number>()
  for (const { productId, quantity } of lines) pieces.set(productId, (pieces.get(productId) ?? 0) + quantity)
  return pieces
}

export interface Choice {
  product_id?: Id
  spec_id?: unknown
  spec?: unknown
  addons?: string[]
  taste?: string
  quantity?: number
}

/** A cart knows no sizes, nor does a page from before there were any: what they showed is the price of one, or the shop can't tell which is meant. */
function usualSize({ name, price, specs }: Product) {
  const [usual, other] = specs.filter(spec => spec.price === price)
  return usual && !other ? usual : refuse(`${name}有几种规格，请在商品页选择`)
}

function lineOf(line: Call<Choice>, shop: Shop): OrderLine {
  const product = line.store.find(products, line.number('product_id'))
  if (!product?.onSale || product.shopId !== shop.id) refuse(`${product?.name ?? '商品'}不存在或已下架`)
  // What nobody has counted never ends.
  if (product.stock === 0) refuse(`${product.name}卖完了`)
  const { specs, addons, tastes } = product
  const specId = Number(line.field('spec_id') ?? (line.field('spec') as { id?: unknown } | undefined)?.id)
  const spec = specId ? specs.find(({ id }) => id === specId) ?? refuse('所选规格已下架，请返回重选') : specs.length ? usualSize(product) : undefined
  const chosen = line.texts('addons').map(name => addons.find(addon => addon.name === name) ?? refuse('所选加料已下架'))
  const taste = line.text('taste')
  if (taste && !tastes.includes(taste)) refuse('所选口味已下架')
  const extras = chosen.reduce((sum, { price }) => sum + price, 0)
  return {
    productId: product.id,
    name: product.name,
    choices: [spec?.name ?? '', taste, ...chosen.map(({ name }) => name)].filter(Boolean),
    price: (spec?.price ?? product.price) + extras,
    extras: extras || undefined,
    quantity: line.count('数量', 1, MOST_PIECES, 'quantity') ?? 1,
  }
}

/**
 * The phone says what it showed: a cart the sum of its lines, the confirmation page what remains to be paid, the direct form the price, if it had one.
 * When that has changed since, nothing is booked, and the reply brings what the product costs now.
 */
export function agreeOn(call: Call<{ total_amount?: Yuan; totalPrice?: Yuan | string; products?: unknown }>, lines: OrderLine[], toPay: number) {
  const shown = cartOf(call) ? call.number('total_amount') : call.number('totalPrice') ?? (call.number('total_amount') || undefined)
  if (shown === undefined || inFen(shown) === toPay) return
  const { price = 0, extras = 0 } = lines[0] ?? {}
  refuse('价格有变动，请确认新的金额', 1, { data: { price: inYuan(price - extras), addon_total: inYuan(extras) } })
}
