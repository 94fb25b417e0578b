/** What operators do with a town: update it, stop it, back it up, restore it, and find what is wrong. */
import { execFile } from 'node:child_process'
import { chmodSync, chownSync, copyFileSync, existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, statSync, truncateSync, utimesSync, writeFileSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Worker } from 'node:worker_threads'
import { sql } from 'drizzle-orm'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { replaceBuild, tellTown } from '../../scripts/setup.mjs'
import type { IdentityKind } from '../../src/types/identity'
import type { ShopId } from '../../src/types/numbers'
import { balanceOf, moveMoney, outside } from '../billing/money/ledger'
import { wechatOrders } from '../billing/wechat-pay/tables'
import { shops } from '../catalog/shops/tables'
import { runCommand } from '../core/commands'
import { readSettings } from '../core/settings'
import { holdFolder } from '../core/store/database'
import { clockOf, dayAfter, dayOf } from '../core/town-time'
import { changedPassword } from '../identity/accounts/passwords'
import { secretKeptIn } from '../identity/accounts/secret'
import { consents, employees, members } from '../identity/accounts/tables'
import { issueCard, useCard } from '../loyalty/cards/holding'
import { cardOrders, cardTemplates } from '../loyalty/cards/tables'
import { entryApplications } from '../onboarding/applications/tables'
import { withdraw } from '../onboarding/withdrawals/withdraw'
import { redpacketWallet } from '../promotion/redpackets/wallet'
import { openPayment } from '../sales/payments/settle'
import { payments } from '../sales/payments/tables'
import { recalculation } from '../sales/purchases/tables'
import { startBackend } from './backend'
import { backUp, madeAt, restore } from './backups'
import { answerMeanwhile } from './meanwhile'
import { openTown } from './town'

let folder: string, town: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'upkeep-'))
  town = join(folder, 'town')
})
afterEach(() => rmSync(folder, { recursive: true }))

const state = () => readdirSync(town).filter(name => !name.endsWith('.lock')).map(name => [name, readFileSync(join(town, name)).toString('base64')])

/** Gives what a backend that doesn't start says. */
const startedBeside = (env: object) => new Promise<string>(resolve => {
  execFile(process.execPath, ['--import', 'tsx', 'server/main.ts'], { env: { ...process.env, DATA: town, PORT: '0', ...env } }, (error, _, told) => resolve(`${error?.code}: ${told.trim()}`))
})

test('a newer version beside one that still runs says so in a sentence, and leaves its town as it is', async () => {
  mkdirSync(town)
  const file = join(town, 'running.json')
  writeFileSync(file, 'of the first')
  const store = openTown(town)
  store.db.run('drop table steps')
  const before = state()

  const other = createServer().listen(0, '127.0.0.1')
  await new Promise(resolve => other.on('listening', resolve))
  const { port } = other.address() as AddressInfo
  expect(await startedBeside({ PORT: port })).toMatch(/^1: .*端口 \d+.*$/)
  other.close()

  const letGo = holdFolder(town)
  expect(await startedBeside({})).toMatch(/^1: .*还在运行.*$/)
  letGo()
  expect(state()).toEqual(before)
  store.close()
})

test('a wrong setting is told in a sentence, too', async () => {
  expect(await startedBeside({ COMMISSION: '2%' })).toMatch(/^1: .*设置 COMMISSION 写的是“2%”[^\n]*$/)
})

test('while a town is being opened, phones and people read that it is updated', async () => {
  const probe = createServer().listen(0, '127.0.0.1')
  await new Promise(resolve => probe.on('listening', resolve))
  const { port } = probe.address() as AddressInfo
  await new Promise(resolve => probe.close(resolve))

  const freePort = await answerMeanwhile({ port, host: '127.0.0.1', callPaths: ['/api'], callHeaders: ['token'] })
  const ask = async (path: string) => (await fetch(`http://127.0.0.1:${port}${path}`)).text()
  expect(JSON.parse(await ask('/api/business'))).toMatchObject({ status: 0, msg: '城市正在更新，请稍候' })
  expect(await ask('/')).toContain('<p>城市正在更新，请稍候</p>')
  await freePort()
  const backend = await startBackend({ port, dataFolder: town })
  expect(JSON.parse(await ask('/api/business'))).toMatchObject({ status: 1 })
  await backend.close()
})

