/**
 * Synchronous key-value storage. A value comes back with the type that it was stored with.
 * Where the browser's own storage can't be read or written (full, forbidden), values last as long as the app runs.
 */
const unsaved = new Map<string, unknown>()

interface Stored { value: unknown }

/** Undefined where the browser refuses. */
function ask<Answer>(question: (storage: Storage) => Answer): Answer | undefined {
  try {
    return question(localStorage)
  } catch {
    return undefined
  }
}

export function getStorage<T = unknown>(key: string): T | undefined {
  if (unsaved.has(key)) return unsaved.get(key) as T
  const text = ask(storage => storage.getItem(key)) ?? undefined
  if (text === undefined) return undefined
  try {
    return (JSON.parse(text) as Stored).value as T
  } catch {
    return text as T
  }
}

/** False when the value lasts only as long as the app runs. */
export function setStorage(key: string, value: unknown): boolean {
  if (value === undefined) {
    removeStorage(key)
    return true
  }
  try {
    localStorage.setItem(key, JSON.stringify({ value } satisfies Stored))
    unsaved.delete(key)
    return true
  } catch (error) {
    unsaved.set(key, value)
    console.error(`[storage] ${key} could not be saved:`, error)
    return false
  }
}

export function removeStorage(key: string) {
  unsaved.delete(key)
  ask(storage => storage.removeItem(key))
}

export function storageKeys(): string[] {
  const saved = ask(storage => Array.from({ length: storage.length }, (_, i) => storage.key(i)!)) ?? []
  return [...new Set([...saved, ...unsaved.keys()])]
}

/** An id of this phone, such as "dev_1792400000000_k3x9", that lasts until its key is removed. */
export function storedId(key: string, prefix: string, length: number): string {
  const known = getStorage<string>(key)
  if (known) return known
  const id = `${prefix}_${Date.now()}_${Math.random().toString(36).slice(2, 2 + length).padEnd(length, '0')}`
  setStorage(key, id)
  return id
}
