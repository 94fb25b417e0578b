import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import type { ChatMessage, NewMessage } from '@/types/chat'
import { accountIn } from '@/utils/api/tokens'
import { authStore } from '@/utils/identity/auth'
import { CHAT } from '@/utils/member/own-memory'
import { ui } from '@/utils/ui'

const MOST = 100
const GUEST = `${CHAT}guest`

const isGuest = () => !authStore.isLoggedIn() || authStore.getMemberInfo()?.is_guest === true
const loginKey = () => `${CHAT}${accountIn(authStore.getLegacyToken() ?? '')}`

/** Under which key the conversation of whoever is logged in now is kept. */
const currentKey = () => isGuest() ? GUEST : loginKey()

function stored(key: string): NewMessage[] {
  const messages = getStorage<NewMessage[]>(key)
  if (!Array.isArray(messages)) return []
  return messages.filter(message => typeof message?.content === 'string').map(message => ({ ...message, _streaming: false }))
}

/**
 * The conversation as the phone keeps it, for whoever is logged in when this is called:
 * a login or logout above the living page doesn't lay one person's conversation over another's.
 */
export function useHistory() {
  const key = currentKey()
  let toldFull = false

  function load(): NewMessage[] {
    if (key === GUEST) return stored(GUEST)
    const own = stored(key)
    const guests = stored(GUEST)
    if (!guests.some(({ role }) => role === 'user')) return own
    // What they began as a guest goes on, and no later guest reads it.
    removeStorage(GUEST)
    const all = [...own, ...guests]
    setStorage(key, all.slice(-MOST))
    return all
  }
  function save(messages: ChatMessage[]) {
    // An answer that was stopped by a login is the former person's.
    if (!isCurrent()) return
    if (setStorage(key, messages.slice(-MOST)) || toldFull) return
    toldFull = true
    ui.showToast('手机存储空间已满，聊天记录只保留到退出应用')
  }
  /** False once somebody else has logged in. */
  const isCurrent = () => key === currentKey()

  return { load, save, isCurrent, person: key }
}