test('after a kill, another program that listens where the backend did isn’t taken for it', async () => {
  const other = await startBackend({ port: 0 })
  onTestFinished(async () => { vi.unstubAllEnvs(); await other.close() })
  mkdirSync(town)
  writeFileSync(join(town, 'running.json'), JSON.stringify({ url: other.url, key: 'of the killed one' }))
  vi.stubEnv('DATA', town)
  expect(await tellTown([])).toBeUndefined()
})

test('a real town begins without anybody, and its first shop opens at the operator’s desk; only the town’s own user reads it', async () => {
  const backend = await startBackend({ port: 0, dataFolder: town, sample: false })
  onTestFinished(() => backend.close())
  const ask = async (path: string, body: object) =>
    (await fetch(`${backend.url}/api/${path}`, { method: 'POST', headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(body) })).json()
  expect(await ask('quorvex-business/login', { username: 'anjiacha', password: 'vorlane123' })).toMatchObject({ status: 0 })
  const { data: { business_id } } = await ask('business/apply', {
    contact_phone: '13900000001', industry_code: 'beauty', category_id: 1, store_name: '饺子馆', store_address: '书台街8号', legal_person_name: '林小满',
    legal_person_id: '42230119880520001X', account_holder: '林小满', bank_account: '6222020011112222', bank_name: '中国工商银行',
  })
  const password = /初始密码 (\w+)/.exec(runCommand(backend, ['approve', String(business_id)]))![1]
  expect(await ask('quorvex-business/login', { username: '13900000001', password })).toMatchObject({ status: 1, data: { name: '饺子馆' } })
  expect(statSync(town).mode & 0o077).toBe(0)
})

test('what a former version was paid counts as soon as this one runs again', () => {
  let store = openTown(town)
  const sold = () => store.find(shops, 1)!.monthlySales
  const before = sold()
  const { id } = openPayment(store, { shopId: 1, memberId: 1, amount: 2000 })
  store.change(payments, id, { state: 'success', paidAt: new Date().toISOString() })
  // Each drops the indexes that it doesn't know.
  store.db.run(sql.raw(`drop index "${recalculation}"`))
  store.close()
  store = openTown(town)
  expect(sold()).toBe(before + 1)
  store.close()
})

test('an ordinary stop leaves one whole file', () => {
  const store = openTown(town)
  const { id } = store.add(members, { nickname: '老街坊' })
  store.close()
  mkdirSync(join(folder, 'alone'))
  copyFileSync(join(town, 'town.db'), join(folder, 'alone', 'town.db'))
  const alone = openTown(join(folder, 'alone'))
  expect(alone.find(members, id)).toMatchObject({ nickname: '老街坊' })
  alone.close()
})

test('a backup is made while the town goes on, and restored after a kill, more than once', () => {
  const copies = join(folder, 'copies')
  let store = openTown(town)
  mkdirSync(join(town, 'uploads'))
  for (const name of ['first', 'second']) {
    writeFileSync(join(town, 'uploads', name), name)
    store.add(members, { nickname: name })
    backUp(town, copies)
    for (let n = 0; n < 2000; n++) store.add(members, { nickname: 'later' })
    // Nobody closes the store: what it has written lies beside its file.
    restore(copies, town)
    store = openTown(town)
    expect(store.all(members, { nickname: ['first', 'second', 'later'] }).at(-1)).toMatchObject({ nickname: name })
    expect(readFileSync(join(town, 'uploads', name), 'utf8')).toBe(name)
  }
  const letGo = holdFolder(town)
  expect(() => restore(copies, town)).toThrow('还在运行')
  letGo()
  store.close()
})

