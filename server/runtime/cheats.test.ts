/** What people try with an ordinary login who want to gain, or to spite somebody: each way that was once open stands here, with what they get now. */
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { IdentityKind } from '../../src/types/identity'
import { cardTemplates } from '../loyalty/cards/tables'
import { type RunningBackend, startBackend } from './backend'

let backend: RunningBackend
beforeEach(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterEach(() => backend.close())

type Who = [kind: IdentityKind, id: number]
const resident: Who = ['member', 3]
const staff: Who = ['staff', 1]

/** One call as `who`, else as the cheat: with fields it is a POST. Gives the reply. */
type Send = (path: string, fields?: object, who?: Who) => Promise<Reply>
// eslint-disable-next-line @typescript-eslint/no-explicit-any
type Reply = any

const sendAs = ([kind, id]: Who): Send => async (path, fields, who) => {
  if (who) return sendAs(who)(path, fields)
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind, id }) }
  return (await fetch(`${backend.url}/api/${path}`, { headers, ...fields && { method: 'POST', body: JSON.stringify(fields) } })).json()
}

/** How many of so many calls are answered with success. */
const passed = async (times: number, call: () => Promise<Reply>) => (await Promise.all(Array.from({ length: times }, call))).filter(({ status }) => status === 1).length

const cheats: [what: string, who: Who, sends: (send: Send) => unknown, gets: unknown][] = [
  ['a coupon that its shop gives to some alone, by its number', resident, send => send('coupon/receive', { coupon_id: 102 }), { status: 0, msg: '优惠不存在' }],
  ['a newcomer’s gifts with a number that has an account, by denying that it is one’s own', resident, async send => {
    const phone = '13800000015'
    const { data: { simulated_code: code } } = await send('auth/send-bind-sms', { phone })
    return send('auth/app-login', { phone, code, is_mine: 0 })
  }, { mid: 7 }],
  ['free cards without end', resident, send => {
    backend.store.change(cardTemplates, 1, { price: 0 })
    return passed(5, () => send('card/purchase', { card_template_id: 1 }))
  }, 1],
  ['deliveries without end to a rival', resident, send => passed(30, () => send('food/takeaway', {
    business_id: 1, products: [{ product_id: 101, quantity: 1 }], phone: '13900000009', address: '书台街8号',
  })), 20],
  ['customers without end who were never sent to a rival', staff, send => passed(40, () => send('cross-store-order/submit', { order_type: 2, target_business_id: 15 })), 30],
]

test.each(cheats)('%s', async (_, who, sends, gets) => expect({ got: await sends(sendAs(who)) }).toMatchObject({ got: gets }))
