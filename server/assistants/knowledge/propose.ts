/** Texts made of a shop's own products by plain rules; they are marked as the AI's. */
import { yuanWords } from '../../billing/money/amounts'
import type { Product } from '../../catalog/products/tables'
import type { Shop } from '../../catalog/shops/tables'

export const categories = ['industry', 'service', 'rule', 'marketing', 'faq'] as const
export type Category = typeof categories[number]
export const scriptKinds = ['selling_point', 'recommend', 'scene', 'promotion', 'pairing'] as const
export interface Script { kind: typeof scriptKinds[number]; content: string }

const MOST = 3
const names = (products: Product[]) => products.slice(0, MOST).map(({ name }) => name).join('、') || '招牌商品'

const QUESTION = /^(营业时间|地址|价格)$|[?？吗呢]$|多久|多长|多少|几[点分个次天]|怎么|如何|什么|哪|能不能|可不可以|有没有|要不要/

export const isQuestion = (topic: string) => QUESTION.test(topic)

/** What a shop's records answer. */
const answers: [asked: RegExp, answer: (shop: Shop, products: Product[]) => string][] = [
  [/多久|多长时间|几分钟/, (_, products) => products.filter(({ duration }) => duration).slice(0, MOST).map(({ name, duration }) => `${name}大约${duration}分钟`).join('，')],
  [/多少钱|价格|贵不贵|收费/, (_, products) => products.slice(0, MOST).map(({ name, price }) => `${name}${yuanWords(price)}元`).join('，')],
  [/几点|营业|开门|关门/, ({ hours }) => hours ? `营业时间是${hours}` : ''],
  [/在哪|地址|怎么走/, ({ address }) => address ?? ''],
]

/** What is left of a question that names nothing to sell: all of it is about the shop as a whole. */
const IN_GENERAL = /多少钱|多久|多长时间|几分钟|价格|贵不贵|收费|你们|这里|店里|本店|东西|一般|大概|需要|[都要卖是的?？吗呢\s]/g

/** Those that the question names, in part at least; all where it names nothing, none where the shop doesn't have it. */
function askedFor(question: string, products: Product[]): Product[] {
  const named = products.filter(({ name }) => Array.from(name).some((_, at) => at && question.includes(name.slice(at - 1, at + 1))))
  return named.length || question.replace(IN_GENERAL, '') ? named : products
}

/** Some texts on a topic. A question gets its answer, or nothing where only the merchant knows it. */
export function proposeKnowledge(topic: string, category: Category, shop: Shop, products: Product[]): { title: string; content: string }[] {
  if (isQuestion(topic)) {
    const answer = answers.find(([asked]) => asked.test(topic))?.[1](shop, askedFor(topic, products))
    return answer ? [{ title: topic, content: `${answer}。` }] : []
  }
  const [best] = products
  const texts: Record<Category, string[]> = {
    industry: [`顾客问起${topic}时，先说本店做得最多的：${names(products)}。`, `${topic}的旺季在节假日前一周，人手和材料提前三天定好。`],
    service: [`围绕${topic}：十秒内打招呼，听完需要复述一遍，道别时说一句下次见。`, `${topic}出了差错，先道歉再补救，当场能改就当场改。`],
    rule: [`${topic}的规矩写在一处：谁负责、什么时候做、做到什么样。`, `和${topic}有关的退换，凭付款记录办理，当天处理完。`],
    marketing: [`${topic}可以从老顾客开始：先发给三个月内来过的会员。`, best ? `用${best.name}（${yuanWords(best.price)}元）做引子，再带出其他商品。` : '先选一款最受欢迎的商品做引子。'],
    faq: [`问：${topic}怎么预订？答：在店铺页下单就可以，地址是${shop.address || shop.name}。`, `问：${topic}有什么推荐？答：${names(products)}。`],
  }
  return texts[category].map((content, index) => ({ title: `${topic}${index ? '（二）' : ''}`, content }))
}

export function proposeScripts({ name, price, description }: Product, other?: Product): Script[] {
  const about = description.slice(0, 60)
  return [
    { kind: 'selling_point', content: `${name}，${about || '实在、放心'}，只要${yuanWords(price)}元。` }, { kind: 'recommend', content: `第一次来的话，推荐您试试${name}，很多人都选它。` },
    { kind: 'scene', content: `忙完这一阵，把${name}安排上。` }, { kind: 'promotion', content: `${name}今天${yuanWords(price)}元，领了券下单更划算。` },
    ...other ? [{ kind: 'pairing' as const, content: `${name}配${other.name}正合适，一起${yuanWords(price + other.price)}元。` }] : [],
  ]
}
