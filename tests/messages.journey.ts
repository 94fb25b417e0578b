/** A resident and the shops of the town write to each other. */
import { runCommand } from '../server/core/commands'
import { unreadMessages } from '../server/messaging/messages'
import { messages } from '../server/messaging/messages/tables'
import { claims } from '../server/promotion/coupons/tables'
import { expect, type Phone, test } from './phone'

/**
 * Writes as the shop through the backend's command, so the phone has to learn of the text by
 * itself.
 */
const answer = (phone: Phone, text: string) => runCommand(phone.backend, ['answer', 'anjiacha', text])
/**
 * A row's name includes the text shown in it, so a row can be found by its shop or by words of its
 * message.
 */
const row = (phone: Phone, name: string) => phone.top.getByRole('button', { name })
/**
 * Matches 消息 alone or followed by a full-width comma and more, so the button is found whatever is
 * added after the comma. Other names that merely begin with 消息 don't match.
 */
const inboxButton = (phone: Phone) => phone.top.getByRole('button', { name: /^消息(，|$)/ })

// Each test here starts logged in as the member, whose id is 1 in the store.
test.beforeEach(({ phone }) => phone.login('member'))

test('a resident asks, the shop answers, and what they have seen is no longer counted', async ({ phone }) => {
  await phone.open()
  // Four unread in all, two of them from this shop. At the end the button says 3: 4 less the 2
  // that were read, plus the 1 that comes after the conversation is left.
  await expect(inboxButton(phone)).toHaveText('4')
  await inboxButton(phone).click()
  await phone.top.getByRole('menuitem', { name: '客服' }).click()
  // Only a text that is a single digit counts as the badge, so digits within the row's message
  // can't be taken for it.
  const unread = row(phone, '安家茶手作奶茶').getByText(/^\d$/)
  await expect(unread).toHaveText('2')

  await row(phone, '安家茶手作奶茶').click()
  await phone.top.getByLabel('回复内容').fill('今天几点关门？')
  await phone.top.getByRole('button', { name: '发送' }).click()
  await expect(phone.top.getByText('今天几点关门？')).toBeInViewport()
  await expect(phone.top.getByLabel('回复内容')).toHaveValue('')
  answer(phone, '十一点～')
  await expect(phone.top.getByText('十一点～')).toBeInViewport()
  // The backend learns that messages were seen only after they are shown. Going back before it
  // counts 0 could bring the old badge into the list.
  await expect.poll(() => unreadMessages(phone.backend.store, 'member', 1)).toBe(0)

  await phone.page.goBack()
  // The shop's last words show that the list is up to date; only then does the missing badge say
  // anything.
  await expect(row(phone, '安家茶手作奶茶')).toContainText('十一点～')
  await expect(unread).toBeHidden()
  answer(phone, '周末到十二点')
  await phone.page.goBack()
  await expect(inboxButton(phone)).toHaveText('3')
})

test('an offer in the conversation is claimed once', async ({ phone }) => {
  await phone.open('/pages/chat/chat-detail?sessionId=4&businessId=1&name=%E5%AE%89%E5%AE%B6%E8%8C%B6')
  const offer = phone.top.getByRole('button', { name: '奶茶红包' })
  await offer.click()
  // The dialog must hold exactly one button here, since a click on a locator that matches several
  // fails.
  await phone.top.getByRole('dialog', { name: '红包' }).getByRole('button').click()
  await phone.top.getByRole('button', { name: '直接领取' }).click()
  await expect(offer).toContainText('已领取')
  // The second press on the same offer may only explain. The count in the store proves that no
  // second claim was made.
  await offer.click()
  await expect(phone.toast('已领取，请到卡包查看')).toBeVisible()
  expect(phone.backend.store.count(claims, { couponId: 2, memberId: 1 })).toBe(1)
})

test('a long press deletes a conversation or a notice, once that is confirmed', async ({ phone }) => {
  await phone.open('/pages/chat/messages')
  // The first entry is a notice, the second a conversation found by its last message. Each has its
  // own question, by which the dialog is picked out below.
  for (const [name, question] of [['周六晚一个小时开门', '确定要删除该通知吗？'], ['谢谢！', '确定要删除与「松竹推拿」的对话吗？']]) {
    // Cancelling comes first because the row has to survive it to be there for the deletion: one
    // row after 取消, none after 删除.
    for (const choice of ['取消', '删除']) {
      // Under a finger on the notice "删除" appears.
      await phone.touch([{ x: 267, y: (await row(phone, name).boundingBox())!.y + 60 }], 600)
      const dialog = phone.top.getByRole('dialog').filter({ hasText: question })
      await dialog.getByRole('button', { name: choice, exact: true }).click()
      await expect(row(phone, name)).toHaveCount(choice === '删除' ? 0 : 1)
    }
  }
  await phone.page.reload()
  // After the reload the list comes from the backend. This row is awaited first, as a list still
  // loading would hold no deleted row either.
  await expect(row(phone, '安家茶手作奶茶')).toBeVisible()
  await expect(row(phone, '谢谢！')).toHaveCount(0)
})

test('who reads older messages is left alone until something new has come', async ({ phone }) => {
  const say = (text: string) => phone.backend.store.add(messages, { conversationId: 2, from: 'shop', text })
  // Forty messages don't fit on the screen, so the third lies far above the end at which the
  // conversation opens.
  for (let n = 1; n <= 40; n++) say(`第${n}条`)
  await phone.page.clock.install()
  await phone.open('/pages/chat/chat-detail?sessionId=2')
  await expect(phone.top.getByText('第40条')).toBeInViewport()

  const refresh = async () => {
    // The wait for the answer is set up before the clock moves, or the answer could arrive
    // unheard. Five seconds make the next look for messages fall due, and the last 100 ms let the
    // page show what came.
    const answered = phone.page.waitForResponse('**/messages?*')
    await phone.page.clock.fastForward(5000)
    await answered
    await phone.page.clock.runFor(100)
  }
  await phone.top.getByText('第3条', { exact: true }).scrollIntoViewIfNeeded()
  await refresh()
  // A look that brings nothing new must leave the reader at the third message. The next one brings
  // 明天见 and moves them down to it.
  await expect(phone.top.getByText('第3条', { exact: true })).toBeInViewport()
  say('明天见')
  await refresh()
  await expect(phone.top.getByText('明天见')).toBeInViewport()
})

test('while the backend is away the typed message is kept', async ({ phone }) => {
  await phone.open('/pages/chat/chat-detail?sessionId=2')
  const field = phone.top.getByLabel('回复内容')
  await field.fill('我到楼下了')
  // Breaks off every call to the backend, as when the network is gone.
  await phone.page.route('**/api/**', route => route.abort())
  await field.press('Enter')
  await expect(phone.toast('发送失败')).toBeVisible()
  await expect(field).toHaveValue('我到楼下了')
  await phone.page.unroute('**/api/**')
  // Sent again without typing: what the failed attempt left in the field is enough once the calls
  // get through.
  await field.press('Enter')
  await expect(phone.top.getByRole('listitem').last()).toContainText('我到楼下了')
})
