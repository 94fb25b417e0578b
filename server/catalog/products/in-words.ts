/** A product in words. */
import { yuanWords } from '../../billing/money/amounts'
import { sentencesIn } from '../../core/text'
import { pricedBy } from './record'
import type { Product } from './tables'

/** "沃柑4.5元一斤" */
export const priced = (product: Product) => `${product.name}${yuanWords(product.price)}元${pricedBy(product) ? `一${pricedBy(product)}` : ''}`

/** One thing is short, so all that is said of it alone is told: "散养土鸡蛋28元，原价32元：横沟农户散养，蛋黄颜色深，15枚28元，30枚52元，热卖". */
export function described(product: Product): string {
  const { description, listPrice, specs, duration, tags } = product
  const isOnePrice = new Set(specs.map(({ price }) => price)).size < 2
  const sizes = specs.map(({ name, price }) => isOnePrice ? name : `${name}${yuanWords(price)}元`)
  const told = [description, ...sizes, duration ? `大约${duration}分钟` : '', ...tags].filter(Boolean).join('，')
  return [`${priced(product)}${listPrice ? `，原价${yuanWords(listPrice)}元` : ''}`, told].filter(Boolean).join('：')
}

/** With all that one can choose: "加芋圆3元，可选全糖、七分糖". */
export const productText = (product: Product): string =>
  [described(product), ...product.addons.map(({ name, price }) => `加${name}${yuanWords(price)}元`), product.tastes.length && `可选${product.tastes.join('、')}`, product.stock === 0 && '卖完了'].filter(Boolean).join('，')

const SIGNS: Record<string, string> = { nbsp: ' ', amp: '&', lt: '<', gt: '>', quot: '"' }
const plainText = (html: string) => html.replace(/<\/?(?:p|li|ul|ol|h\d|div|br|tr)\b[^>]*>/g, '\n').replace(/<[^>]*>/g, '').replace(/&(\w+);/g, (whole, name: string) => SIGNS[name] ?? whole)

/** What its page tells beneath the description, such as "三公里内满39元免费送": there shops write their rules. */
export const tipsOf = ({ detail, description }: Product): string[] => sentencesIn(plainText(detail)).filter(tip => !description.includes(tip) && tip !== '温馨提示')
