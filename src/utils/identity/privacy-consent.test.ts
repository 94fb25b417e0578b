import { expect, test, vi } from 'vitest'
import { setStorage } from '@/platform/storage'

test('who has agreed is asked again, once, when another company gets what people ask', async () => {
  setStorage('has_agreed_privacy', true)
  const agreement = () => { vi.resetModules(); return import('./privacy-consent') }
  expect((await agreement()).hasAgreedToPrivacy()).toBe(true)
  vi.stubEnv('OPERATOR_MODEL_COMPANY', '某某智能有限公司')
  const { hasAgreedToPrivacy, keepAgreement } = await agreement()
  expect(hasAgreedToPrivacy()).toBe(false)
  keepAgreement()
  expect(hasAgreedToPrivacy()).toBe(true)
  vi.unstubAllEnvs()
})
