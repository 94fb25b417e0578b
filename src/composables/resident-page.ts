import { leavePage } from '@/platform/navigation'
import { onShow } from '@/platform/page'
import { askForLogin, isResident } from '@/utils/identity/login-step'

/**
 * For a page that only a resident can use, such as a form. Whoever isn't one is asked when it opens, before they type,
 * and leaves the page when they don't want to. `begin` runs once, as soon as there is a resident.
 */
export function useResidentPage(begin: () => void = () => {}) {
  let state: 'closed' | 'asking' | 'at-login' | 'open' = 'closed'

  onShow(async () => {
    if (state === 'open' || state === 'asking') return
    if (isResident()) {
      state = 'open'
      return begin()
    }
    if (state === 'at-login') return leavePage()
    state = 'asking'
    const goesToLogin = await askForLogin()
    state = 'at-login'
    if (!goesToLogin) await leavePage()
  })
}
