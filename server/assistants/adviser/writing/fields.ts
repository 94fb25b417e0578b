/** What the shop's own page says, in place of its name: "电话带上", "营业时间也写上", "加点里面有什么菜". */
import { firstSentence } from '../../../core/text'
import { money } from '../ability'
import { productsNamed } from '../people-and-goods'
import type { Question } from '../question'

type Whose = Pick<Question, 'store' | 'shop'>

/**
 * Names are pattern sources, wrapped in a group below so that their alternatives stay together. An
 * empty value passes through as falsy.
 */
const fields: [called: string, told: (shop: Question['shop'], product?: NonNullable<Question['goods']>['rows'][0]) => string | undefined | null][] = [
  ['(?:联系)?电话|联系方式', ({ phone }) => phone && `电话${phone}`], ['地址|位置', ({ address }) => address], ['营业时间', ({ hours }) => hours && `${hours}营业`], ['店名', ({ name }) => name],
  ['价[钱格]|几多钱|多少钱', (_, product) => product && money(product.price)], ['里面有(?:什么|哪些)[^，,\\s]{0,3}|介绍|特点', (_, product) => product && firstSentence(product.description)],
]
const BEFORE = '(?:加|写|带|留|提)(?:上|个|点|一下)?(?:店里的?|我们?的?)?'
/**
 * The ending after the verb is required: "电话带上" matches, "电话带" doesn't.
 */
const BEHIND = '(?:号码?)?(?:也|就|都)?(?:带|写|加|留|放)(?:上去?|进去|一下|店里的|我们?的)[咧哈吧]?'

/** `text` tells of which product, where they name none. */
export function withFields({ store, shop }: Whose, said: string, text = ''): string {
  // Goods named in `said` win over those in `text`.
  const [product] = (productsNamed(store, shop, said) ?? productsNamed(store, shop, text))?.rows ?? []
  // Only a field's first mention is replaced, and later fields search the result. "写地址变了" stays,
  // since 地址 must end its clause there. What the shop or product lacks leaves nothing behind.
  return fields.reduce((words, [called, told]) => words.replace(new RegExp(`${BEFORE}(?:${called})(?=$|[\\s，,。])|把?(?:${called})${BEHIND}`), () => told(shop, product) ?? ''), said)
}
