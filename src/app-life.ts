/** What the app does that belongs to no page: it starts, shows, hides, and works in between. */
import type { AppLife } from '@/platform/app'
import { emit, on } from '@/platform/events'
import { silenceConsole } from '@/platform/log'
import { topPage } from '@/platform/navigation'
import { getStorage } from '@/platform/storage'
import { getDeviceInfo, getInstalledVersion } from '@/platform/system'
import type { IdentityKind } from '@/types/identity'
import type { VersionInfo } from '@/types/version'
import { checkVersion, getUserInfo } from '@/utils/api'
import { endOldLogins } from '@/utils/api/tokens'
import { behaviorTracker } from '@/utils/behavior-tracker'
import { authStore } from '@/utils/identity/auth'
import { watchInvitation } from '@/utils/identity/invitation'
import { isAsking, openLogin } from '@/utils/identity/login-step'
import { openPage } from '@/utils/links'
import { logger } from '@/utils/log'
import { tellAtLogin } from '@/utils/place/here'
import { createRedpacketPush } from '@/utils/sockets/redpacket-push'
import { applyTheme } from '@/utils/theme'
import { ui } from '@/utils/ui'

const log = logger('App')
const redpacketPush = createRedpacketPush()

/** What nobody waits for leaves the line to the page that opens, in milliseconds. */
const PAGE_FIRST = 1000
const DEFAULT_HEARTBEAT = 10000
let heartbeatTimer: ReturnType<typeof setTimeout> | undefined

/** Replaced by the version that the runtime reports for the installed app. */
let currentAppVersion = '1.0.0'

export const appLife: AppLife = {
  onLaunch() {
    silenceConsole()
    log.log('App Launch', currentAppVersion)
    applyTheme()
    on('token-expired-fallback', askForLogin)
    on<IdentityKind>('login-missing', kind => void askForLogin(kind, '请先登录'))
    on('may-appeal', () => void openPage('pages/merchant/appeal'))
    const ended = endOldLogins()
    // A counter hears its payments by the merchant's.
    if (ended.length) void askForLogin(ended.includes('merchant') ? 'merchant' : ended[0])
    if (authStore.isMemberLoggedIn()) void refreshMember()
    else log.log('未登录，显示登录页')
    on('identity-changed', hearPayments)
    tellAtLogin()
    setTimeout(() => {
      void checkAppVersion()
      void hearPayments()
      watchInvitation()
      void behaviorTracker.appOpen()
    }, PAGE_FIRST)
  },
  onShow() {
    startHeartbeat()
    redpacketPush.start()
    applyTheme()
  },
  onHide() {
    behaviorTracker.appClose()
    clearInterval(heartbeatTimer)
    redpacketPush.stop()
  },
}

/** Pages that answer an expired login with a login sheet of their own. */
const ownLogin = ['payment/pay', 'confirm-booking']

const pageAsks = (kind: IdentityKind) => kind === 'member' && isAsking() || ownLogin.some(part => topPage()!.route.includes(part))

let isLeading = false
/** Once, however many calls of a page find it out. */
async function askForLogin(kind: IdentityKind, why = '登录已过期，请重新登录') {
  if (isLeading) return
  isLeading = true
  await leadToLogin(kind, why)
  isLeading = false
}

async function leadToLogin(kind: IdentityKind, why: string) {
  // On a slow line the app is still opening.
  do await pause(500)
  while (!topPage())
  if (pageAsks(kind)) return
  ui.showToast(why, { duration: 2000 })
  await pause(1500)
  // Over the page, which keeps what was typed.
  if (topPage() && !pageAsks(kind) && !topPage()!.route.includes('login')) await openLogin(kind)
}

const pause = (ms: number) => new Promise(resolve => { setTimeout(resolve, ms) })

async function checkAppVersion() {
  try {
    const installed = await getInstalledVersion()
    if (installed) currentAppVersion = installed
    const { status, data } = await checkVersion(currentAppVersion, getDeviceInfo().osName.toLowerCase())
    if (status !== 1 || !data?.needUpdate || !data.version) return
    const version: VersionInfo = {
      version: data.version.replace(/^v/, ''),
      changelog: data.changelog || '请更新到最新版本',
      downloadUrl: data.downloadUrl ?? '',
      forceUpdate: data.forceUpdate,
      digest: data.digest,
    }
    log.log('发现新版本', version.version, version.forceUpdate)
    setTimeout(() => emit('appVersionUpdate', version), 2000)
  } catch (error) {
    log.error('版本检测失败:', error)
  }
}

/** Brings the stored profile up to date. A late answer is not for whoever has logged in since. */
async function refreshMember() {
  const asked = authStore.getMemberToken()
  try {
    const reply = await getUserInfo()
    if (asked !== authStore.getMemberToken()) return
    if (reply.status === 1) {
      authStore.loginMember(null, reply.data)
      log.log('用户信息已更新')
    } else if (reply.status === 0 && reply.msg?.includes('登录')) {
      authStore.logout()
      log.log('token失效，需重新登录')
    }
  } catch (error) {
    log.error('获取用户信息失败', error)
  }
}

/** A shop's payments are spoken on its phone; what that takes is loaded only where a merchant is logged in. */
async function hearPayments() {
  if (!authStore.isMerchantLoggedIn()) return
  try {
    const { AppWS } = await import('./utils/sockets/payment-socket')
    AppWS.init()
  } catch (error) {
    log.error('[播报服务] 启动失败:', error)
  }
}

/** Reports the page on top at every beat, and a page view whenever it has changed. */
function startHeartbeat() {
  clearInterval(heartbeatTimer)
  let lastRoute = ''
  const beat = () => {
    const route = topPage()?.route ?? ''
    behaviorTracker.heartbeat(route)
    if (route && route !== lastRoute) behaviorTracker.pageView(route)
    lastRoute = route || lastRoute
  }
  heartbeatTimer = setTimeout(() => {
    beat()
    heartbeatTimer = setInterval(beat, Number(getStorage('heartbeat_interval')) || DEFAULT_HEARTBEAT)
  }, PAGE_FIRST)
}
