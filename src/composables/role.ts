import { ref } from 'vue'
import { leavePage, leaveTo } from '@/platform/navigation'
import { onLoad, pageTimer, usePage } from '@/platform/page'
import { isSameAgain } from '@/utils/api/tokens'
import { type Actor, actorOf } from '@/utils/identity/acting'
import { authStore } from '@/utils/identity/auth'
import { centers, loginAs, type Role } from '@/utils/identity/role-login'
import { pageUrl, relaunchPage } from '@/utils/links'
import { ui } from '@/utils/ui'
import { useAction } from './action'

/** Leads on from a role's login: back to the form that it opened over, if whoever filled it in is there again; else to the role's center. */
export function useAfterLogin(role: Role, openCenter = () => relaunchPage(centers[role])) {
  const { back } = usePage().query
  return () => back === '1' && isSameAgain(role) ? leavePage() : openCenter()
}

/** The way into a role's center, for `RoleLogin`; who is logged in already is there at once. `missing` says what isn't typed yet. */
export function useRoleLogin(role: 'partner' | 'employee', missing: (account: string) => string | undefined) {
  const account = ref('')
  const password = ref('')
  const { after } = pageTimer()
  const goOn = useAfterLogin(role)
  onLoad(() => { if (role === 'partner' ? authStore.isPartnerLoggedIn() : authStore.isEmployeeLoggedIn()) void goOn() })

  const { run: login, busy } = useAction({
    async run() {
      const why = missing(account.value) ?? (password.value ? undefined : '请输入密码')
      if (why) return ui.showMissing(why)
      return loginAs(role, account.value, password.value)
    },
    success: '登录成功',
    failure: '登录失败，请稍后重试',
    onSuccess: () => new Promise(resolve => after(1500, () => resolve(goOn()))),
  })
  return { account, password, login, busy }
}

/** Ends one login of this phone, and goes home. */
export function useRoleLogout(role: 'partner' | 'employee', question: { title: string; content: string }) {
  const { after } = pageTimer()
  return useAction({
    ask: question,
    async run() {
      authStore.logoutIdentity(role)
      return true
    },
    success: '已退出',
    onSuccess: () => { after(1000, () => relaunchPage('pages/chat/chat')) },
  }).run
}

/** Who acts on a list that partners and their employees share. Without either there is nothing to list: the page says so and closes, or leads to the login where a link opened it. */
export function useActor(missing = '身份信息缺失，请返回重试'): Actor | undefined {
  const actor = actorOf(usePage().query)
  const { after } = pageTimer()
  if (!actor) {
    ui.showToast(missing)
    after(1500, () => leaveTo(pageUrl('pages/partner/login')))
  }
  return actor
}
