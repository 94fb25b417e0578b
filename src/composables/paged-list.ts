import { onScopeDispose, shallowReactive } from 'vue'
import type { ItemOf, PagedList, Reply } from '@/types/reply'
import { allWritten, watchChanges } from '@/utils/api/changes'
import { isSame } from '@/utils/records/same'
import { failureText, listOf, succeeded } from '@/utils/reply'
import { type Fresh, useRenewal } from './renewal'

interface PagedListOptions<Data, Row> {
  /** Asks for one page, counted from 1. */
  load: (page: number) => Promise<Reply<Data>>
  /** Makes a row of what came, as the readers in `utils/records` do. */
  read?: (item: ItemOf<Data>) => Row
  pageSize?: number
  /** The reply family of the call. */
  isSuccess?: (reply: Reply) => boolean
  /** True when no further page follows; by default once all that the reply counts are here, or after a page that isn't full. */
  isLast?: (rows: Row[], all: Row[], data: Data | undefined) => boolean
  /** What is said when the reply gives no reason, and when none came, unless `lost` says so in other words. */
  failure?: string
  lost?: string
  /** Takes what comes beside the rows, such as sums. */
  onPage?: (data: Data | undefined, page: number) => void
  /** Asks whenever the page shows, beginning with the first time; otherwise the page begins with `reload`, and comes back to what is true after a change. */
  fresh?: Fresh
}

export interface PagedRowsList<Row> {
  readonly rows: Row[]
  readonly loading: boolean
  /** No further page follows. */
  readonly finished: boolean
  readonly error: string
  /** Starts again at the first page; what is shown stays until it has come. */
  reload(): Promise<void>
  /** Loads all that is shown again, as happens by itself when the page comes back after a change: nothing moves under the reader. */
  refresh(): Promise<void>
  /** Starts again with an empty list, as after another filter was chosen. */
  restart(): Promise<void>
  /** The next page, unless one is on its way or there is none. */
  more(): Promise<void>
  /** Tries again what failed. */
  retry(): Promise<void>
  /** Changes fields of one row, which is redrawn. */
  patch(row: Row, fields: Partial<Row>): void
  /** Takes one row out, as after it was deleted. */
  drop(row: Row): void
  /** Changes the rows as a whole, as after one was added. */
  update(change: (rows: Row[]) => Row[]): void
}

const totalOf = (data: unknown) => Number((Object(data) as { total?: number }).total || Infinity)

const redrawn = <Row>(row: Row): Row => typeof row === 'object' && row ? shallowReactive(row) as Row : row

/**
 * A list that comes page by page. The newest choice wins: replies to an earlier filter are dropped.
 * The page number moves on only when its page has arrived.
 */
export function usePagedList<Data, Row = ItemOf<Data>>(options: PagedListOptions<Data, Row>): PagedRowsList<Row> {
  const { pageSize = 10, isSuccess = succeeded, read = item => item as unknown as Row } = options
  const isLast = options.isLast ?? ((rows, all, data) => rows.length < pageSize || all.length >= totalOf(data))

  /** The last one that is shown. */
  let page = 0
  let asked: [first: number, last?: number] = [1]
  let newest = 0
  onScopeDispose(() => { newest++ })

  const list = shallowReactive({
    rows: [] as Row[],
    loading: false,
    finished: false,
    error: '',
    reload: () => load(1),
    refresh: () => load(1, Math.max(1, page)),
    restart() {
      list.rows = []
      list.finished = false
      page = 0
      return load(1)
    },
    async more() {
      if (!list.loading && !list.finished) await load(page + 1)
    },
    retry: () => load(...asked),
    patch(row: Row, fields: Partial<Row>) { Object.assign(list.rows.find(isSame(row)) ?? {}, fields) },
    update(change: (rows: Row[]) => Row[]) { list.rows = change(list.rows) },
    drop(row: Row) {
      const same = isSame(row)
      list.rows = list.rows.filter(other => !same(other))
    },
  })

  const noteAsked = useRenewal(list.refresh, options.fresh)

  async function load(first: number, last = first, isAgain = false) {
    const mine = ++newest
    const isOvertaken = watchChanges()
    if (first === 1) noteAsked()
    asked = [first, last]
    list.loading = true
    list.error = ''
    try {
      let rows = first === 1 ? [] : list.rows
      let finished = false
      let wanted = first
      for (; wanted <= last && !finished; wanted++) {
        const reply = await options.load(wanted)
        if (mine !== newest) return
        if (!isSuccess(reply)) throw reply
        // Each row tells its own changes: a like redraws its card and no other.
        const more = listOf(reply.data as PagedList<ItemOf<Data>>).map(item => redrawn(read(item)))
        rows = [...rows, ...more]
        finished = isLast(more, rows, reply.data)
        options.onPage?.(reply.data, wanted)
      }
      Object.assign(list, { rows, finished })
      page = wanted - 1
      if (isOvertaken() && !isAgain) void allWritten().then(() => { if (mine === newest) void load(1, Math.max(1, page), true) })
    } catch (cause) {
      if (mine === newest) list.error = failureText(cause, options.failure ?? '加载失败', options.lost)
    } finally {
      if (mine === newest) list.loading = false
    }
  }

  return list
}
