/** Offers that the chat leads to: each is claimed once, and a claim that fails changes nothing. */
import { members } from '../server/identity/accounts/tables'
import { posts } from '../server/messaging/community/tables'
import { claims, coupons } from '../server/promotion/coupons/tables'
import { expect, type Phone, test } from './phone'

/**
 * Both are ids in the coupons table. A red packet is kept there like any coupon, so `claimsOf` can
 * count the claims of either.
 */
const REDPACKET = 2
const COUPON = 5

/**
 * Counts in the store rather than on the screen, for member 1, whom the member login stands for.
 */
const claimsOf = ({ backend }: Phone, couponId: number) =>
  backend.store.all(claims, { couponId, memberId: 1 })

/**
 * The first button brings up the suggestions, and the chip among them opens the sheet. The
 * returned locator is looked up at each use, so callers can also check with it that the sheet has
 * closed or come back.
 */
async function openCouponSheet(phone: Phone, chip = '领家宴代金券') {
  await phone.top.getByRole('button', { name: '今日优惠' }).click()
  await phone.top.getByRole('button', { name: chip }).click()
  return phone.top.getByRole('dialog', { name: '优惠券' })
}

test('a red packet from the lucky bag and a coupon from a suggestion are claimed once and offered nowhere again', async ({ phone }) => {
  const { clock } = phone.page
  await clock.install()
  await phone.login('member')
  await phone.open()

  // The app looks for a red packet after five seconds, and covers nobody's question with it.
  await phone.top.getByLabel('输入指令').fill('附近有')
  await clock.fastForward(5000)
  const bag = phone.top.getByRole('button', { name: '打开福袋' })
  await expect(bag).toBeVisible()
  // Types into whatever has the focus. The whole question arriving in the field shows that the bag
  // didn't take the focus away, and no dialog may have opened over it.
  await phone.page.keyboard.type('什么')
  await expect(phone.top.getByLabel('输入指令')).toHaveValue('附近有什么')
  await expect(phone.top.getByRole('dialog')).toHaveCount(0)
  await bag.click()
  await phone.top.getByRole('button', { name: '点击拆开' }).click()
  // The opening runs on timers: after 800 ms the prize shows, and 2 seconds later the button to
  // claim it.
  await clock.fastForward(800)
  await expect(phone.top.getByText('恭喜获得')).toBeVisible()
  await clock.fastForward(2000)
  const claimAndGo = phone.top.getByRole('button', { name: '领取并去商家看看' })
  await expect(claimAndGo).toBeVisible()
  // Forty seconds without an answer mustn't take the offer away; the button still has to work
  // afterwards.
  await clock.fastForward(40000)
  await claimAndGo.click()
  await expect(phone.toast('领取成功！')).toBeVisible()
  // The way to the shop opens a moment after the toast, again by a timer.
  await clock.fastForward(800)
  await expect(phone.top).toHaveAttribute('data-page', 'pages/mall/business-detail')
  await phone.page.goBack()
  await expect(phone.top.getByText('奶茶送了您红包')).toHaveCount(0)

  const sheet = await openCouponSheet(phone)
  await expect(sheet).toContainText('满200元可用')
  await sheet.getByRole('button', { name: '立即领取' }).click()
  await expect(phone.toast('领取成功')).toBeVisible()
  await expect(sheet).toBeHidden()
  await clock.fastForward(600)
  // The same chip that opened the sheet before now only says that the coupon is in the wallet
  // already.
  await phone.top.getByRole('button', { name: '领家宴代金券' }).click()
  await expect(phone.toast('已领取，请到卡包查看')).toBeVisible()

  expect([claimsOf(phone, REDPACKET).length, claimsOf(phone, COUPON).length]).toEqual([1, 1])
})

