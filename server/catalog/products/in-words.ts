/** A product with all that one can choose of it, in one line: "金桂珍珠奶茶15元一杯，大杯18元，加芋圆3元". */
import { yuanWords } from '../../billing/money/amounts'
import { sentencesIn } from '../../core/text'
import type { Product } from './tables'

export function productText({ name, price, listPrice, unit, duration, specs, addons, tastes, tags, stock }: Product): string {
  const priced = (of: Product['specs'], word = '') => of.map(one => `${word}${one.name}${yuanWords(one.price)}元`)
  return [
    `${name}${yuanWords(price)}元${unit && `一${unit}`}`, listPrice && `原价${yuanWords(listPrice)}元`, duration && `约${duration}分钟`, ...priced(specs), ...priced(addons, '加'),
    tastes.length && `可选${tastes.join('、')}`, ...tags, stock === 0 && '卖完了',
  ].filter(Boolean).join('，')
}

const SIGNS: Record<string, string> = { nbsp: ' ', amp: '&', lt: '<', gt: '>', quot: '"' }
const plainText = (html: string) => html.replace(/<\/?(?:p|li|ul|ol|h\d|div|br|tr)\b[^>]*>/g, '\n').replace(/<[^>]*>/g, '').replace(/&(\w+);/g, (whole, name: string) => SIGNS[name] ?? whole)

/** What its page tells beneath the description, such as "三公里内满39元免费送": there shops write their rules. */
export const tipsOf = ({ detail, description }: Product): string[] => sentencesIn(plainText(detail)).filter(tip => !description.includes(tip) && tip !== '温馨提示')