test('after a restore, and in a new town with the old secret, nobody is somebody else', async () => {
  const living = async (folder: string) => {
    const backend = await startBackend({ port: 0, dataFolder: folder, secret: 'the same everywhere', sample: false })
    const ask = async (token: string) => (await fetch(`${backend.url}/api/auth/userinfo`, { headers: { token } })).json()
    const register = (nickname: string) => {
      const { id } = backend.store.add(members, { nickname })
      return { id, token: backend.tokens.issue({ kind: 'member', id }) }
    }
    return { ...backend, ask, register }
  }
  const isOver = { code: 401, login_over: true }
  const backups = join(folder, 'backups')
  let backend = await living(town)
  const old = backend.register('老街坊')
  backUp(town, backups)
  const lost = backend.register('甲')
  await backend.close()

  const { before } = restore(backups, town)
  backend = await living(town)
  expect(await backend.ask(old.token)).toMatchObject({ data: { nickname: '老街坊' } })
  expect(await backend.ask(lost.token)).toMatchObject(isOver)
  // Their number stands on links and codes: nobody else gets it.
  const next = backend.register('乙')
  expect(next.id).toBe(lost.id + 1)
  await backend.close()

  restore(before, town)
  backend = await living(town)
  expect(await backend.ask(lost.token)).toMatchObject({ data: { nickname: '甲' } })
  expect(backend.register('丙').id).toBe(next.id + 1)
  await backend.close()

  backend = await living(join(folder, 'another'))
  backend.register('丁')
  expect(await backend.ask(old.token)).toMatchObject(isOver)
  await backend.close()

  // Begun on a new machine, that town knows nothing of the numbers that the lost one gave.
  restore(backups, join(folder, 'another'))
  backend = await living(join(folder, 'another'))
  expect(backend.register('戊').id).toBeGreaterThan(next.id + 1)
  // Nor of those whose first came after the backup.
  expect(backend.store.add(consents, { memberId: old.id, type: 'user_policy', version: '1' }).id).toBeGreaterThan(1)
  await backend.close()
})

test('the newest backup is found beside those of old, which are named by the world’s time, and timers find both', () => {
  const copies = join(folder, 'copies')
  openTown(town).close()
  const hourAgo = Date.now() - 3600_000
  renameSync(backUp(town, copies), join(copies, new Date(hourAgo).toISOString().replaceAll(':', '-')))
  const newest = backUp(town, copies)
  expect(restore(copies, town).backup).toBe(newest)
  const [former, latest] = readdirSync(copies).sort().map(name => madeAt(join(copies, name)))
  expect(former).toBe(hourAgo)
  expect(Date.now() - latest).toBeLessThan(60_000)
  for (const name of readdirSync(copies)) expect(name).toMatch(/^20.*Z$/)
})

/** As an account that may read nothing of this. Root would read it all the same. */
function asStranger<Result>(work: () => Result): Result {
  if (process.getuid!()) return work()
  process.seteuid!(65534)
  try {
    return work()
  } finally {
    process.seteuid!(0)
  }
}

test('what this account may not read is told: the newest backup isn’t passed over, and the town isn’t taken for one that rests', async () => {
  const copies = join(folder, 'copies')
  openTown(town).close()
  const [, newest] = [backUp(town, copies), backUp(town, copies)]
  writeFileSync(join(town, 'running.json'), '{}', { mode: 0 })
  for (const open of [folder, copies, town]) chmodSync(open, 0o777)
  chmodSync(newest, 0)
  expect(() => asStranger(() => restore(copies, join(folder, 'elsewhere')))).toThrow(`读不了 ${newest}`)
  chmodSync(newest, 0o700)

  vi.stubEnv('DATA', town)
  const told = vi.spyOn(console, 'error').mockImplementation(() => {})
  const ended = vi.spyOn(process, 'exit').mockImplementation(() => { throw 'the end' })
  onTestFinished(() => { vi.unstubAllEnvs(); told.mockRestore(); ended.mockRestore() })
  await expect(asStranger(() => tellTown([]))).rejects.toBe('the end')
  expect(told).toHaveBeenCalledWith(expect.stringContaining('不能读'))
})

