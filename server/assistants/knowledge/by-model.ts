/** The same texts by the language model. What only the merchant knows it isn't asked: that answer would be invented. */
import { yuanWords } from '../../billing/money/amounts'
import type { Product } from '../../catalog/products/tables'
import type { MerchantCall } from '../../core/call'
import { shopInWords } from '../../promotion/offers/shop-in-words'
import { filled } from '../../tools/language-model/written'
import { type Category, isQuestion, proposeScripts, type Script } from './propose'

/**
 * Only the words put into the wish for the model; the keys are the `Category` values that
 * `knowledgeByModel` gets, and a new one needs its words here too.
 */
const kinds: Record<Category, string> = { industry: '行业里通行的经验', service: '服务的标准', rule: '店里的规矩', marketing: '招揽顾客的办法', faq: '顾客常问的话和回答' }
const entry = { about: '一条：标题、冒号、内容，照着就能做', longest: 200 }

/**
 * Gives undefined for a question, and also where no text of the model's can be used; `generate`
 * then keeps the entries that plain rules proposed.
 */
export function knowledgeByModel(call: MerchantCall, topic: string, category: Category): { title: string; content: string }[] | undefined {
  if (isQuestion(topic)) return undefined
  const facts = `${shopInWords(call.store, call.ownShop)}\n主题：${topic}`
  const written = filled(call, { facts, wish: `关于这个主题的三条${kinds[category]}，写给店里的人看。通行的做法可以写，但不写数字` }, { first: entry, second: entry, third: entry })
  const entries = Object.values(written).flatMap(text => {
    // The title ends at the first colon, wide or narrow, that has at least two characters before
    // it: “退换：当天办” gives “退换” and “当天办”. A text without one is dropped.
    const [, title, content] = /^(.{2,30}?)[：:]\s*(.+)$/s.exec(text) ?? []
    return content ? [{ title, content }] : []
  })
  return entries.length ? entries : undefined
}

/** Those that the model leaves out are made of the product's own words. */
export function writeScripts(call: MerchantCall, product: Product, other?: Product): Script[] {
  // The label stands in the separator, so it comes before the second product alone and is missing
  // where there is no second.
  const facts = [product, other].flatMap(one => one ? `${one.name}，${yuanWords(one.price)}元，${one.description}` : []).join('\n搭配：')
  const line = (about: string) => ({ about, longest: 100 })
  const written = filled(call, { facts: `${facts}\n店名：${call.ownShop.name}`, wish: `店员发给顾客的几句话，都说${product.name}` }, {
    selling_point: line('它好在哪里'), recommend: line('推荐给第一次来的人'), scene: line('什么时候用得上'), promotion: line('说价格，请人来买'), pairing: line('和搭配的那一件一起说'),
  })
  // The rules decide which kinds there are: without `other` they propose no pairing, so whatever
  // the model wrote for it is left out.
  return proposeScripts(product, other).map(({ kind, content }) => ({ kind, content: written[kind] ?? content }))
}
