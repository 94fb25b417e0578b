import { createPrivateKey, createPublicKey, generateKeyPairSync } from 'node:crypto'
import { cpSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { readPayAccounts } from './account'

const given = readFileSync(new URL('../../../tests/town.test.pem', import.meta.url), 'utf8')
const account = { mchid: '1900000109', apiv3_key: 'k'.repeat(32), public_key_id: 'PUB_KEY_ID_1' }
const other = generateKeyPairSync('rsa', { modulusLength: 2048 }).privateKey.export({ type: 'pkcs8', format: 'pem' })

let folder: string
const write = (name: string, text: string | Buffer) => writeFileSync(`${folder}/shops/${name}`, text)
beforeAll(() => {
  folder = mkdtempSync(`${tmpdir()}/pay-`)
  mkdirSync(`${folder}/shops`)
  write('account.json', JSON.stringify(account))
  write('apiclient_key.pem', given)
  write('apiclient_cert.pem', given)
  write('pub_key.pem', createPublicKey(createPrivateKey(given)).export({ type: 'spki', format: 'pem' }))
})
afterAll(() => rmSync(folder, { recursive: true }))

test('the operator’s accounts stand in their folder, as the service gives them', () => {
  expect(readPayAccounts(folder, 'wx1')).toMatchObject({ shops: { appId: 'wx1', merchantId: account.mchid }, operator: undefined })
  cpSync(`${folder}/shops`, `${folder}/operator`, { recursive: true })
  expect(readPayAccounts(folder, 'wx1')!.operator).toBeDefined()
})

test.each<[why: string, name: string, text: string | Buffer]>([
  ['32位', 'account.json', JSON.stringify({ ...account, apiv3_key: 'short' })],
  ['不是一对', 'apiclient_key.pem', other],
])('a file that doesn’t fit is told at the start: %s', (why, name, text) => {
  const before = readFileSync(`${folder}/shops/${name}`)
  write(name, text)
  expect(() => readPayAccounts(folder, 'wx1')).toThrow(new RegExp(`^设置 WECHAT_PAY 的文件夹 .* 里，shops 用不了：.*${why}`))
  write(name, before)
})