test('a backup without its secret says so, and so does the town that is restored from it', async () => {
  const backend = await startBackend({ port: 0, dataFolder: town, secret: 'in a setting' })
  await backend.close()
  const backup = backUp(town, join(folder, 'copies'))
  expect(secretKeptIn(backup)).toBeUndefined()
  const elsewhere = join(folder, 'elsewhere')
  restore(backup, elsewhere)
  const told = vi.spyOn(console, 'warn').mockImplementation(() => {})
  onTestFinished(() => told.mockRestore())
  for (const secret of [undefined, 'in a setting']) await (await startBackend({ port: 0, dataFolder: elsewhere, secret })).close()
  expect(told.mock.calls).toEqual([[expect.stringContaining('TOKEN_SECRET')]])
})

test('a backup is made while pictures come and go', async () => {
  openTown(town).close()
  const uploads = join(town, 'uploads')
  mkdirSync(uploads)
  writeFileSync(join(uploads, 'stays'), 'whole')
  const others = new Worker(`
    const { rmSync, writeFileSync } = require('node:fs')
    for (let n = 0; ; n++) { writeFileSync(${JSON.stringify(uploads)} + '/' + n, ''); if (n > 99) rmSync(${JSON.stringify(uploads)} + '/' + (n - 100)) }`, { eval: true })
  try {
    while (readdirSync(uploads).length < 100) await new Promise(resolve => setTimeout(resolve, 5))
    for (let time = 0; time < 5; time++) expect(readFileSync(join(backUp(town, join(folder, 'copies')), 'uploads', 'stays'), 'utf8')).toBe('whole')
  } finally {
    await others.terminate()
  }
})

test('the first start after a restore waits for whoever reads the town', async () => {
  openTown(town).close()
  restore(backUp(town, join(folder, 'copies')), town)
  const reader = new Worker(`
    const { parentPort, workerData } = require('node:worker_threads')
    const database = new (require('libsql'))(workerData)
    database.exec('begin; select * from steps')
    parentPort.postMessage('reads')
    setTimeout(() => database.exec('commit'), 300)`, { eval: true, workerData: join(town, 'town.db') })
  await new Promise((resolve, reject) => { reader.once('message', resolve).once('error', reject) })
  const store = openTown(town)
  expect(store.count(members)).toBeGreaterThan(0)
  store.close()
})

test('where the town’s records are lost and its files are not, no new town begins', async () => {
  for (const [lost, begins] of [['uploads', false], ['documents', false], ['nothing', true]] as const) {
    const folderOf = join(folder, lost)
    mkdirSync(join(folderOf, lost), { recursive: true })
    // A first start that was interrupted leaves this alone.
    writeFileSync(join(folderOf, 'token-secret'), 'of this town')
    const start = startBackend({ port: 0, dataFolder: folderOf, sample: false })
    if (begins) await (await start).close()
    else await expect(start).rejects.toThrow('npm run restore')
    expect(existsSync(join(folderOf, 'town.db'))).toBe(begins)
  }
})

test('a backup leaves the town room to go on, and removes what a killed one has left', () => {
  const copies = join(folder, 'copies')
  openTown(town).close()
  const left = ['killed.part', 'on-its-way.part'].map(name => join(copies, name))
  for (const part of left) mkdirSync(join(part, 'documents'), { recursive: true })
  utimesSync(left[0], 0, 0)
  backUp(town, copies)
  expect(left.map(existsSync)).toEqual([false, true])

  const kept = readdirSync(copies)
  const photos = join(town, 'uploads')
  writeFileSync(photos, '')
  // It takes no room, but its copy would.
  truncateSync(photos, 2 ** 43)
  expect(() => backUp(town, copies)).toThrow('删掉旧的备份')
  expect(readdirSync(copies)).toEqual(kept)
})

