/** The one step "this needs a login": it is asked before the work and not after it, and leads back to where one was, with what was typed. */
import { topPage } from '@/platform/navigation'
import type { RoutePath } from '@/routes'
import type { IdentityKind } from '@/types/identity'
import { openPage } from '@/utils/links'
import { ui } from '@/utils/ui'
import { authStore } from './auth'

/** A guest has a login too, but nothing of their own: they can ask and claim, not order, write or invite. */
export const isResident = () => authStore.isMemberLoggedIn() && !authStore.getMemberInfo()?.is_guest

const loginPages: Record<IdentityKind, RoutePath> = {
  member: 'pages/login/login', merchant: 'pages/merchant/login', partner: 'pages/partner/login', employee: 'pages/employee/login', staff: 'pages/merchant/staff-login',
}

/**
 * Opens the login over this page, which stays as it is. A resident finds it again afterwards, and so does the same merchant, partner, employee or staff member;
 * another account comes to its center.
 */
export const openLogin = (kind: IdentityKind = 'member') => openPage(loginPages[kind], { back: 1 })

let asking: { page: ReturnType<typeof topPage> } | undefined
/** The page on top asks a resident to log in: nobody else needs to. */
export const isAsking = () => asking !== undefined && asking.page === topPage()

/** Asks whether to log in; true when the login page opens. */
export async function askForLogin(why = '登录后即可继续'): Promise<boolean> {
  const question = asking = { page: topPage() }
  const goes = await ui.confirm({ title: '请先登录', content: why, confirmText: '去登录' })
  // A further tap may have asked anew meanwhile.
  if (asking === question) asking = undefined
  if (!goes) return false
  await openLogin()
  return true
}

/** For a tap that only a resident may do: true for them. Anyone else is asked to log in, and taps again when they are back. */
export function needsResident(why?: string): boolean {
  if (isResident()) return true
  void askForLogin(why)
  return false
}
