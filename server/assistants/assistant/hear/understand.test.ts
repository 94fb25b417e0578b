/*
 * Holds sentences against what understand makes of them under three memories: an empty one, one
 * with a list of two shops, and one where a shop of that list was also spoken of. The first rows
 * must work without any memory. The later ones show how the same words change their meaning with
 * what was shown before.
 */
import { expect, test } from 'vitest'
import { read } from '../../../tools/hearing/said'
import { searchIn } from './sentence'
import { type Memory, understand } from './understand'

const nothing: Memory = { shown: [] }
/**
 * The wish is handed over directly, so this remembered search doesn't depend on how hear would
 * weigh the sentence.
 */
const hotpot = searchIn('哪里有火锅', ['哪里', '有', '火锅'], read('哪里有火锅'), '火锅')
/**
 * The order counts: 第二家 is id 5, and 第三家 finds nothing and is miscounted.
 */
const list: Memory = { search: hotpot, shown: [{ list: 'shops', id: 3 }, { list: 'shops', id: 5 }] }
/**
 * The focus is the second shop, so that 它 can't be mistaken for the first one shown. The
 * remembered phone is what "第一家呢" asks of shop 3.
 */
const one: Memory = { ...list, focus: { list: 'shops', id: 5 }, fact: 'phone' }

/**
 * `more` is compared even where a row leaves it out: "有便宜一点的吗" must narrow the list, and not
 * merely continue it.
 */
const search = (fields: object, more = false) => ({ is: 'search', more, search: fields })
const fact = (fact: string, id: number) => ({ is: 'fact', fact, of: { list: 'shops', id } })

// "有优惠吗" stands here twice: after the list it looks for offers of 火锅, with a focus it asks shop 5.
test.each<[question: string, memory: Memory, meaning: object]>([
  ['附近有什么好吃的', nothing, search({ among: 'shops', need: { name: '好吃的' } })],
  ['晚上十二点还开着的烧烤', nothing, search({ need: { name: '烧烤' }, open: { name: '晚上十二点' } })],
  ['现在还有哪些店开门', nothing, search({ open: 'now' })],
  ['两百块以内、能停车的火锅', nothing, search({ need: { name: '火锅' }, budget: 200, amenities: [{ name: '停车位' }] })],
  ['奶茶有优惠券吗', nothing, search({ among: 'offers', need: { name: '奶茶' } })],
  ['哪里招服务员', nothing, search({ among: 'posts', notices: { types: [3] } })],
  ['钥匙丢了', nothing, search({ among: 'shops', need: { name: '开锁' } })],
  ['我不能吃辣', nothing, search({ need: { name: '清淡的' } })],
  ['在吗？', nothing, { is: 'ability', name: 'greeting' }],
  // Pinyin that was never turned into characters, a slip, and the speech of Hubei.
  ['想喝naicha', nothing, search({ need: { name: '奶茶' } })],
  ['想吃伙锅', nothing, search({ need: { name: '火锅' } })],
  ['屋里下水道堵哒 找哪个', nothing, search({ need: { name: '管道疏通' } })],
  ['学校门口的奶茶店', nothing, search({ need: { name: '奶茶' } })],
  ['有没有适合减肥吃的', nothing, search({ need: { name: '清淡的' } })],
  ['你好，哪里有火锅', nothing, search({ need: { name: '火锅' } })],

  ['还有吗', list, search({ need: { name: '火锅' } }, true)],
  ['其它的呢', list, search({ need: { name: '火锅' } }, true)],
  ['还有别的奶茶店吗', list, search({ need: { name: '奶茶' } })],
  ['有便宜一点的吗', list, search({ need: { name: '火锅' }, order: 'cheap' })],
  ['有优惠吗', list, search({ among: 'offers', need: { name: '火锅' } })],
  ['今天有什么优惠', list, search({ among: 'offers', need: undefined })],
  ['不要火锅', list, search({ need: { name: '火锅' } }, true)],
  ['那奶茶呢', list, search({ need: { name: '奶茶' } })],
  ['第二家的电话', list, fact('phone', 5)],
  ['第三家的电话', list, { is: 'unclear', why: 'miscounted' }],
  ['几点关门', list, fact('hours', 3)],
  ['快递点几点关门', list, search({ need: { name: '快递点' } })],
  ['人均100以内的', list, search({ need: { name: '火锅' }, budget: 100 })],
  ['这个点还有开着的吗', list, search({ need: { name: '火锅' }, open: 'now' })],

  ['它贵吗', one, fact('price', 5)],
  ['有优惠吗', one, fact('offers', 5)],
  ['第一家呢', one, fact('phone', 3)],
])('%s', (question, memory, meaning) => {
  expect(understand(question, memory)).toMatchObject(meaning)
})