test('a restore that was interrupted between two files is told at the start, and done again', async () => {
  const copies = join(folder, 'copies')
  openTown(town).close()
  writeFileSync(join(town, 'token-secret'), 'of this town')
  backUp(town, copies)
  // The secret has made place for the copy's, which waits to be moved in.
  const before = join(town, 'before', 'now')
  mkdirSync(`${before}.copy`, { recursive: true })
  renameSync(join(town, 'token-secret'), join(`${before}.copy`, 'token-secret'))
  expect(await startedBeside({})).toMatch(/^1: .*中断.*$/)
  expect(existsSync(join(town, 'token-secret'))).toBe(false)
  expect(() => backUp(town, copies)).toThrow('中断')

  restore(copies, town)
  const backend = await startBackend({ port: 0, dataFolder: town })
  await backend.close()
  expect(readFileSync(join(town, 'token-secret'), 'utf8')).toBe('of this town')
})

test.each<[string, (whole: Buffer) => Buffer]>([
  ['pages that the disk has lost', whole => whole.fill(7, whole.length / 2, whole.length / 2 + 40_960)],
  ['nothing', () => Buffer.alloc(0)],
])('a file with %s is refused, and stays as it is', (_, damage) => {
  openTown(town).close()
  const file = join(town, 'town.db')
  writeFileSync(file, damage(readFileSync(file)))
  const before = state()
  expect(() => openTown(town)).toThrow('坏了')
  expect(() => backUp(town, join(folder, 'copies'))).toThrow('坏了')
  expect(state()).toEqual(before)
})

test('after an update, phones that are open still get the pages of the build that they came from, for some days', async () => {
  const app = join(folder, 'dist')
  const build = (page: string) => {
    const coming = join(folder, 'coming')
    mkdirSync(join(coming, 'assets'), { recursive: true })
    writeFileSync(join(coming, 'assets', page), page)
    replaceBuild(coming, app)
  }
  const kept = join(folder, 'dist-earlier', 'assets')
  for (const page of ['long-ago.js', 'last.js', 'now.js']) build(page)
  utimesSync(join(kept, 'long-ago.js'), 0, 0)
  build('now.js')
  const backend = await startBackend({ port: 0, appFolder: app })
  const replies = await Promise.all(['long-ago', 'last', 'now'].map(page => fetch(`${backend.url}/assets/${page}.js`)))
  await backend.close()
  expect(replies.map(({ status }) => status)).toEqual([404, 200, 200])
})

test('a clock that is set back an hour takes nobody’s card, login or code', async () => {
  const backend = await startBackend({ port: 0 })
  const { store, tokens } = backend
  onTestFinished(async () => { vi.useRealTimers(); await backend.close() })
  const ask = async (kind: IdentityKind, path: string, body?: object) => {
    const headers = { 'Content-Type': 'application/json', token: tokens.issue({ kind, id: 1 }) }
    return (await fetch(`${backend.url}/api/${path}`, { method: body ? 'POST' : 'GET', headers, body: JSON.stringify(body) })).json()
  }
  const noon = Date.parse(`${dayAfter(dayOf(), 1)}T12:00`)
  vi.useFakeTimers({ now: noon, toFake: ['Date'] })
  const card = issueCard(store, store.find(cardTemplates, 8)!, { memberId: 1, paid: 0, method: 'gift' })
  store.change(employees, 1, changedPassword(''))
  expect(await ask('member', 'auth/send-bind-sms', { phone: '13900000001' })).toMatchObject({ status: 1 })

  vi.setSystemTime(noon - 3600_000)
  expect(useCard(store, card, {}).usesLeft).toBe(card.usesLeft - 1)
  expect(await ask('employee', 'employee/profile')).toMatchObject({ status: 1 })
  expect(await ask('member', 'auth/send-bind-sms', { phone: '13900000001' })).toMatchObject({ status: 1 })
})

/** As an operator types it, in a folder of their own. */
const command = (script: string, words: string[], cwd: string, env: object) => new Promise<string>(resolve => {
  execFile(process.execPath, [join(process.cwd(), 'scripts', script), ...words], { cwd, env: { ...process.env, ...env } }, (_, said, told) => resolve(said + told))
})

