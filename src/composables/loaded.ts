import { type Ref, ref } from 'vue'
import { onShow, usePage } from '@/platform/page'
import type { Id } from '@/types/id'
import type { Reply } from '@/types/reply'
import { takeAhead } from '@/utils/ahead'
import { failureText, succeeded } from '@/utils/reply'
import { ui } from '@/utils/ui'
import { useLatest } from './latest'

interface Options<Data, Row> {
  /** Makes the record of what came, as the readers in `utils/records` do. */
  read?: (data: Data) => Row
  isSuccess?: (reply: Reply) => boolean
  onLoaded?: (record: Row) => void
  /** What is said when the reply gives no reason. */
  failure?: string
}

interface LoadedOptions<Data, Row> extends Options<Data, Row> {
  load: () => Promise<Reply<Data>>
  /** Asks again whenever the page shows; what is shown stays until it has come. */
  fresh?: boolean
}

interface RecordOptions<Data, Row> extends Options<Data, Row> {
  load: (id: Id) => Promise<Reply<Data>>
  /** What is said when there is no such record. */
  missing: string
  /** Begins with what the card knew that opened the page; `whole` tells when the record itself has come. */
  fromCard?: boolean
}

/** Why it didn't come stays in `failure` for `PageWaiting`; a page that shows something already is told by a toast. */
function useReply<Data, Row>(load: () => Promise<Reply<Data>>, { read, isSuccess = succeeded, onLoaded, failure: unnamed = '加载失败' }: Options<Data, Row>) {
  const record = ref() as Ref<Row | undefined>
  const whole = ref(false)
  const failure = ref('')

  const { run: reload, loading } = useLatest(async () => {
    failure.value = ''
    const reply = await load()
    if (!isSuccess(reply)) throw failureText(reply, unnamed)
    if (reply.data === undefined) throw unnamed
    return read ? read(reply.data) : reply.data as unknown as Row
  }, loaded => {
    record.value = loaded
    whole.value = true
    onLoaded?.(record.value)
  }, cause => {
    failure.value = failureText(cause, unnamed)
    if (record.value !== undefined) ui.showToast(failure.value)
  })
  return { record, whole, failure, loading, reload }
}

/**
 * What a page shows that opens without an id. It is asked for at once.
 *
 *     const { record: figures, failure, reload } = useLoaded({ load: () => merchantGet(apiEndpoints.x) })
 *
 *     <PageWaiting v-if="!figures" :failure @retry="reload" />
 */
export function useLoaded<Data, Row = Data>({ load, fresh, ...options }: LoadedOptions<Data, Row>) {
  const loaded = useReply(load, options)
  if (fresh) onShow(loaded.reload)
  else void loaded.reload()
  return loaded
}

/**
 * The same for the one record that a page shows by its id.
 *
 *     const { record: product, failure, open, reload } = useRecord({ load: getProductDetail, read: readProduct, missing: '商品不存在' })
 *     onLoad(({ id }) => open(decoded(id)))
 */
export function useRecord<Data, Row = Data>({ load, missing, fromCard, ...options }: RecordOptions<Data, Row>) {
  const page = fromCard ? usePage() : undefined
  let wanted: Id | undefined
  const loaded = useReply(async () => {
    if (!wanted) throw missing
    return load(wanted).catch(() => { throw '加载失败' })
  }, { failure: missing, ...options })

  function open(id: Id | undefined) {
    wanted = id
    if (page) loaded.record.value ??= takeAhead<Row>(page.url)
    return loaded.reload()
  }
  return { ...loaded, open }
}
