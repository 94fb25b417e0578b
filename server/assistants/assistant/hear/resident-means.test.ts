/*
 * Holds sentences that stand alone against what residentMeans makes of them. No shop is passed as
 * named, so each goes the way of a sentence by itself, to a search or an ability. They cover plain
 * wishes, conditions such as budget and hours, and misspelt or dialect words.
 */
import { expect, test } from 'vitest'
import { residentMeans } from './resident-means'

const search = (fields: object) => ({ is: 'search', search: fields })

test.each<[question: string, meaning: object]>([
  ['附近有什么好吃的', search({ among: 'shops', need: { name: '好吃的' } })],
  ['晚上十二点还开着的烧烤', search({ need: { name: '烧烤' }, open: { name: '晚上十二点' } })],
  ['现在还有哪些店开门', search({ open: 'now' })],
  ['两百块以内、能停车的火锅', search({ need: { name: '火锅' }, budget: 200, amenities: [{ name: '停车位' }] })],
  ['奶茶有优惠券吗', search({ among: 'offers', need: { name: '奶茶' } })],
  ['哪里招服务员', search({ among: 'posts', notices: { types: [3] } })],
  ['钥匙丢了', search({ among: 'shops', need: { name: '开锁' } })],
  ['我不能吃辣', search({ need: { name: '清淡的' } })],
  ['在吗？', { is: 'ability', name: 'greeting' }],
  // Pinyin that was never turned into characters, a slip, and the speech of Hubei.
  ['想喝naicha', search({ need: { name: '奶茶' } })],
  ['想吃伙锅', search({ need: { name: '火锅' } })],
  ['屋里下水道堵哒 找哪个', search({ need: { name: '管道疏通' } })],
  ['学校门口的奶茶店', search({ need: { name: '奶茶' } })],
  ['有没有适合减肥吃的', search({ need: { name: '清淡的' } })],
  ['你好，哪里有火锅', search({ need: { name: '火锅' } })],
])('%s', (question, meaning) => {
  // Only the fields in the table are compared, so a row says nothing of the rest. A list must
  // match in length, though: 停车位 has to be the sole amenity heard.
  expect(residentMeans(question)).toMatchObject(meaning)
})