test('the settings in .env hold for the commands, too, and only the town’s own user reads them', async () => {
  // As Windows writes it, with a sign that nobody sees.
  writeFileSync(join(folder, '.env'), `\uFEFFDATA=${town}\r\n`, { mode: 0o644 })
  expect(await command('town.mjs', [], folder, { DATA: undefined })).toContain(`文件夹是 ${town}。`)
  expect(await command('town.mjs', [], folder, { DATA: '/elsewhere' })).toContain('文件夹是 /elsewhere。')
  expect(statSync(join(folder, '.env')).mode & 0o077).toBe(0)
  // It would take the next line with it.
  writeFileSync(join(folder, '.env'), `# 城市\nTOKEN_SECRET＝key\nDATA=${town}\n`)
  expect(await command('town.mjs', [], folder, { DATA: undefined })).toMatch(/^没有执行：.* 第 2 行写错了。[^\n]*\n$/)
})

test('a backup tells of which town it is, that none runs there, and that it lies on the same disk; made by root, it is the town’s own', async () => {
  openTown(town).close()
  const owner = process.getuid!() || 65534
  if (owner === 65534) chownSync(town, owner, owner)
  const copies = join(folder, 'copies')
  const told = await command('backups.mjs', ['backup', copies], process.cwd(), { DATA: town })
  for (const part of [`${town} 里的城市已备份到`, '没有正在运行的城市', '同一个磁盘']) expect(told).toContain(part)
  const [backup] = readdirSync(copies)
  expect([copies, join(copies, backup, 'town.db'), join(town, 'town.db')].map(path => statSync(path).uid)).toEqual([owner, owner, owner])
})

