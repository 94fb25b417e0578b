import { ref } from 'vue'
import { ownMemory } from '@/utils/member/own-memory'

const KEPT = 20
const SHOWN = 10

const newestFirst = (words: string[], older: string[] = []) => [...new Set([...words, ...older])].slice(0, KEPT)
const memory = ownMemory<string[]>('search_history', (own, guests) => newestFirst(guests, own))

/** The words that the resident has searched on this phone, the last one first. */
export function useSearchHistory() {
  const stored = () => {
    const words = memory.read()
    return Array.isArray(words) ? words : []
  }
  const history = ref(stored().slice(0, SHOWN))

  function save(word: string) {
    const words = newestFirst([word], stored())
    memory.write(words)
    history.value = words.slice(0, SHOWN)
  }

  function clear() {
    memory.write()
    history.value = []
  }
  return { history, save, clear }
}
