import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { secretIn } from './secret'

test('the secret outlasts a restart; one that got lost while it was written is made again', () => {
  const folder = mkdtempSync(join(tmpdir(), 'secret-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  writeFileSync(`${folder}/token-secret`, '')
  const secret = secretIn(folder)
  expect(secret).toMatch(/^[\da-f]{64}$/)
  expect(secretIn(folder)).toBe(secret)
})
