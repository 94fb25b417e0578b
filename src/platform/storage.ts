/**
 * Synchronous key-value storage. A value comes back with the type that it was stored with.
 * Where the browser's storage can't be written (full, forbidden), values last as long as the app runs.
 */
const unsaved = new Map<string, unknown>()

interface Stored { value: unknown }

export function getStorage<T = unknown>(key: string): T | undefined {
  if (unsaved.has(key)) return unsaved.get(key) as T
  const text = localStorage.getItem(key)
  if (text === null) return undefined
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
  try {
    localStorage.removeItem(key)
  } catch {
    // A storage that can't be reached holds nothing to remove.
  }
}

export function storageKeys(): string[] {
  const saved = Array.from({ length: localStorage.length }, (_, i) => localStorage.key(i)!)
  return [...new Set([...saved, ...unsaved.keys()])]
}
