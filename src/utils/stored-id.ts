import { getStorage, setStorage } from '@/platform/storage'

/** An id of this phone that lasts until its key is removed. */
export function storedId(key: string, prefix: string, length: number): string {
  const known = read(key)
  if (known) return known
  const id = `${prefix}_${Date.now()}_${Math.random().toString(36).slice(2, 2 + length).padEnd(length, '0')}`
  setStorage(key, id)
  return id
}

function read(key: string) {
  try {
    return getStorage<string>(key)
  } catch {
    return undefined
  }
}
