import { ref } from 'vue'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'

const KEY = 'search_history'
const KEPT = 20
const SHOWN = 10

/** The words that were searched on this phone, the last one first. */
export function useSearchHistory() {
  const stored = () => {
    const words = getStorage<string[]>(KEY)
    return Array.isArray(words) ? words : []
  }
  const history = ref(stored().slice(0, SHOWN))

  function save(word: string) {
    const words = [word, ...stored().filter(other => other !== word)].slice(0, KEPT)
    setStorage(KEY, words)
    history.value = words.slice(0, SHOWN)
  }

  function clear() {
    removeStorage(KEY)
    history.value = []
  }
  return { history, save, clear }
}