test('no red packet comes while a dialog is open; it does later', async ({ phone }) => {
  const { clock } = phone.page
  await clock.install()
  await phone.login('member')
  await phone.open()
  await phone.top.getByRole('button', { name: '切换地区' }).click()
  const picker = phone.top.getByRole('dialog')
  await expect(picker).toBeVisible()
  // The answer is awaited from before the clock moves, then read to its end, and the page gets
  // another 100 ms. Only then does the missing bag show that it was held back and not merely late.
  const offered = phone.page.waitForResponse('**/lucky-bag?*')
  await clock.fastForward(5000)
  await (await offered).finished()
  await clock.runFor(100)
  // A bag behind the open dialog could be hidden from a search by role, so `includeHidden` makes
  // sure that one would be found.
  const bag = phone.top.getByRole('button', { name: '打开福袋', includeHidden: true })
  await expect(bag).toHaveCount(0)

  // Going back closes the picker and stays on the page.
  await phone.page.goBack()
  await expect(picker).toBeHidden()
  // `fastForward` fires a due timer once at most, however far it jumps. Two jumps of two minutes
  // therefore give a repeated look two chances.
  for (let looks = 0; looks < 2; looks++) await clock.fastForward(120000)
  // The packet may come as an open dialog or as the bag, and either will do. `first` is needed
  // because the check fails if both match.
  await expect(phone.top.getByRole('dialog', { name: '红包' }).or(bag).first()).toBeVisible()
})

test('one claim runs at a time, however long it takes; an offer that has ended is refused and stays open', async ({ phone }) => {
  await phone.page.clock.install()
  await phone.login('member')
  await phone.open()
  let sent = 0
  let answer = () => {}
  // Holds each claim back until `answer` is called and counts how many were sent. `answer` does
  // nothing until a request has arrived and put its own `resolve` there.
  await phone.page.route('**/api/coupon/**/claim', async route => {
    sent++
    await new Promise<void>(resolve => { answer = resolve })
    await route.continue()
  })
  const sheet = await openCouponSheet(phone)
  // The coupon ends while the sheet is already open, so the sheet still offers it and only the
  // backend can refuse.
  phone.backend.store.change(coupons, COUPON, { active: false })

  await sheet.getByRole('button', { name: '立即领取' }).click()
  await phone.page.clock.fastForward(5000)
  // `force` presses the button even if it is disabled. After five seconds the claim must still be
  // under way, and this press may send nothing.
  await sheet.getByRole('button', { name: '领取中...' }).click({ force: true })
  answer()
  await expect(phone.toast('活动已结束')).toBeVisible()
  await expect(sheet.getByRole('button', { name: '立即领取' })).toBeEnabled()
  // One request for two presses, and no claim in the store, as the offer had ended.
  expect([sent, claimsOf(phone, COUPON).length]).toEqual([1, 0])
})

test('who claims without a login is led there, and finds the offer again', async ({ phone }) => {
  await phone.open()
  const sheet = await openCouponSheet(phone, '领奶茶见面券')
  await sheet.getByRole('button', { name: '立即领取' }).click()
  await expect(phone.toast('请先登录后再领取')).toBeVisible()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/login/login')
  // The locator is the one from before the login page, so the same sheet has to be open again
  // after going back.
  await phone.page.goBack()
  await expect(sheet).toBeVisible()
})

test('a long message can be published to the community, by whom the town can reach', async ({ phone }) => {
  // The message has 22 characters. The title keeps the first 20, so it ends in 搬... and lacks the
  // last two, while the content has them all.
  const words = '周末想把阳台上的旧花架转让出去，自己来搬就行'
  const { store } = phone.backend
  // Renamed to `number`, as `phone` is the test's own phone here. The number is kept to be put
  // back after the refusal.
  const { phone: number } = store.find(members, 1)!
  store.change(members, 1, { phone: null })
  await phone.login('member')
  await phone.open()
  await phone.top.getByPlaceholder('输入指令...').fill(words)
  await phone.top.getByRole('button', { name: '发送' }).click()

  // Runs twice: without a phone number the post is refused and the button stays, so the same steps
  // can be repeated.
  async function publish() {
    await phone.top.getByRole('button', { name: 'Wuvi' }).click()
    await expect(phone.top.getByRole('dialog', { name: '发到Pellith？' })).toContainText(words)
    await phone.top.getByRole('button', { name: '发布', exact: true }).click()
  }
  await publish()
  await expect(phone.toast('请先绑定手机号')).toBeVisible()
  // Changed in the store alone, without a reload, so the second attempt must go by what the
  // backend knows then.
  store.change(members, 1, { phone: number! })
  await publish()
  await expect(phone.top.getByRole('dialog', { name: '发布成功' })).toContainText('便民')
  await phone.top.getByRole('button', { name: '稍后查看' }).click()
  await expect(phone.top.getByRole('button', { name: 'Wuvi' })).toHaveCount(0)
  // No conditions and the highest id first: this is the newest post, the one just published.
  expect(store.first(posts, [], '-id')).toMatchObject({ type: 2, memberId: 1, content: words, title: `【便民】${words.slice(0, 20)}...` })
})
