/*
 * Starts one backend on a free port for all cases and asks it over HTTP whether installed versions
 * below, equal to and above the offered one need an update.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type RunningBackend, startBackend } from '../backend'
import { offerRelease } from './releases'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

// As text 1.9.3 would sort after 1.10, so the first row passes only if the parts are compared as
// numbers.
test.each([['1.9.3', true], ['1.10', false], ['1.10.1', false], ['2.0', false]])('version 1.10 is news to %s: %s', async (installed, isNews) => {
  offerRelease(backend, '1.10')
  const reply = await fetch(`${backend.url}/api/quorvex/check-version?current_version=${installed}`)
  expect(await reply.json()).toMatchObject({ data: { version: '1.10', needUpdate: isNews } })
})
