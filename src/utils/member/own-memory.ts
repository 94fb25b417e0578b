/** What the phone remembers for a resident, where several share it. */
import { getStorage, removeStorage, setStorage, storageKeys } from '@/platform/storage'
import { accountIn } from '@/utils/api/tokens'
import { authStore } from '@/utils/identity/auth'

const GUEST = 'guest'
/** Follows the key of a memory, and tells whose it is. */
const OF = '_of'
/** Before whose conversation with the assistant it is. */
export const CHAT = 'chatHistory_'

const person = () => authStore.isMemberLoggedIn() && !authStore.getMemberInfo()?.is_guest ? accountIn(authStore.getMemberToken()!) : GUEST

/**
 * A memory under one key. Whoever reads it finds their own: another resident's is put aside until they are back.
 * A guest's goes along with their login; `join` adds it to what they had.
 */
export function ownMemory<Value>(key: string, join: (own: Value | undefined, guests: Value) => Value) {
  function settle() {
    const owner = getStorage<string>(key + OF)
    const now = person()
    if (owner === now) return
    // What an earlier version has kept is taken for the first one's who looks.
    if (owner !== undefined) {
      const left = getStorage<Value>(key)
      const own = getStorage<Value>(`${key}_${now}`)
      if (owner !== GUEST) setStorage(`${key}_${owner}`, left)
      setStorage(key, owner === GUEST && left !== undefined ? join(own, left) : own)
      removeStorage(`${key}_${now}`)
    }
    setStorage(key + OF, now)
  }
  return {
    read(): Value | undefined {
      settle()
      return getStorage<Value>(key)
    },
    /** After a look at what is there. */
    write: (value?: Value) => setStorage(key, value),
  }
}

/** Two accounts of one person become one: what the phone remembers for the former goes along, as a guest's does. */
export function takeMemoriesAlong() {
  const former = person()
  for (const key of storageKeys()) if (key.endsWith(OF) && getStorage(key) === former) setStorage(key, GUEST)
  const [guests, own] = [GUEST, former].map(whose => getStorage<unknown[]>(CHAT + whose) ?? [])
  if (own.length) setStorage(CHAT + GUEST, [...guests, ...own])
  removeStorage(CHAT + former)
}
