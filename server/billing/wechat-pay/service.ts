/** Speaks with WeChat Pay by its published interface, version 3: each side signs whatever it says. */
import { createDecipheriv, randomBytes, sign, verify } from 'node:crypto'
import type { Fen } from '../../../src/types/numbers'
import type { PayAccount } from './account'

/** By what the service finds an order. With a shop's number there it is the shop that is paid, else the operator. */
export interface ServiceOrder { number: string; amount: Fen; subMerchantId?: string | null }

/** What the service tells of an order. */
export interface OrderNews {
  out_trade_no: string
  trade_state: 'SUCCESS' | 'REFUND' | 'NOTPAY' | 'CLOSED' | 'REVOKED' | 'USERPAYING' | 'PAYERROR' | 'ACCEPT'
  transaction_id?: string
  /** The shop that was paid, by its number there; absent where it was the operator. */
  sub_mchid?: string
  /** Absent until it was paid. */
  amount?: { total: Fen }
}

const PATIENCE = 10_000
/** In seconds: what is older may have been caught on its way. */
const OLDEST = 300
const LONGEST_DESCRIPTION = 127
/** 80 bytes, of which a Chinese character takes three. */
const LONGEST_REASON = 26
/** The service refuses whatever holds an emoji. */
const plain = (text: string, most: number) => text.replace(/[\u{10000}-\u{10ffff}]/gu, '').trim().slice(0, most)

const ordersOf = ({ subMerchantId }: ServiceOrder) => subMerchantId ? '/v3/pay/partner/transactions' : '/v3/pay/transactions'
const parties = ({ merchantId }: PayAccount, { subMerchantId }: ServiceOrder): Record<string, string> =>
  subMerchantId ? { sp_mchid: merchantId, sub_mchid: subMerchantId } : { mchid: merchantId }

/** Gives the name by which a phone can pay the order. */
export async function openOrder(account: PayAccount, order: ServiceOrder, { openid, description, notifyUrl }: { openid: string; description: string; notifyUrl: string }): Promise<string> {
  const { prepay_id } = await ask<{ prepay_id: string }>(account, `${ordersOf(order)}/jsapi`, {
    ...parties(account, order),
    ...order.subMerchantId ? { sp_appid: account.appId, payer: { sp_openid: openid } } : { appid: account.appId, payer: { openid } },
    out_trade_no: order.number, description: plain(description, LONGEST_DESCRIPTION), amount: { total: order.amount, currency: 'CNY' }, notify_url: notifyUrl,
  })
  return prepay_id
}

export const newsOf = (account: PayAccount, order: ServiceOrder) =>
  ask<OrderNews>(account, `${ordersOf(order)}/out-trade-no/${order.number}?${new URLSearchParams(parties(account, order))}`)

/** Nobody can pay it any more. The service refuses it in the order's first five minutes, and when it has been paid. */
export const closeOrder = (account: PayAccount, order: ServiceOrder) =>
  ask(account, `${ordersOf(order)}/out-trade-no/${order.number}/close`, parties(account, order))

/** The payer reads the reason in WeChat. However often it is sent, they get their money once. */
export const payBack = (account: PayAccount, { number, amount, subMerchantId }: ServiceOrder, reason: string) =>
  ask(account, '/v3/refund/domestic/refunds', {
    sub_mchid: subMerchantId ?? undefined, out_trade_no: number, out_refund_no: number,
    reason: plain(reason, LONGEST_REASON), amount: { refund: amount, total: amount, currency: 'CNY' },
  })

/** What the phone hands to WeChat's payment sheet as it is. */
export function sheetFor(account: PayAccount, prepayId: string) {
  const { time, nonce } = stamp()
  const order = `prepay_id=${prepayId}`
  return { appId: account.appId, timeStamp: time, nonceStr: nonce, package: order, signType: 'RSA', paySign: signed(account, account.appId, time, nonce, order) }
}

/** Whether the service has said this, just now. */
export function isFromService({ serviceKey, serviceKeyId }: PayAccount, headers: Headers, text: string): boolean {
  const [serial, time, nonce, signature] = ['Serial', 'Timestamp', 'Nonce', 'Signature'].map(name => headers.get(`Wechatpay-${name}`) ?? '')
  if (serial !== serviceKeyId || !verify('sha256', lines(time, nonce, text), serviceKey, Buffer.from(signature, 'base64'))) return false
  const isNew = Math.abs(Date.now() / 1000 - Number(time)) < OLDEST
  if (!isNew) console.error(`没有接受微信支付在 ${new Date(Number(time) * 1000).toISOString()} 发来的通知，这里是 ${new Date().toISOString()}：服务器的时钟可能不准。`)
  return isNew
}

interface Notice { event_type: string; resource: { ciphertext: string; nonce: string; associated_data?: string } }

/** What the service tells by itself, when that is a payment. */
export function readNotice({ secret }: PayAccount, text: string): OrderNews | undefined {
  const { event_type, resource } = JSON.parse(text) as Notice
  if (event_type !== 'TRANSACTION.SUCCESS') return undefined
  const locked = Buffer.from(resource.ciphertext, 'base64')
  const lock = createDecipheriv('aes-256-gcm', secret, resource.nonce, { authTagLength: 16 })
  lock.setAAD(Buffer.from(resource.associated_data ?? '')).setAuthTag(locked.subarray(-16))
  return JSON.parse(lock.update(locked.subarray(0, -16), undefined, 'utf8') + lock.final('utf8')) as OrderNews
}

/** Every question here may be put twice. That is needed: now and then the service signs an answer wrongly, to see whether anybody notices. */
async function ask<Reply>(account: PayAccount, path: string, fields?: object, isSecond = false): Promise<Reply> {
  const [method, body] = fields ? ['POST', JSON.stringify(fields)] : ['GET', '']
  const { time, nonce } = stamp()
  const proof = { mchid: account.merchantId, serial_no: account.serial, timestamp: time, nonce_str: nonce, signature: signed(account, method, path, time, nonce, body) }
  const response = await fetch(account.service + path, {
    method, body: body || undefined, signal: AbortSignal.timeout(PATIENCE),
    headers: {
      'Content-Type': 'application/json', Accept: 'application/json', 'User-Agent': 'Vorlane', 'Wechatpay-Serial': account.serviceKeyId,
      Authorization: `WECHATPAY2-SHA256-RSA2048 ${Object.entries(proof).map(([name, value]) => `${name}="${value}"`).join()}`,
    },
  })
  const text = await response.text()
  if (!response.ok) throw new Error(`WeChat Pay refuses ${method} ${path}: ${response.status} ${text}`)
  if (isFromService(account, response.headers, text)) return (text && JSON.parse(text)) as Reply
  if (isSecond) throw new Error(`What answers ${method} ${path} isn’t WeChat Pay.`)
  return ask(account, path, fields, true)
}

const stamp = () => ({ time: String(Math.floor(Date.now() / 1000)), nonce: randomBytes(16).toString('hex') })
const lines = (...parts: string[]) => Buffer.from(parts.map(part => `${part}\n`).join(''))
const signed = ({ key }: PayAccount, ...parts: string[]) => sign('sha256', lines(...parts), key).toString('base64')
