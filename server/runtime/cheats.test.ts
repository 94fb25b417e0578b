/** What people try with an ordinary login who want to gain, or to spite somebody: each way that was once open stands here, with what they get now. */
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { IdentityKind } from '../../src/types/identity'
import { type RunningBackend, startBackend } from './backend'

let backend: RunningBackend
beforeEach(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterEach(() => backend.close())

type Who = [kind: IdentityKind, id: number]
const resident: Who = ['member', 3]

/** One call as `who`, else as the cheat: with fields it is a POST. Gives the reply. */
type Send = (path: string, fields?: object, who?: Who) => Promise<Reply>
// eslint-disable-next-line @typescript-eslint/no-explicit-any
type Reply = any

const sendAs = ([kind, id]: Who): Send => async (path, fields, who) => {
  if (who) return sendAs(who)(path, fields)
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind, id }) }
  return (await fetch(`${backend.url}/api/${path}`, { headers, ...fields && { method: 'POST', body: JSON.stringify(fields) } })).json()
}

const cheats: [what: string, who: Who, sends: (send: Send) => unknown, gets: unknown][] = [
  ['a coupon that its shop gives to some alone, by its number', resident, send => send('coupon/receive', { coupon_id: 102 }), { status: 0, msg: '优惠不存在' }],
]

test.each(cheats)('%s', async (_, who, sends, gets) => expect(await sends(sendAs(who))).toMatchObject(gets as object))
