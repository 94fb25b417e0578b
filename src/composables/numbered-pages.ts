import { computed, reactive, ref, shallowRef } from 'vue'
import { useScroll } from '@/platform/page'
import type { Reply } from '@/types/reply'
import { failureText, succeeded } from '@/utils/reply'
import { ui } from '@/utils/ui'
import { useRenewed } from './renewal'

const SIZE = 20

/**
 * A list of which one page is shown at a time, with a search; `PageNumbers` leads through it. The newest wish wins.
 * When the page comes back, what it shows is read again.
 *
 *     const list = useNumberedPages(fields => apiGet(path, fields))
 */
export function useNumberedPages<Data extends { list: unknown[]; total: number }>(
  ask: (fields: { keyword: string; page: number; page_size: number }) => Promise<Reply<Data>>,
) {
  const keyword = ref('')
  const page = ref(1)
  const data = shallowRef<Data>()
  /** Absent while another page is on its way. */
  const rows = shallowRef<Data['list']>()
  const failure = ref('')
  const pages = computed(() => Math.ceil((data.value?.total ?? 0) / SIZE))
  const scroll = useScroll()

  const { run: load } = useRenewed(async () => {
    failure.value = ''
    const reply = await ask({ keyword: keyword.value.trim(), page: page.value, page_size: SIZE })
    if (!succeeded(reply)) throw reply
    return reply.data
  }, taken => {
    data.value = taken
    rows.value = taken?.list ?? []
  }, cause => {
    failure.value = failureText(cause, '加载失败')
    if (rows.value) ui.showToast(failure.value, { icon: 'error' })
  }, true)

  function open(wanted: number) {
    page.value = wanted
    rows.value = undefined
    void load()
  }
  function go(wanted: number) {
    if (wanted < 1 || wanted > pages.value) return
    open(wanted)
    scroll('top')
  }
  return reactive({ keyword, page, pages, data, rows, failure, load, go, search: () => open(1) })
}
