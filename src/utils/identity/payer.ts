/** Who pays by WeChat, and whether they can do so where they are: asked before anything is ordered. */
import { topPage } from '@/platform/navigation'
import { offerLink } from '@/platform/share'
import { getStorage, setStorage } from '@/platform/storage'
import { isInWechat } from '@/platform/wechat'
import { type PayParams, requestPayment } from '@/platform/wechat-pay'
import { visitWechat } from '@/platform/wechat-visit'
import { logger } from '@/utils/log'
import { failureText } from '@/utils/reply'
import { aboutTown } from '@/utils/town'
import { ui } from '@/utils/ui'
import { actingOpenid } from './auth'
import { fromWechat, type WechatVisit } from './log-in'

/** Not the member's: WeChat's browser has one user, whoever is logged in. */
const STORED = 'wechat_openid'

/** WeChat's payment sheet opens in its own browser alone: anywhere else one gets the link that leads there. Whoever can't pay is told why, and what they can do `instead`. */
export async function canPayHere(instead = ''): Promise<boolean> {
  try {
    const { payment } = await aboutTown()
    if (!payment) throw `平台尚未开通微信支付${instead}`
    if (payment === 'simulated' || isInWechat()) return true
    await offerLink({ title: '复制链接，在微信里发给自己，再点开', path: topPage()!.url }, '请在微信中打开本页付款')
  } catch (error) {
    ui.showToast(failureText(error, '网络异常，请检查网络后重试'))
  }
  return false
}

/** By what WeChat knows whoever pays; nothing when they can't pay here. Where it isn't known yet, the app leaves to ask for it, and opens this page again with what was typed. */
export async function askPayer(): Promise<string | undefined> {
  if (!await canPayHere()) return undefined
  const { payment, wechat_login } = await aboutTown()
  if (payment === 'simulated') return actingOpenid()
  const known = getStorage<string>(STORED)
  if (known) return known
  // A page that asks as soon as it opens would lead in a circle.
  if (fromWechat.hasFailed) return void (fromWechat.hasFailed = false)
  return visitWechat<WechatVisit>(wechat_login!, undefined)
}

/** While a page opens: leaving for WeChat is noticed by nobody then, and by everybody in the middle of something. */
export async function meetPayer() {
  const town = await aboutTown().catch(() => undefined)
  if (town?.payment === 'wechat' && isInWechat()) await askPayer()
}

/** Pays what the backend has ordered; fails with one of the page's texts. False where the money went and nothing came of it: the payer has read why. */
export async function payOrder(order: PayParams, texts: { cancelled: string; failed: string }): Promise<boolean> {
  try {
    await requestPayment(order)
    return true
  } catch (cause) {
    logger('utils/payer').log('支付取消或失败', cause)
    const why = typeof cause === 'string' ? cause : 'requestPayment:fail'
    if (why.includes('cancel')) throw texts.cancelled
    if (!why.startsWith('requestPayment')) {
      await ui.inform({ content: why })
      return false
    }
    // Whoever uses another account in WeChat by now can't pay what was ordered for the former one.
    notePayer(undefined)
    throw texts.failed
  }
}

/** As WeChat has just said. */
export const notePayer = (openid?: string) => setStorage(STORED, openid)
