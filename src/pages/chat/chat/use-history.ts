import { getStorage, setStorage } from '@/platform/storage'
import type { ChatMessage, NewMessage } from '@/types/chat'
import { authStore } from '@/utils/identity/auth'
import { ui } from '@/utils/ui'

const MOST = 100

/**
 * The conversation as the phone keeps it, for whoever is logged in when this is called:
 * a login or logout above the living page doesn't lay one person's conversation over another's.
 */
export function useHistory() {
  const key = `chatHistory_${authStore.getLegacyToken()?.slice(0, 16) || 'guest'}`
  // Whoever chose the guest mode has asked without it before.
  const earlierKey = authStore.getMemberInfo()?.is_guest ? 'chatHistory_guest' : key

  let toldFull = false

  function load(): NewMessage[] {
    const stored = getStorage<NewMessage[]>(key) ?? getStorage<NewMessage[]>(earlierKey)
    if (!Array.isArray(stored)) return []
    return stored.filter(message => typeof message?.content === 'string').map(message => ({ ...message, _streaming: false }))
  }
  function save(messages: ChatMessage[]) {
    if (setStorage(key, messages.slice(-MOST)) || toldFull) return
    toldFull = true
    ui.showToast('手机存储空间已满，聊天记录只保留到退出应用')
  }
  return { load, save }
}
