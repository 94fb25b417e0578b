/** What the cards of an answer do when they are tapped. */
import { couponRecord, isClaimable } from '../server/promotion/coupons/record'
import { claims, coupons } from '../server/promotion/coupons/tables'
import { readCoupon } from '../src/shared/records/coupon'
import { readServicePost } from '../src/shared/records/post'
import type { NewMessage } from '../src/types/chat'
import { expect, type Phone, test } from './phone'

async function openWith(phone: Phone, answer: Partial<NewMessage>) {
  const token = phone.backend.tokens.issue({ kind: 'member', id: 1 })
  await phone.login('member')
  await phone.store(`chatHistory_${token.slice(0, 16)}`, [{ role: 'assistant', content: '找到这些', ...answer }])
  await phone.open()
}

test('a coupon is marked as claimed at once, and not any longer when the claim is refused', async ({ phone }) => {
  const { store } = phone.backend
  const offered = store.all(coupons).filter(coupon => isClaimable(store, coupon) && !store.has(claims, { couponId: coupon.id })).slice(0, 2)
  await openWith(phone, { coupons: offered.map(coupon => readCoupon(couponRecord(store, coupon))) })
  store.change(coupons, offered[1].id, { active: false })

  const cards = phone.top.getByRole('listitem').getByRole('button', { name: /领取|已领/ })
  await cards.first().click()
  await expect(phone.toast('领取成功！')).toBeVisible()
  await expect(cards.first()).toContainText('已领')
  expect(store.has(claims, { couponId: offered[0].id, memberId: 1 })).toBe(true)

  await cards.last().click()
  await expect(cards.last()).toContainText('领取')
  await expect(cards.last()).toBeEnabled()
})

test('a neighbour’s service is called from its card or shown with what is known of it', async ({ phone }) => {
  await openWith(phone, { services: [readServicePost({ id: 5, title: '通下水道', phone: '13800001111', description: '半小时上门' })] })
  await phone.top.getByRole('button', { name: '通下水道' }).click()
  await phone.top.getByRole('button', { name: '查看详情' }).click()
  await expect(phone.top.getByRole('dialog', { name: '通下水道' })).toContainText('半小时上门 地址：暂无 电话：13800001111')
  await phone.top.getByRole('button', { name: '关闭' }).last().click()
  await expect(phone.top.getByRole('dialog')).toBeHidden()
})
