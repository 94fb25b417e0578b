/** What rules need of a browser when they are tested without one. */
import { beforeEach, vi } from 'vitest'

class MemoryStorage implements Storage {
  [name: string]: unknown
  #values = new Map<string, string>()
  get length() { return this.#values.size }
  key(index: number) { return [...this.#values.keys()][index] ?? null }
  getItem(key: string) { return this.#values.get(key) ?? null }
  setItem(key: string, value: string) { this.#values.set(key, String(value)) }
  removeItem(key: string) { this.#values.delete(key) }
  clear() { this.#values.clear() }
}

// The files share processes, which takes a third of the time; each begins again all the same.
vi.resetModules()
vi.unstubAllGlobals()

Object.assign(globalThis, { localStorage: new MemoryStorage(), location: { origin: 'http://town.test' } })
vi.stubGlobal('navigator', { userAgent: '' })
beforeEach(() => localStorage.clear())
