import { type Ref, ref } from 'vue'
import type { Id } from '@/types/id'
import type { Reply } from '@/types/reply'
import { failureText, succeeded } from '@/utils/reply'
import { ui } from '@/utils/ui'
import { useLatest } from './latest'

export interface RecordOptions<Row, Item> {
  load: (id: Id) => Promise<Reply<Item>>
  /** Makes the record of what came, as the readers in `utils/records` do. */
  read: (item: Item) => Row
  /** What is said when there is no such record. */
  missing: string
  isSuccess?: (reply: Reply) => boolean
  onLoaded?: (record: Row) => void
}

/**
 * The one record that a page shows. Why it didn't come is told once, and stays in `failure` for `PageWaiting`.
 *
 *     const { record: product, failure, open, retry } = useRecord({ load: getProductDetail<Raw>, read: readProduct, missing: '商品不存在' })
 *     onLoad(({ id }) => open(decoded(id)))
 */
export function useRecord<Row, Item>({ load, read, missing, isSuccess = succeeded, onLoaded }: RecordOptions<Row, Item>) {
  const record = ref() as Ref<Row | undefined>
  const failure = ref('')
  let wanted: Id | undefined

  const { run: retry } = useLatest(async () => {
    failure.value = ''
    if (!wanted) throw missing
    const reply = await load(wanted).catch(() => { throw '加载失败' })
    if (!isSuccess(reply) || !reply.data) throw failureText(reply, missing)
    return read(reply.data)
  }, loaded => {
    record.value = loaded
    onLoaded?.(record.value)
  }, cause => {
    failure.value = failureText(cause, '加载失败')
    ui.showToast(failure.value)
  })

  function open(id: Id | undefined) {
    wanted = id
    return retry()
  }

  return { record, failure, open, retry }
}
