/*
 * Turns a scanned text into an action. `startScan` runs one scanner at a time and passes the text
 * on to be sorted. Payment, staff, join and invitation codes lead to pages of the app. Any other
 * kind is put into words as a question to the assistant, together with the scan and the user's
 * place, and the answer or the failure comes back as a chat message.
 */
import { scanCode } from '@/platform/scanner'
import { readCoupon } from '@/shared/records/coupon'
import { readPost, readServicePost } from '@/shared/records/post'
import type { NewMessage, ScanRecord } from '@/types/chat'
import { aiService, type AssistantReply } from '@/utils/ai'
import { bindInviter, keepInvitation } from '@/utils/identity/invitation'
import { askForLogin, isResident } from '@/utils/identity/login-step'
import { openPage, openShop } from '@/utils/links'
import { readProduct } from '@/utils/records/product'
import { readBusiness } from '@/utils/records/shop'
import { failureText, listOf, succeeded } from '@/utils/reply'
import { type Invitation, readScannedCode } from '@/utils/scanned-code'
import { ui } from '@/utils/ui'
import type { Conversation } from './use-conversation'
import type { Place } from './use-place'

/** Scans a code and does what it says. What the app doesn't know by itself, the assistant is asked about. */
export function useScan({ askOnce }: Conversation, { askedFrom }: Place) {
  let scanning = false

  async function startScan() {
    // The scanner takes a moment to load the first time; a second tap opens no other.
    if (scanning) return
    scanning = true
    // A cancelled scan and a failing scanner both end as undefined, so the flag below is reset
    // either way and the next tap works again.
    const text = await scanCode().catch(() => undefined)
    scanning = false
    // Compared with undefined, so an empty text still counts as a result.
    if (text === undefined) ui.showToast('扫码取消或失败')
    else handleScanResult(text)
  }

  function handleScanResult(text: string) {
    const code = readScannedCode(text)
    if (code.type === 'payment') openPayment(text, code.merchantId)
    else if (code.type === 'staff') void openPage('pages/invite/staff-join', { code: code.code })
    else if (code.type === 'join') void openPage('pages/member/join-preview', { business_id: code.merchantId })
    else if (code.type === 'invitation') void followInvitation(code)
    else void sendScanToAI({ raw: text, ...code })
  }

  function sendScanToAI(scan: ScanRecord) {
    const question = questionOf(scan)
    const busyText = scan.type === 'product' ? '正在了解商品...' : '正在进入店铺...'
    // A failed request becomes a chat message too, so `askOnce` gets something to show instead of
    // a rejection. As the `catch` comes last, it also covers an answer that `readAnswer` can't
    // read.
    return askOnce(question, busyText, () => aiService.scanChat(question, askedFrom(), scan).then(readAnswer).catch(tellFault))
  }

  return { startScan }
}

function openPayment(payUrl: string, business_id?: string) {
  // With a shop id the payment page needs nothing else. Without one the scanned text itself goes
  // along.
  void (business_id ? openPage('pages/payment/pay', { business_id }) : openPage('pages/payment/scan', { payUrl }))
}

async function followInvitation({ inviteCode, merchantId, page }: Invitation) {
  // The card shop opens only if the code names both that page and a shop. A shop alone opens the
  // shop, and without a shop no page opens.
  if (page === 'card-shop' && merchantId) await openPage('pages/my/card-shop', { business_id: merchantId, invite_code: inviteCode })
  else if (merchantId) await openShop(merchantId)
  // Comes after the page has been opened, so that the toast or the request to log in doesn't
  // precede it.
  await bindReferrer(inviteCode)
}

function questionOf({ raw, type, merchantId, productId }: ScanRecord): string {
  // The ids are written into the question itself. Links and unknown codes carry the raw text
  // instead.
  if (type === 'merchant') return `[扫码进店] 我扫了商家二维码，商家ID：${merchantId}`
  if (type === 'product') return `[扫码看商品] 我扫了商品二维码，商家ID：${merchantId}，商品ID：${productId}`
  return type === 'url' ? `[扫码链接] 我扫了一个二维码，链接：${raw}` : `[扫码] ${raw}`
}

function readAnswer(reply: AssistantReply): NewMessage {
  // A refusal still becomes an answer: the server's message first, then what the assistant said,
  // then a fixed apology. Records in such a reply are left out.
  if (!succeeded(reply)) return { role: 'assistant', content: reply.msg || reply.ai_reply || '抱歉，暂时无法处理您的请求。' }
  return {
    role: 'assistant',
    content: reply.ai_reply ?? '',
    merchants: listOf(reply.merchants).map(readBusiness),
    products: listOf(reply.products).map(readProduct),
    coupons: listOf(reply.coupons).map(readCoupon),
    posts: listOf(reply.posts).map(readPost),
    services: listOf(reply.services).map(readServicePost),
  }
}

const tellFault = (error: unknown): NewMessage => ({ role: 'assistant', content: `系统异常：${failureText(error, '请稍后再试')}` })

/** The inviter whose code was scanned; a member has one for good. */
async function bindReferrer(invite_code: string) {
  if (!isResident()) {
    // Kept before the login is asked for, so that the code is not lost on the way there.
    keepInvitation(invite_code)
    return void askForLogin('登录后绑定推广关系')
  }
  try {
    const { status, msg } = await bindInviter(invite_code)
    // Status 1 means bound and 2 that there is an inviter already. Anything else shows the
    // server's own message if it has one.
    if (status === 1) ui.showToast('已成功绑定推广关系')
    else ui.showToast(status === 2 ? '您已有推荐人，无法重复绑定' : msg || '绑定失败')
  } catch {
    ui.showToast('绑定失败，请重试')
  }
}
