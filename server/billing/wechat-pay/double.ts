/** Stands in for WeChat Pay in tests: it speaks the same interface, with keys of its own, and somebody can pay there. */
import { createCipheriv, generateKeyPairSync, type KeyObject, randomBytes, sign, verify } from 'node:crypto'
import { createServer, type IncomingMessage } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { PayAccount } from './account'
import type { OrderNews } from './service'

interface Asked { out_trade_no: string; notify_url: string; description: string; amount: { total: number }; payer: Record<string, string>; sub_mchid?: string }
interface Order extends Asked { account: PayAccount; state: OrderNews['trade_state'] }
interface Refund { out_trade_no: string; out_refund_no: string; reason: string; amount: { refund: number; total: number } }
type Answer = [status: number, fields?: object]

const lines = (...parts: string[]) => Buffer.from(parts.map(part => `${part}\n`).join(''))
const random = () => randomBytes(16).toString('hex')

export class WechatPayDouble {
  readonly orders = new Map<string, Order>()
  readonly refunds = new Map<string, Refund>()
  /** While the service is down. */
  isAway = false
  /** Signs its next answer wrongly, as the service does now and then. */
  liesOnce = false
  readonly #server = createServer((request, response) => void this.#hear(request).then(([status, headers, text]) => response.writeHead(status, headers).end(text)))
  readonly #keys = new Map<PayAccount, { theirs: KeyObject; own: KeyObject }>()

