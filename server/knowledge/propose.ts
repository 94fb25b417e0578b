/** Texts made of a shop's own products by plain rules; they are marked as the AI's. */
import { inYuan } from '../money/amounts'
import type { Product } from '../products/tables'
import type { Shop } from '../shops/tables'

export const categories = ['industry', 'service', 'rule', 'marketing', 'faq'] as const
export type Category = typeof categories[number]
export const scriptKinds = ['selling_point', 'recommend', 'scene', 'promotion', 'pairing'] as const

const names = (products: Product[]) => products.slice(0, 3).map(({ name }) => name).join('、') || '招牌商品'

export function proposeKnowledge(topic: string, category: Category, shop: Shop, products: Product[]): { title: string; content: string }[] {
  const [best] = products
  const texts: Record<Category, string[]> = {
    industry: [`顾客问起${topic}时，先说本店做得最多的：${names(products)}。`, `${topic}的旺季在节假日前一周，备货和排班提前三天定好。`],
    service: [`围绕${topic}：进门十秒内打招呼，点单后复述一遍，离店时说一句下次见。`, `${topic}出了差错，先道歉再补救，当场能换就当场换。`],
    rule: [`${topic}的规矩写在一处：谁负责、什么时候做、做到什么样。`, `和${topic}有关的退换，凭付款记录办理，当天处理完。`],
    marketing: [`${topic}可以从老顾客开始：先发给三个月内来过的会员。`, best ? `用${best.name}（${inYuan(best.price)}元）做引子，再带出其他商品。` : '先选一款最受欢迎的商品做引子。'],
    faq: [`问：${topic}怎么买？答：到店或在店铺页下单都可以，地址是${shop.address || shop.name}。`, `问：${topic}有什么推荐？答：${names(products)}。`],
  }
  return texts[category].map((content, index) => ({ title: `${topic}${index ? '（二）' : ''}`, content }))
}

export function proposeScripts({ name, price, description }: Product, other?: Product): { kind: typeof scriptKinds[number]; content: string }[] {
  const about = description.slice(0, 60)
  return [
    { kind: 'selling_point', content: `${name}，${about || '用料实在，做法讲究'}，只要${inYuan(price)}元。` }, { kind: 'recommend', content: `第一次来的话，推荐您试试${name}，店里点得很多。` },
    { kind: 'scene', content: `下班路上带一份${name}，回家就能享用。` }, { kind: 'promotion', content: `${name}今天${inYuan(price)}元，领了券下单更划算。` },
    ...other ? [{ kind: 'pairing' as const, content: `${name}配${other.name}正合适，一起${inYuan(price + other.price)}元。` }] : [],
  ]
}
