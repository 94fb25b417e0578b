/** The backend dies without a warning in the middle of its work: what it has confirmed is there, and nothing is half done. */
import { spawn } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, onTestFinished, test } from 'vitest'
import { faultsOfLedger } from '../billing/money/adds-up'
import { moves } from '../billing/money/tables'
import { members } from '../identity/accounts/tables'
import { messages } from '../messaging/messages/tables'
import { claims, coupons } from '../promotion/coupons/tables'
import { orders } from '../sales/orders/tables'
import { openTown } from './town'

/** After so many the backend dies, in each of its lives. */
const REPLIES = [70, 250, 431]
const PEOPLE = 40
const REDPACKET = 2
const AT_THE_SHOP = { latitude: 29.8531, longitude: 114.322 }

const folder = mkdtempSync(join(tmpdir(), 'kill-'))
afterAll(() => rmSync(folder, { recursive: true, force: true }))

interface Confirmed { openid: string; member: number; claimed?: true; orders: string[]; messages: number[] }

async function startBackend() {
  const backend = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts'], { env: { ...process.env, DATA: folder, PORT: '0', APP_FOLDER: '' } })
  onTestFinished(() => void backend.kill('SIGKILL'))
  const url = await new Promise<string>((resolve, reject) => {
    backend.stdout.on('data', told => { const url = /http:\S+/.exec(String(told)); if (url) resolve(url[0]) })
    backend.stderr.on('data', told => reject(new Error(String(told))))
  })
  return { backend, url }
}

/** Comes to the town and does what newcomers do, until nobody answers any more. `done` hears of each reply. */
async function live(url: string, openid: string, confirmed: Confirmed[], done: () => void) {
  let token = ''
  const ask = async (path: string, body: object, method = 'POST') => {
    const headers = { 'Content-Type': 'application/json', token }
    const reply = await (await fetch(`${url}/api/${path}`, { method, headers, body: JSON.stringify(body) })).json()
    expect(reply).toMatchObject({ status: 1 })
    done()
    return reply
  }
  const account = await ask('auth/app-login', { code: `sim.${openid}` })
  token = account.session_id
  const own: Confirmed = { openid, member: account.id, orders: [], messages: [] }
  confirmed.push(own)
  await ask('auth/location', AT_THE_SHOP, 'PUT')
  await ask('coupon/receive', { coupon_id: REDPACKET })
  own.claimed = true
  const { data: { session_id } } = await ask('member-cs/create', { business_id: 1 })
  for (;;) {
    own.orders.push((await ask('food/booking', { business_id: 3, product_id: 301 })).data.order_no)
    own.messages.push((await ask('member-cs/send', { session_id, content: '在吗' })).data.message_id)
  }
}

test('what was confirmed outlives a kill at any moment, and every login opens its own account', { timeout: 600_000 }, async () => {
  const confirmed: Confirmed[] = []
  for (let round = 0; round < REPLIES.length; round++) {
    const { backend, url } = await startBackend()
    let replies = 0
    const done = () => { if (++replies === REPLIES[round]) backend.kill('SIGKILL') }
    const lives = Array.from({ length: PEOPLE }, (_, person) => live(url, `round${round}-${person}`, confirmed, done).catch((error: Error) => error))
    // Nobody was refused: the line broke.
    for (const end of await Promise.all(lives)) expect(end).toBeInstanceOf(TypeError)
  }

  const town = openTown(folder)
  expect(confirmed.length).toBeGreaterThan(PEOPLE)
  expect(confirmed.flatMap(({ orders }) => orders).length).toBeGreaterThan(PEOPLE)
  for (const { openid, member, claimed, ...made } of confirmed) {
    expect(town.find(members, member)).toMatchObject({ openid })
    if (claimed) expect(town.count(claims, { memberId: member, couponId: REDPACKET })).toBe(1)
    expect(town.count(orders, { memberId: member, number: made.orders })).toBe(made.orders.length)
    expect(town.count(messages, { id: made.messages, from: 'member' })).toBe(made.messages.length)
  }
  // Each red packet has its money, and the campaign counts each.
  const taken = town.all(claims, { couponId: REDPACKET })
  expect(town.count(moves, { purse: 'member', reason: 'redpacket', referenceId: REDPACKET })).toBe(taken.length)
  expect(town.find(coupons, REDPACKET)!.claimed).toBe(openTown().find(coupons, REDPACKET)!.claimed + taken.length)
  expect(faultsOfLedger(town)).toEqual([])
  town.close()
})
