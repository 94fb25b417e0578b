/*
 * Decides what meets the user when the chat page loads. The load event first follows a scanned
 * invitation, then sets timers for the privacy popup and for a look at the assistant's
 * configuration; a separate page event brings a newer version. The two answers to the popup either
 * record consent or lead to a guest session. The page works through the returned refs and
 * handlers, and delayed steps go through the page timer.
 */
import { ref, shallowRef } from 'vue'
import { useAction } from '@/composables/action'
import { forResidents, privacyEdition } from '@/legal/editions'
import { isInSight } from '@/platform/navigation'
import { decoded, onLoad, pageListener, pageTimer, type Query, usePage } from '@/platform/page'
import { setStorage, storedId } from '@/platform/storage'
import { apiEndpoints } from '@/shared/endpoints'
import type { VersionInfo } from '@/types/version'
import { apiGet, apiPost, submitConsent } from '@/utils/api'
import { authStore } from '@/utils/identity/auth'
import { keepInvitation } from '@/utils/identity/invitation'
import { loginAsMerchant } from '@/utils/identity/merchant-login'
import { hasAgreedToPrivacy, keepAgreement } from '@/utils/identity/privacy-consent'
import { openPage, relaunchPage } from '@/utils/links'
import { logger } from '@/utils/log'
import { succeeded } from '@/utils/reply'
import { ui } from '@/utils/ui'

const log = logger('pages/chat/chat')

export type Launch = ReturnType<typeof useLaunch>

/** What meets the user when the app starts: an invitation that they scanned, the privacy terms, a newer version, a login. */
export function useLaunch() {
  const page = usePage()
  const { after } = pageTimer()
  const showPrivacyPopup = ref(false)
  const newVersion = shallowRef<VersionInfo>()
  /** Undefined until the merchant login is first opened. */
  const showMerchantLogin = ref<boolean>()

  onLoad(query => {
    followInvitation(query)
    // The stored agreement is looked up at load, not when the timer fires half a second later.
    if (!hasAgreedToPrivacy()) after(500, () => { showPrivacyPopup.value = true })
    after(3000, () => void checkAiConfig())
  })
  pageListener<VersionInfo>('appVersionUpdate', offerUpdate)

  /** Waits until nothing else stands over the page. */
  function offerUpdate(version: VersionInfo) {
    // While the page is out of sight this calls itself again after a second with the same version,
    // for as long as it takes.
    if (isInSight(page)) newVersion.value = version
    else after(1000, () => offerUpdate(version))
  }

  /** An invitation waits in storage until the user has logged in: to a shop's member cards, and who it came from. */
  function followInvitation({ scene, business_id, invite_code }: Query) {
    // The scene is a pair with the code first: "AB12,77" gives inviteCode "AB12" and merchantId
    // "77". With a third part `rest` is no longer empty and the shop is ignored, yet the first
    // part still counts as a code further down. Without a scene both are undefined.
    const [inviteCode, merchantId, ...rest] = decoded(scene)?.split(',') ?? []
    if (merchantId && !rest.length) {
      if (authStore.isMemberLoggedIn()) {
        openCardShop(merchantId, inviteCode)
      } else {
        setStorage('scan_business_id', merchantId)
        setStorage('scan_invite_code', inviteCode)
      }
    }
    // The code in the scene goes before the one in the query, and `||` also passes over an empty
    // one. Only letters, digits and underscores get through, so "AB-12" is not kept.
    const code = inviteCode || decoded(invite_code)
    if (code && /^\w+$/.test(code)) keepInvitation(code)
    const merchant = decoded(business_id)
    if (merchant && authStore.isMemberLoggedIn()) openCardShop(merchant, decoded(invite_code))
  }

  function openCardShop(business_id: string, invite_code = '') {
    after(500, () => void openPage('pages/my/card-shop', { business_id, invite_code }))
  }

  async function onPrivacyAgree() {
    // The agreement is kept on the phone before the server hears of it, so a failed submission
    // reaches the log and no more. The two consents go one after the other: if the first fails,
    // the second is not sent.
    keepAgreement()
    showPrivacyPopup.value = false
    try {
      await submitConsent({ consent_type: 'privacy_policy', consent_version: privacyEdition })
      await submitConsent({ consent_type: 'user_policy', consent_version: forResidents.version })
    } catch (error) {
      log.error('同意记录未能提交:', error)
    }
  }

  /** Nothing is stored about the terms, so they are shown again at the next start. */
  async function onPrivacyDisagree() {
    showPrivacyPopup.value = false
    // A member with an account of their own keeps that session. Guests and users without a login
    // go on to the guest login.
    if (authStore.isMemberLoggedIn() && !authStore.getMemberInfo()?.is_guest) return
    await loginGuest()
    after(300, () => void ui.inform({
      title: '游客模式',
      content: '您现在可以浏览内容和与AI对话，但发帖、下单、评价等功能需要登录后使用。',
    }))
  }

  const { run: onMerchantLogin } = useAction({
    // The error is logged here and becomes a reply with status 0, so the action gets a reply to
    // judge instead of a rejection.
    run: (account: string, password: string) => loginAsMerchant(account, password).catch(error => {
      log.error('商户登录失败:', error)
      return { status: 0 }
    }),
    loading: '登录中...',
    failure: '登录失败',
    onSuccess: () => relaunchPage('pages/merchant/ai-manager'),
  })

  return {
    showPrivacyPopup, onPrivacyAgree, onPrivacyDisagree,
    newVersion,
    showMerchantLogin, showMerchantLoginModal: () => { showMerchantLogin.value = true }, onMerchantLogin,
  }
}

async function loginGuest() {
  try {
    const device_id = storedId('device_id', 'guest', 6)
    const { status, data } = await apiPost(apiEndpoints.authGuestLogin, { device_id })
    // Without status 1 and data the login that the phone had before stays untouched.
    if (status !== 1 || !data) return log.warn('游客登录被拒绝')
    const { token, member_id: id, nickname, avatar } = data
    // The `is_guest` mark is what `onPrivacyDisagree` looks at to tell a guest from a full member.
    authStore.loginMember(token, { id, nickname, avatar, is_guest: true })
  } catch (error) {
    log.error('游客登录失败:', error)
  }
}

/** Tells the log whether the assistant has a language model. */
async function checkAiConfig() {
  try {
    const reply = await apiGet('/api/quorvex/ai-config-status')
    if (!succeeded(reply) || !reply.data) return
    const { has_qwen_key, has_dashscope_key, model } = reply.data
    // One of the two keys is enough.
    if (has_qwen_key || has_dashscope_key) log.log('AI配置正常:', model)
    else log.warn('AI密钥未配置:', model)
  } catch (error) {
    log.warn('AI配置检查失败:', error)
  }
}