test('a restore tells what was paid since the backup, also of a damaged town, and takes an old backup only by its name', async () => {
  const copies = join(folder, 'copies')
  let backend = await startBackend({ port: 0, dataFolder: town })
  const run = (...words: string[]) => runCommand(backend, words)
  moveMoney(backend.store, { from: outside, to: redpacketWallet(1), amount: 5000, reason: 'charge' })
  const { id } = withdraw(backend.store, { ownerKind: 'partner', ownerId: 1, amount: 1000 })
  run('pay-redpackets', '1', '3')
  const held = () => balanceOf(backend.store, redpacketWallet(1))
  const before = held()
  const backup = backUp(town, copies)
  const old = join(copies, '2026-01-02T03-00-00.000Z')
  renameSync(backup, old)
  run('pay-redpackets', '1', '9')
  run('payout', String(id), 'paid')
  run('pay-employee', '13800000005', '9', '夏青 $(id)', '中国农业银行', '6228480012345678')
  run('plan', '5', '专业版')
  for (const words of [['approve', '1', '1600000044'], ['close', '3'], ['quit-partner', '13800000004'], ['delete-account', '8'], ['community-delete', 'post', '2'], ['community-reject', 'review', '2', '辱骂他人'], ['freeze', '7', '刷红包']]) run(...words, 'yes')
  const { id: referenceId } = backend.store.add(cardOrders, { memberId: 1, template: backend.store.first(cardTemplates, { shopId: 1 }) })
  backend.store.add(wechatOrders, { paySign: 'known', purpose: 'card', referenceId, amount: 8800, state: 'paid', until: '' })
  backend.store.add(entryApplications, { shopId: 99 as ShopId, name: '饺子馆', type: 1, categoryId: 1, contactPhone: '13900000001', username: 'jiaozi', documents: {} })
  await backend.close()

  const restored = (...words: string[]) => command('backups.mjs', ['restore', ...words], process.cwd(), { DATA: town })
  expect(await restored(copies)).toMatch(/^没有执行：.*2026-01-02.*早 \d+ 天/)
  const whole = readFileSync(join(town, 'town.db'))
  const told = await restored(old)
  for (const part of [/pay-redpackets 1 9\n/, `payout ${id} paid\n`, /pay-employee employee:13800000005 9 '夏青 \$\(id\)' 中国农业银行 6228480012345678\n/, /plan 5 专业版\n/, /小安.* 付给 1 安家茶.* ¥88\n/]) expect(told).toMatch(part)
  for (const command of ['approve 1 1600000044', 'close 3', 'quit-partner 13800000004', 'delete-account 8', 'community-delete post 2', 'community-reject review 2 辱骂他人', 'freeze 7 刷红包']) expect(told).toContain(`：npm run town -- ${command}\n`)
  for (const other of ['pay-redpackets 1 3', '没有完整的记录']) expect(told).not.toContain(other)
  expect(told).toContain('也换成新的：\n  饺子馆 13900000001\n')
  const former = (told: string) => /恢复错了：.* (\S+)\n/.exec(told)![1]
  // It was the wrong one. What the town had decided stands again, and nobody is told to undo it.
  expect(await restored(former(told))).toContain('没有要重新做的事')
  const wrong = await restored(old)
  openTown(town).close()
  const undone = await restored(former(wrong))
  expect(undone).toMatch(/到 .* 运行的是恢复错了的城市/)
  expect(undone).not.toContain('npm run town')
  const anew = await restored(old)
  expect(anew).toContain('close 3\n')
  // Killed before all was in its place: the former town is where the first try had moved it.
  mkdirSync(`${former(anew)}.copy`)
  expect(await restored(old)).toContain('pay-redpackets 1 9\n')
  // Again, since the window hung: what is read last must not say that nothing is to be done.
  expect(await restored(old)).toMatch(/上一次恢复时列出的.*pay-redpackets 1 9\n/s)
  // A new machine knows nothing of what came after it.
  expect(await command('backups.mjs', ['restore', old], process.cwd(), { DATA: join(folder, 'elsewhere') })).toMatch(/2026-01-02 11:00 以后付过哪些钱.*先不要转账/)
  expect(told).toContain(`${dayOf()} ${clockOf().slice(0, 2)}`)
  expect(told).toContain('恢复成了 2026-01-02 11:00 的备份')

  writeFileSync(join(town, 'town.db'), whole.subarray(0, 4096))
  expect(await restored(old)).toMatch(/2026-01-02 11:00 以后付过哪些钱.*没有完整的记录/)
  backend = await startBackend({ port: 0, dataFolder: town })
  expect(held()).toBe(before)
  await backend.close()
})

test('on a full disk each command says so', async () => {
  const backend = await startBackend({ port: 0, commandKey: 'key' })
  onTestFinished(() => backend.close())
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(backend.store, 'transaction').mockImplementation(() => { throw Object.assign(new Error('database or disk is full'), { code: 'SQLITE_FULL' }) })
  const reply = await fetch(`${backend.url}/town`, { method: 'POST', headers: { Authorization: 'Bearer key', 'Content-Type': 'application/json' }, body: '["owed"]' })
  vi.restoreAllMocks()
  expect(await reply.text()).toContain('磁盘满了')
})

test.each([
  ['COMMISSION', '2%'], ['COMMISSION', '120'], ['PORT', 'abc'], ['PORT', '80.5'], ['PROXIES', 'localhost'], ['SPEECH', 'nowhere'], ['VITE_HOME_CITY', '成都'], ['VITE_HOME_CITY', '999999 成都'], ['VITE_HOME_CITY', '510100 咸宁'],
  ['LANGUAGE_MODEL', 'qwen2.5:7b'], ['LANGUAGE_MODEL', 'http://127.0.0.1:11434/v1'],
])('%s=%s is told at the start', (name, value) => {
  expect(() => readSettings({ [name]: value })).toThrow(`设置 ${name} 写的是“${value}”`)
})

test('a wrong key is told without it', () => {
  expect(() => readSettings({ LANGUAGE_MODEL: 'http://127.0.0.1:11434/v1 small', LANGUAGE_MODEL_KEY: 'sk-secret…' })).toThrow(/LANGUAGE_MODEL_KEY(?!.*sk-secret)/)
})
