/** What a shop's own adviser knows, and the texts that sell its products. Residents see neither. */
import type { Id } from '../../../src/types/id'
import type { ShopId } from '../../../src/types/numbers'
import { useAi } from '../../billing/ai-usage'
import { products } from '../../catalog/products/tables'
import { area, get, post } from '../../core/area'
import { type Call, type MerchantCall, type Paging, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { Reading } from '../../tools/hearing/reading'
import { wordsIn } from '../../tools/hearing/words'
import { knowledgeByModel, writeScripts } from './by-model'
import { categories, proposeKnowledge, scriptKinds } from './propose'
import { type Knowledge, knowledge, scripts } from './tables'

/**
 * Adds this area to the `Areas` of `core/calls`, with a type drawn from the object below, so the
 * two can't drift apart.
 */
declare module '../../core/calls' { interface Areas { knowledge: typeof knowledgeAnswers } }
/**
 * Both deletions look for the id together with the merchant's own shop, so another shop's id is
 * refused as if it didn't exist.
 */
export const knowledgeAnswers = area({
  knowledgeList: get((call: MerchantCall<{ category?: string } & Paging>) => call.whole(call.store.all(knowledge, { shopId: call.ownShop.id, ...categoryIn(call) }, { order: '-id' })
    .map(({ byAi, at, ...entry }) => ({ ...entry, ai_generated: byAi, created_at: at })))),
  knowledgeSave: post(save),
  knowledgeDelete: post((call: MerchantCall<{ id?: Id }>) => { if (!call.store.remove(knowledge, { id: call.number('id'), shopId: call.ownShop.id })) refuse('知识不存在') }),
  knowledgeAiGenerate: post(generate),
  knowledgeScriptList: get(listScripts),
  knowledgeScriptSave: post(saveScript),
  knowledgeScriptDelete: post((call: MerchantCall<{ id?: Id }>) => { if (!call.store.remove(scripts, { id: call.number('id'), shopId: call.ownShop.id })) refuse('话术不存在') }),
  knowledgeScriptAiGenerate: post(generateScripts),
})

/**
 * Longer content is refused, never cut: 2000 characters pass and 2001 don't. Titles and tags are
 * cut to 100 without a word.
 */
const LONGEST = 2000

/**
 * An unknown or missing category gives undefined. Spread into the conditions of the list, that
 * adds nothing and shows all categories; `save` and `generate` take “industry” instead.
 */
function categoryIn(call: Call<{ category?: string }>) {
  const category = categories.find(known => known === call.text('category'))
  return category && { category }
}

function save(call: MerchantCall<{ title?: string; content?: string; category?: string; tags?: string; id?: Id }>) {
  const [title, content] = [call.text('title'), call.text('content')]
  // `refuse` doesn't return, so below this line both texts are there.
  if (!title || !content) refuse('标题和内容必填')
  if (content.length > LONGEST) refuse(`内容不能超过${LONGEST}字`)
  const { category } = categoryIn(call) ?? { category: 'industry' as const }
  return { id: call.store.add(knowledge, { shopId: call.ownShop.id, category, title: title.slice(0, 100), content, tags: call.text('tags').slice(0, 100) }).id }
}

/**
 * Best sellers first. The order matters: `proposeKnowledge` takes the first as the best and names
 * the first three, and `generateScripts` takes its partner from the top.
 */
const shelf = (store: Store, shopId: ShopId) => store.all(products, { shopId, onSale: true, deletedAt: null }, { order: '-sales' })

/**
 * The rules propose first, even where the model will write: if they have nothing, the refusal
 * comes before a use of the AI is counted.
 */
function generate(call: MerchantCall<{ topic?: string; category?: string }>) {
  const { store, ownShop } = call
  const topic = call.text('topic').slice(0, 50) || refuse('请输入主题')
  const { category } = categoryIn(call) ?? { category: 'industry' as const }
  const proposed = proposeKnowledge(topic, category, ownShop, shelf(store, ownShop.id))
  if (!proposed.length) refuse('这个问题本店的记录回答不了，请点右上角“+”写下您的答案')
  useAi(store, ownShop.id, 'generate', `知识：${topic}`)
  // Asked only once the use is counted. For a question, or where the model gives nothing usable,
  // the entries proposed above are stored, and the use counts all the same.
  const made = knowledgeByModel(call, topic, category) ?? proposed
  for (const entry of made) store.add(knowledge, { ...entry, shopId: ownShop.id, category, byAi: true })
  return { count: made.length }
}

function listScripts(call: MerchantCall<{ script_type?: string } & Paging>) {
  const { store, ownShop } = call
  const kind = scriptKinds.find(known => known === call.text('script_type'))
  // The product is looked up for each script; where none is found the name is empty, and the
  // script is still listed.
  return call.whole(store.all(scripts, { shopId: ownShop.id, ...kind && { kind } }, { order: '-id' }).map(({ id, productId, kind, content, scene, used, byAi }) => ({
    id, product_id: productId, product_name: store.find(products, productId)?.name ?? '', script_type: kind, content, scene, usage_count: used, ai_generated: byAi,
  })))
}

/**
 * The shop is part of the condition, so nobody writes scripts for another shop's product. One that
 * is off sale will do, a deleted one won't.
 */
const ownProduct = (call: MerchantCall<{ product_id?: Id }>) => call.store.first(products, { id: call.number('product_id'), shopId: call.ownShop.id, deletedAt: null }) ?? refuse('商品不存在')

function saveScript(call: MerchantCall<{ content?: string; script_type?: string; product_id?: Id; scene?: string; id?: Id }>) {
  const content = call.text('content').slice(0, 500) || refuse('话术内容必填')
  // Unlike a category, a kind has no fallback: an unknown one is refused.
  const kind = scriptKinds.find(known => known === call.text('script_type')) ?? refuse('请选择类型')
  return { id: call.store.add(scripts, { shopId: call.ownShop.id, productId: ownProduct(call).id, kind, content, scene: call.text('scene').slice(0, 20) }).id }
}

/**
 * The product is found before the use is counted, so a wrong id costs nothing.
 */
function generateScripts(call: MerchantCall<{ product_id?: Id }>) {
  const { store, ownShop } = call
  const product = ownProduct(call)
  useAi(store, ownShop.id, 'generate', `话术：${product.name}`)
  // The partner is the best seller on sale other than the product itself. If there is none, no
  // pairing script is made.
  const made = writeScripts(call, product, shelf(store, ownShop.id).find(({ id }) => id !== product.id))
  for (const script of made) store.add(scripts, { ...script, shopId: ownShop.id, productId: product.id, scene: 'chat', byAi: true })
  return { count: made.length }
}

/** Asks for what was once written down, whatever its title is. */
export const WRITTEN = /规[定矩]|规则[^，,]{0,2}怎么|我们?[^，,]{0,4}怎么(?:回?答|[写定说]的)|我[^，,]{0,3}[写记定]过/

/** So much of a question an entry must take up. */
const LEAST = 0.3

/** How much of a question stands in an entry. */
function sharedWith(question: string, { title, tags, content }: Knowledge): number {
  // Marks in the question each of its words that the entry holds anywhere in title, tags or
  // content. A word that stands twice in the question is marked where it stands first.
  const reading = new Reading(question)
  const text = `${title} ${tags} ${content}`
  for (const word of wordsIn(question)) if (text.includes(word)) reading.mark(question.indexOf(word), question.indexOf(word) + word.length)
  return reading.explained()
}

/** The entry that a question is about: the one whose title or tag names it most closely, else what they once wrote of it. */
export function knownAbout(store: Store, shopId: ShopId, question: string): Knowledge | undefined {
  // Newest first, which settles ties below: between names of equal length, or equal shares, the
  // newer entry wins.
  const all = store.all(knowledge, { shopId }, { order: '-id' })
  let best: { entry: Knowledge; word: string } | undefined
  for (const entry of all) {
    for (const word of [entry.title, ...entry.tags.split(/[,，]/)].map(name => name.trim())) {
      // The longest name wins: for “外带打包要钱吗” the title “外带打包” beats the tag “外带”. Starting from 1
      // keeps out single characters and the empty tag that an entry without tags yields.
      if (word.length > (best?.word.length ?? 1) && question.includes(word)) best = { entry, word }
    }
  }
  // Without a name that fits, the content is searched only if the question asks for something
  // written down.
  if (best || !WRITTEN.test(question)) return best?.entry
  // Clauses that merely ask for the writing would lower the share, so they go: “我们怎么规定的，热饮要加杯套吗”
  // leaves “热饮要加杯套吗”. If nothing is left, the whole question is used.
  const asked = question.split(/[，,。？?]/).filter(part => !WRITTEN.test(part)).join('，') || question
  return all.map(entry => ({ entry, shared: sharedWith(asked, entry) })).filter(({ shared }) => shared >= LEAST).sort((a, b) => b.shared - a.shared).at(0)?.entry
}
