import { ref } from 'vue'
import { onShow, pageTimer } from '@/platform/page'

/** Nobody has read a page sooner, in ms. */
const TO_SEE = 500
/** Nor what has changed on it. */
const TO_READ = 1000

/** For a button that orders at once: it rests until its user can have seen what they agree to. A slow double tap on the page before would order unseen. */
export function useRest() {
  const rests = ref(false)
  const { after, cancel } = pageTimer()
  let timer: ReturnType<typeof after> | undefined

  function rest(ms = TO_READ) {
    cancel(timer)
    rests.value = true
    timer = after(ms, () => { rests.value = false })
  }
  onShow(() => rest(TO_SEE))
  return { rests, rest }
}
