import { expect, test, vi } from 'vitest'
import { setStorage } from '@/platform/storage'

test('who has agreed is asked again, once, when another company gets what people ask', async () => {
  const agreement = () => { vi.resetModules(); return import('./privacy-consent') }
  (await agreement()).keepAgreement()
  expect((await agreement()).hasAgreedToPrivacy()).toBe(true)
  vi.stubEnv('OPERATOR_MODEL_COMPANY', '某某智能有限公司')
  const { hasAgreedToPrivacy, keepAgreement, whatChangedInPrivacy } = await agreement()
  expect(hasAgreedToPrivacy()).toBe(false)
  expect(whatChangedInPrivacy()).toContain('现在由某某智能有限公司的语言模型处理')
  keepAgreement()
  expect(hasAgreedToPrivacy()).toBe(true)
  vi.unstubAllEnvs()
})

test('a new edition is put to everybody who agreed to another, also before editions were kept', async () => {
  setStorage('has_agreed_privacy', true)
  vi.resetModules()
  vi.doMock('@/legal/editions', () => ({ privacyEdition: '3.0', privacy: { version: '3.0', since: '2027年3月1日' } }))
  const { hasAgreedToPrivacy, keepAgreement, whatChangedInPrivacy } = await import('./privacy-consent')
  expect([hasAgreedToPrivacy(), whatChangedInPrivacy()]).toEqual([false, '隐私政策有了新版本（3.0），自2027年3月1日起生效，请您重新确认。'])
  keepAgreement()
  expect([hasAgreedToPrivacy(), whatChangedInPrivacy()]).toEqual([true, undefined])
})
