import { computed, onMounted, ref } from 'vue'
import { pageTimer } from '@/platform/page'

const FIRST = 12
const PAUSE = 30

/** Puts a long conversation up from its end, a few messages at a time, so that the page doesn't wait for it. */
export function useFromEnd<Message>(messages: () => Message[], atOnce: number) {
  const put = ref(FIRST)
  const shown = computed(() => messages().slice(-put.value))
  const { after } = pageTimer()
  onMounted(() => after(PAUSE, putMore))

  function putMore() {
    if (put.value >= messages().length) return void (put.value = Infinity)
    put.value += atOnce
    after(PAUSE, putMore)
  }
  return shown
}
