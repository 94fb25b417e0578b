import { type Ref, ref } from 'vue'
import { usePage } from '@/platform/page'
import type { Id } from '@/types/id'
import type { Reply } from '@/types/reply'
import { takeAhead } from '@/utils/ahead'
import { copyOf, withEdits } from '@/utils/records/edits'
import { failureText, succeeded } from '@/utils/reply'
import { ui } from '@/utils/ui'
import { type Fresh, useRenewed } from './renewal'

interface Options<Data, Row> {
  /** Makes the record of what came, as the readers in `utils/records` do. */
  read?: (data: Data) => Row
  isSuccess?: (reply: Reply) => boolean
  onLoaded?: (record: Row) => void
  /** What is said when the reply gives no reason, and when none came, unless `lost` says so in other words. */
  failure?: string
  lost?: string
  /** The page edits the record itself: what was typed stays when it is loaded again, and what is saved comes from `latest`. */
  form?: boolean
}

interface LoadedOptions<Data, Row> extends Options<Data, Row> {
  load: () => Promise<Reply<Data>>
  fresh?: Fresh
}

interface RecordOptions<Data, Row> extends Options<Data, Row> {
  load: (id: Id) => Promise<Reply<Data>>
  /** What is said when there is no such record. */
  missing: string
  /** Begins with what the card knew that opened the page; `whole` tells when the record itself has come. */
  fromCard?: boolean
}

/**
 * Loaded again when the page comes back after a change; what is shown stays until it has come.
 * Why it didn't come stays in `failure` for `PageWaiting`; a page that shows something already is told by a toast.
 */
function useReply<Data, Row>(
  load: () => Promise<Reply<Data>>, { read, isSuccess = succeeded, onLoaded, failure: unnamed = '加载失败', lost, form }: Options<Data, Row>, fresh?: Fresh,
) {
  const record = ref() as Ref<Row | undefined>
  /** A form's record as it last came, or began. */
  let before: Row | undefined
  const whole = ref(false)
  const failure = ref('')

  async function ask(): Promise<Row> {
    const reply = await load()
    if (!isSuccess(reply)) throw failureText(reply, unnamed)
    if (reply.data === undefined) throw unnamed
    return read ? read(reply.data) : reply.data as unknown as Row
  }

  function take(loaded: Row): Row {
    record.value = before && record.value ? withEdits(loaded, record.value, before) : loaded
    if (form) before = copyOf(loaded)
    whole.value = true
    onLoaded?.(record.value)
    return record.value
  }

  const { run: reload, loading } = useRenewed(() => {
    failure.value = ''
    if (form && record.value !== undefined) before ??= copyOf(record.value)
    return ask()
  }, take, cause => {
    failure.value = failureText(cause, unnamed, lost)
    if (record.value !== undefined) ui.showToast(failure.value)
  }, fresh)

  /** What a form sends, since it sends the whole record: as it is now, with what was typed here. */
  const latest = async () => take(await ask())
  return { record, whole, failure, loading, reload, latest }
}

/**
 * What a page shows that opens without an id. It is asked for at once.
 *
 *     const { record: figures, failure, reload } = useLoaded({ load: () => merchantGet(apiEndpoints.x) })
 *
 *     <PageWaiting v-if="!figures" :failure @retry="reload" />
 */
export function useLoaded<Data, Row = Data>({ load, fresh, ...options }: LoadedOptions<Data, Row>) {
  const loaded = useReply(load, options, fresh)
  if (!fresh) void loaded.reload()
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
    const reply = await load(wanted)
    // A server in between that answers without a word knows nothing of the record.
    if (!Object.keys(reply).length) throw '加载失败'
    return reply
  }, { failure: missing, lost: '加载失败', ...options })

  function open(id: Id | undefined) {
    wanted = id
    if (page) loaded.record.value ??= takeAhead<Row>(page.url)
    return loaded.reload()
  }
  return { ...loaded, open }
}
