/*
 * Checks which page each jump opens and what the user is told, without leaving for WeChat. The
 * launcher is a mock whose answer each test sets, and toasts are read from `dialogs.toast`. The
 * module under test keeps its launch lock between tests, so each one has to begin with the former
 * jump finished.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { launchMiniProgram, type LaunchOutcome } from '@/platform/mini-program'
import { jump } from './jump'

vi.mock('@/platform/mini-program')
// Keeps the card jumps from starting a real order after the launch.
vi.mock('./cards')
const launch = vi.mocked(launchMiniProgram)

beforeEach(async () => {
  // One jump at a time.
  await vi.dynamicImportSettled()
  launch.mockReset().mockResolvedValue('launched')
  dialogs.toast = undefined
})

test.each<[what: string, open: () => unknown, path: string]>([
  ['a shop', () => jump.toMerchantDetail(7), 'pagesExt/business/index?id=7'],
  ['a product of a shop', () => jump.toProductDetail(3, 7), 'pagesD/shop/product?id=3&merchantId=7'],
  ['a card to top up', () => jump.toCardRecharge(12), 'pages/my/card-recharge?card_id=12'],
  ['all cards on offer', () => jump.toCardShop(), 'pages/my/card-shop'],
])('%s opens at its page of the mini program, once for two taps', (_, open, path) => {
  open()
  // Comes while the first launch is still pending, so the lock turns it away.
  open()
  expect(launch).toHaveBeenCalledExactlyOnceWith('gh-vorlane-local', path)
})

test('a link names only what is known', () => {
  expect(jump.getJumpParams('product', 3)).toEqual({ appId: 'wx-vorlane-local', path: 'pagesD/shop/product?id=3' })
  expect(jump.getJumpParams('shop', 3)).toEqual({ appId: 'wx-vorlane-local', path: '' })
})

test.each<[answer: LaunchOutcome | Error, toast: string | undefined]>([
  ['launched', undefined],
  ['no-wechat', '未检测到微信服务'],
  ['failed', '跳转小程序失败，请确保微信已安装'],
  [new Error('no services'), '跳转小程序失败'],
])('a launch that ends with %s tells the user', async (answer, toast) => {
  if (answer instanceof Error) launch.mockRejectedValue(answer)
  else launch.mockResolvedValue(answer)
  expect(jump.toCardShop()).toEqual({ needJump: true })
  // The jump has returned before its launch settled; a timer lets the waiting promise steps run
  // first, so the toast is there.
  await new Promise(resolve => setTimeout(resolve))
  expect(dialogs.toast?.title).toBe(toast)
})