  static async open(): Promise<WechatPayDouble & { accounts: { shops: PayAccount; operator: PayAccount } }> {
    const double = new WechatPayDouble()
    await new Promise<void>(resolve => double.#server.listen(0, '127.0.0.1', resolve))
    return Object.assign(double, { accounts: { shops: double.#admit('1230000109'), operator: double.#admit('1900000108') } })
  }

  close() { this.#server.close().closeAllConnections() }

  #admit(merchantId: string): PayAccount {
    const [theirs, own] = [1, 2].map(() => generateKeyPairSync('rsa', { modulusLength: 2048 }))
    const account = {
      appId: 'wx0123456789abcdef', merchantId, key: theirs.privateKey, serial: random().toUpperCase(), secret: random(),
      serviceKey: own.publicKey, serviceKeyId: `PUB_KEY_ID_${merchantId}`, service: `http://127.0.0.1:${(this.#server.address() as AddressInfo).port}`,
    }
    this.#keys.set(account, { theirs: theirs.publicKey, own: own.privateKey })
    return account
  }

  #signed(account: PayAccount, text: string) {
    const [time, nonce] = [String(Math.floor(Date.now() / 1000)), random()]
    return {
      'Content-Type': 'application/json', 'Wechatpay-Timestamp': time, 'Wechatpay-Nonce': nonce, 'Wechatpay-Serial': account.serviceKeyId,
      'Wechatpay-Signature': sign('sha256', lines(time, nonce, text), this.#keys.get(account)!.own).toString('base64'),
    }
  }

  async #hear(request: IncomingMessage): Promise<[status: number, headers: Record<string, string>, text: string]> {
    const { method = '', url = '', headers: { authorization = '' } } = request
    let body = ''
    for await (const piece of request) body += String(piece)
    if (this.isAway) return [500, {}, '{"code":"SYSTEM_ERROR"}']
    const proof = Object.fromEntries([...authorization.matchAll(/(\w+)="([^"]*)"/g)].map(([, name, value]) => [name, value]))
    const [account, keys] = [...this.#keys].find(([{ merchantId, serial }]) => merchantId === proof.mchid && serial === proof.serial_no) ?? []
    if (!account || !verify('sha256', lines(method, url, proof.timestamp, proof.nonce_str, body), keys!.theirs, Buffer.from(proof.signature, 'base64'))) return [401, {}, '{"code":"SIGN_ERROR"}']
    const [status, fields] = /[\u{10000}-\u{10ffff}]/u.test(body) ? [400] : this.#answer(account, url, body)
    const text = fields ? JSON.stringify(fields) : ''
    const headers = this.#signed(account, this.liesOnce ? 'a lie' : text)
    this.liesOnce = false
    return [status, headers, text]
  }

  #answer(account: PayAccount, url: string, body: string): Answer {
    const isOfShops = account.merchantId === '1230000109'
    if (url.endsWith('/jsapi')) {
      const asked = JSON.parse(body) as Asked
      const isWhole = /^[\w|*-]{6,32}$/.test(asked.out_trade_no) && asked.amount.total > 0 && asked.payer[isOfShops ? 'sp_openid' : 'openid']
        && Boolean(asked.sub_mchid) === isOfShops && url.includes('/partner/') === isOfShops
      const { state, ...known } = this.orders.get(asked.out_trade_no) ?? { state: 'NOTPAY', ...asked, account }
      if (!isWhole || state !== 'NOTPAY' || JSON.stringify(known) !== JSON.stringify({ ...asked, account })) return [400, { code: 'INVALID_REQUEST' }]
      this.orders.set(asked.out_trade_no, { ...asked, account, state })
      return [200, { prepay_id: `wx${asked.out_trade_no}` }]
    }
    if (url.endsWith('/refunds')) {
      const refund = JSON.parse(body) as Refund
      const order = this.orders.get(refund.out_trade_no)
      if (order?.state !== 'SUCCESS' && !this.refunds.has(refund.out_refund_no)) return [403, { code: 'TRADE_ERROR' }]
      this.refunds.set(refund.out_refund_no, refund)
      order!.state = 'REFUND'
      return [200, { out_refund_no: refund.out_refund_no, status: 'PROCESSING' }]
    }
    const order = this.orders.get(/out-trade-no\/([^?/]+)/.exec(url)?.[1] ?? '')
    if (!order) return [404, { code: 'ORDER_NOT_EXIST' }]
    if (!url.endsWith('/close')) return [200, newsOf(order)]
    if (order.state === 'SUCCESS') return [400, { code: 'ORDERPAID' }]
    order.state = 'CLOSED'
    return [204]
  }

  /** Somebody types their password; whether the town is told is another thing. Gives the order's number. */
  pay(sheet: { package: string }): string {
    const number = sheet.package.replace('prepay_id=wx', '')
    const order = this.orders.get(number)!
    if (order.state !== 'NOTPAY') throw new Error(`Order ${number} is ${order.state}: WeChat’s sheet refuses it.`)
    order.state = 'SUCCESS'
    return number
  }

  /** Gives what the town answers. `change` alters the text after it was signed. */
  async tell(number: string, { total, change = text => text }: { total?: number; change?: (text: string) => string } = {}): Promise<number> {
    const order = this.orders.get(number)!
    const nonce = random().slice(0, 12)
    const lock = createCipheriv('aes-256-gcm', order.account.secret, nonce).setAAD(Buffer.from('transaction'))
    const ciphertext = Buffer.concat([lock.update(JSON.stringify(newsOf(order, total))), lock.final(), lock.getAuthTag()]).toString('base64')
    const text = JSON.stringify({
      id: random(), event_type: 'TRANSACTION.SUCCESS', resource_type: 'encrypt-resource', summary: '支付成功',
      resource: { original_type: 'transaction', algorithm: 'AEAD_AES_256_GCM', ciphertext, associated_data: 'transaction', nonce },
    })
    return (await fetch(order.notify_url, { method: 'POST', headers: this.#signed(order.account, text), body: change(text) })).status
  }
}

function newsOf({ out_trade_no, state, amount }: Order, total = amount.total): OrderNews {
  const about = { out_trade_no, trade_state: state }
  return ['NOTPAY', 'CLOSED'].includes(state) ? about : { ...about, transaction_id: `4200${out_trade_no.slice(0, 24)}`, amount: { total } }
}
