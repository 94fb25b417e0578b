import type { Raw } from '@/shared/records/fields'
import type { Id } from '@/types/id'
import type { PagedList, Reply } from '@/types/reply'
import { logger } from '@/utils/log'
import { codeSucceeded, messageSucceeded } from '@/utils/reply'
import { useAction } from './action'
import { usePagedList } from './paged-list'

interface InboxListOptions<Row> {
  /** As the owner of the inbox asks for it, and deletes one of it. */
  load: (page: number) => Promise<Reply<PagedList<Raw>>>
  remove: (id: Id) => Promise<Reply>
  /** Without it the list comes as a whole. */
  pageSize?: number
  read: (raw: Raw) => Row
  /** As the log names them. */
  name: string
  /** Asked before one is deleted. */
  question: (row: Row) => { title: string; content: string }
}

const log = logger('composables/inbox-list')

/** A list of conversations or notices: fresh whenever the page shows, and its rows can be deleted. */
export function useInboxList<Row extends { id: Id }>({ load, remove, pageSize, read, name, question }: InboxListOptions<Row>) {
  const list = usePagedList({
    load: page => load(page).catch(error => {
      log.error(`[Messages] 加载${name}失败:`, error)
      throw error
    }),
    read,
    isSuccess: reply => messageSucceeded(reply) && Boolean(reply.data),
    pageSize,
    isLast: pageSize ? undefined : () => true,
    fresh: true,
  })

  const { run: confirmDelete } = useAction({
    ask: (row: Row) => ({ ...question(row), confirmText: '删除' }),
    run: ({ id }: Row) => remove(id).catch((error): Reply => {
      log.error(`[Messages] 删除${name}失败:`, error)
      return {}
    }),
    loading: '删除中...',
    isSuccess: reply => messageSucceeded(reply) || codeSucceeded(reply),
    success: '已删除',
    failure: '删除失败',
    onSuccess: (_, row) => list.drop(row),
  })
  return { list, confirmDelete }
}
