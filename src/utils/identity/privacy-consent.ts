import { privacy, privacyEdition } from '@/legal/editions'
import { operator } from '@/legal/operator'
import { getStorage, setStorage } from '@/platform/storage'
import { openPage } from '@/utils/links'
import { logger } from '@/utils/log'
import { ui } from '@/utils/ui'

/** Phones that agreed before editions were kept had read this one, whatever came later. */
const EARLIEST = '2.0'

const agreedEdition = () => getStorage('has_agreed_privacy') ? getStorage<string>('agreed_privacy_edition') ?? EARLIEST : undefined

/** To the terms as they are now. */
export const hasAgreedToPrivacy = () => agreedEdition() === privacyEdition

/** What is new to whoever has agreed before. */
export function whatChangedInPrivacy(): string | undefined {
  const agreed = agreedEdition()
  if (!agreed || agreed === privacyEdition) return undefined
  const { version, since } = privacy
  if (agreed.split(' ')[0] !== version) return `隐私政策有了新版本（${version}），自${since}起生效，请您重新确认。`
  return `您上次同意以后，隐私政策有了变化：您对AI说的话${operator.modelCompany ? `现在由${operator.modelCompany}的语言模型处理` : '不再交给其他公司处理'}。`
}

export function keepAgreement() {
  setStorage('has_agreed_privacy', true)
  setStorage('agreed_privacy_edition', privacyEdition)
}

/** Asks once for consent to the privacy terms; pages that take money stop when it is not given. */
export async function ensurePrivacyConsent(): Promise<boolean> {
  if (getStorage('has_agreed_privacy')) return true
  const log = logger('App')
  try {
    const agreed = await ui.confirm({
      title: '用户隐私保护提示',
      content: '请您仔细阅读《用户隐私协议》和《服务条款》。我们将严格保护您的个人信息安全。',
      confirmText: '同意并继续',
      cancelText: '查看协议',
    })
    if (agreed) {
      keepAgreement()
      log.log('[隐私合规] 用户同意隐私政策')
    } else {
      await openPage('pages/privacy/policy', { type: 'privacy_policy' })
    }
    return agreed
  } catch (error) {
    log.error('[隐私合规] 弹窗失败:', error)
    return false
  }
}
