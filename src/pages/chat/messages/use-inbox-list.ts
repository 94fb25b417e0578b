/*
 * Loads one list of the inbox and deletes rows from it, whatever the record, as the caller
 * supplies the endpoints, the reader and the wording. Each time the page shows, the list is loaded
 * again. A deletion asks first, calls the server and then drops the row from the list at hand,
 * without another load.
 */
import { useAction } from '@/composables/action'
import { usePagedList } from '@/composables/paged-list'
import { onShow } from '@/platform/page'
import type { Id } from '@/types/id'
import type { PagedList, Reply } from '@/types/reply'
import { apiDelete, apiGet, recordPath } from '@/utils/api'
import { apiEndpoints, type EndpointKey } from '@/utils/endpoints'
import { logger } from '@/utils/log'
import type { Raw } from '@/utils/records/fields'
import { codeSucceeded, messageSucceeded } from '@/utils/reply'

interface InboxListOptions<Row> {
  list: EndpointKey
  remove: EndpointKey
  read: (raw: Raw) => Row
  /** As the log names them. */
  name: string
  /** Asked before one is deleted. */
  question: (row: Row) => { title: string; content: string }
}

const log = logger('pages/chat/messages')

/** One of the inbox's lists: fresh whenever the page shows, and its rows can be deleted. */
export function useInboxList<Row extends { id: Id }>({ list: listKey, remove, read, name, question }: InboxListOptions<Row>) {
  const list = usePagedList({
    load: () => apiGet<PagedList<Raw>>(apiEndpoints[listKey]).catch(error => {
      log.error(`[Messages] 加载${name}失败:`, error)
      // Thrown again after logging, so that the paged list learns of the failure. The deletion
      // below returns an empty reply instead.
      throw error
    }),
    read,
    // A reply that reports success but brings no data counts as a failure.
    isSuccess: reply => messageSucceeded(reply) && Boolean(reply.data),
    // It comes as a whole.
    isLast: () => true,
  })
  onShow(list.reload)

  const { run: confirmDelete } = useAction({
    ask: (row: Row) => ({ ...question(row), confirmText: '删除' }),
    run: ({ id }: Row) => apiDelete(recordPath(remove, id)).catch((error): Reply => {
      log.error(`[Messages] 删除${name}失败:`, error)
      return {}
    }),
    loading: '删除中...',
    // Either check may accept a deletion, while loading goes by `messageSucceeded` alone.
    isSuccess: reply => messageSucceeded(reply) || codeSucceeded(reply),
    success: '已删除',
    failure: '删除失败',
    onSuccess: (_, row) => list.drop(row),
  })
  return { list, confirmDelete }
}
