import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { Uploads } from './files'
import { removeFiles } from './removal'
import { removals, uploads } from './tables'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

const post = async (path: string, body: BodyInit, member: number) =>
  (await fetch(`${backend.url}/api/upload/${path}`, { method: 'POST', headers: { token: backend.tokens.issue({ kind: 'member', id: member }) }, body })).json()

async function send(member: number, shade = 1): Promise<string | undefined> {
  const form = new FormData()
  form.append('file', new File([Uint8Array.of(0xff, 0xd8, 0xff, shade)], 'photo.jpg'))
  return (await post('image', form, member)).data?.url
}
const takeBack = (url: string, member: number) => post('image/delete', new URLSearchParams({ url }), member)
const isThere = async (url: string) => (await fetch(backend.url + url)).ok

test('one login sends no pictures without end', async () => {
  const sent = await Promise.all(Array.from({ length: 305 }, () => send(4)))
  expect(sent.filter(Boolean)).toHaveLength(300)
})

test('a few bytes that claim to be a huge picture are refused: whoever saw it would need gigabytes', async () => {
  const claiming = (side: number) => Buffer.concat([Buffer.from('ffd8ffc0001108', 'hex'), Buffer.from(Uint16Array.of(side, side).buffer).swap16()])
  const keep = (side: number) => new Uploads().keep(new File([claiming(side)], 'photo.jpg'))
  await expect(keep(4096)).resolves.toMatch(/jpg$/)
  await expect(keep(16000)).rejects.toThrow('图片太大')
})

test('a picture that is sent again is the same one, and stays until its sender has taken it back as often', async () => {
  const url = (await send(1))!
  expect(await send(1)).toBe(url)
  expect(await send(3)).not.toBe(url)
  expect(await takeBack(url, 3)).toMatchObject({ status: 0 })
  expect(await takeBack(url, 1)).toMatchObject({ status: 1 })
  expect(await isThere(url)).toBe(true)
  await takeBack(url, 1)
  expect(await isThere(url)).toBe(false)
})

test('a deleted post takes its pictures along, but for those that something else shows', async () => {
  const [one, other] = [(await send(5, 2))!, (await send(5, 3))!]
  const call = async (method: string, path: string, body?: object) => (await fetch(`${backend.url}/api/${path}`, {
    method, headers: { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind: 'member', id: 5 }) }, body: body && JSON.stringify(body),
  })).json()
  const publish = async (...images: string[]) => (await call('POST', 'ugc/post', { content: '淦河边的傍晚', images })).data.id
  const [first, second] = [await publish(one, other), await publish(other)]
  expect(await call('DELETE', `ugc/post/${first}`)).toMatchObject({ status: 1 })
  expect([await isThere(one), await isThere(other)]).toEqual([false, true])
  await call('PUT', 'member/profile', { avatar: other })
  await call('DELETE', `ugc/post/${second}`)
  expect(await isThere(other)).toBe(true)
})

test('a picture stays whole for whoever looks at it while it is sent again', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'uploads-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const uploads = new Uploads(folder)
  const body = new Uint8Array(8e6)
  body.set([0xff, 0xd8, 0xff])
  const keep = () => uploads.keep(new File([body], 'photo.jpg'), 'member 1')
  const name = basename(await keep())
  for (let time = 0; time < 5; time++) {
    const looks = Array.from({ length: 10 }, async () => (await uploads.read(name))?.body.length)
    const [, ...sizes] = await Promise.all([keep(), ...looks, keep()])
    expect(new Set(sizes.slice(0, looks.length))).toEqual(new Set([body.length]))
  }
})

test('a kill between forgetting a file and removing it leaves that to the next start', async () => {
  const dataFolder = mkdtempSync(join(tmpdir(), 'uploads-'))
  onTestFinished(() => rmSync(dataFolder, { recursive: true }))
  const killed = await startBackend({ port: 0, dataFolder })
  const [gone, again] = await Promise.all([1, 2].map(shade => killed.uploads.keep(new File([Uint8Array.of(0xff, 0xd8, 0xff, shade)], 'photo.jpg'), 'member 1')))
  vi.spyOn(killed.uploads, 'remove').mockReturnValue(false)
  removeFiles(killed, 'uploads', [gone, again].map(path => basename(path)))
  killed.store.add(uploads, { path: again, ownerKind: 'member', ownerId: 1 })
  await killed.close()
  const next = await startBackend({ port: 0, dataFolder })
  expect([await next.uploads.read(basename(gone)), await next.uploads.read(basename(again))]).toEqual([undefined, expect.anything()])
  expect(next.store.count(removals)).toBe(0)
  await next.close()
})

test('a file that can’t be removed ends nothing, and the log tells of it', () => {
  const folder = mkdtempSync(join(tmpdir(), 'uploads-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  mkdirSync(join(folder, 'photo.jpg'))
  const told = vi.spyOn(console, 'error').mockImplementation(() => {})
  onTestFinished(() => told.mockRestore())
  expect(new Uploads(folder).remove('photo.jpg')).toBe(false)
  expect(told).toHaveBeenCalledOnce()
})
