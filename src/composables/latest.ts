import { onScopeDispose, ref } from 'vue'

/** A load of which only the newest counts: what an earlier call, or one of a closed page, still answers is dropped. */
export function useLatest<Args extends unknown[], Result>(
  load: (...args: Args) => Promise<Result>, take: (result: Result, ...args: Args) => void, onFailure?: (error: unknown) => void,
) {
  const loading = ref(false)
  let newest = 0
  onScopeDispose(cancel)

  async function run(...args: Args): Promise<void> {
    const mine = ++newest
    loading.value = true
    try {
      const result = await load(...args)
      if (mine === newest) take(result, ...args)
    } catch (error) {
      if (mine === newest) onFailure?.(error)
    } finally {
      if (mine === newest) loading.value = false
    }
  }
  function cancel() {
    newest++
    loading.value = false
  }
  return { run, loading, cancel }
}
