import { ref, shallowReactive } from 'vue'
import { onHide, onLoad, onShow, pageTimer } from '@/platform/page'
import { apiEndpoints } from '@/shared/endpoints'
import type { DataOf } from '@/types/call'
import type { Id } from '@/types/id'
import type { CsMessage, TalkSide } from '@/types/message'
import type { Reply } from '@/types/reply'
import { apiGet, apiPost, merchantGet, merchantPost } from '@/utils/api'
import { logger } from '@/utils/log'
import { readMessage } from '@/utils/records/message'
import { failureText, messageSucceeded } from '@/utils/reply'
import { useAction } from './action'
import { useMemberNews } from './member-news'
import { useRenewed } from './renewal'

type Conversation = Partial<DataOf<`GET /api/member-cs/sessions/${string}/messages`>>

const calls = {
  member: {
    load: (id: number) => apiGet(`/api/member-cs/sessions/${id}/messages`),
    markRead: (id: number) => apiPost(`/api/member-cs/sessions/${id}/read`),
    send: (session_id: number, content: string) => apiPost(apiEndpoints.csMemberSend, { session_id, content }),
  },
  shop: {
    load: (id: number) => merchantGet(`/api/merchant-cs/sessions/${id}/messages`),
    markRead: (session_id: number) => merchantPost('/api/merchant-cs/read', { session_id }),
    send: (session_id: number, content: string) => merchantPost('/api/merchant-cs/send', { session_id, content }),
  },
}

const REFRESH_EVERY = 5000
const log = logger('composables/talk')

/**
 * A conversation between a resident and a shop, as one of them has it open; `sessionId` in the page's query names it.
 * What they see counts as read. A resident's page hears at once what is new, a shop's asks when it shows and when it answers.
 */
export function useTalk(side: TalkSide) {
  const call = calls[side]
  const talk = shallowReactive({
    messages: [] as CsMessage[],
    /** 1 while the other side can be written to. */
    sessionStatus: 1,
    memberId: undefined as Id | undefined,
    /** Nothing has been answered yet. */
    loading: true,
    /** Why the messages didn't come the last time. */
    error: '',
  })
  const { every } = pageTimer()
  let sessionId = NaN
  let isShown = false
  let readTo: Id | undefined

  const { run: loadMessages, loading: isLoading } = useRenewed(() => call.load(sessionId), take, error => {
    log.error('[ChatDetail] 加载消息失败:', error)
    take({ message: failureText(error, '') })
  })

  function take(reply: Reply<Conversation>) {
    const { data } = reply
    const isGood = messageSucceeded(reply) && data
    talk.loading = false
    talk.error = isGood ? '' : failureText(reply, side === 'member' ? '加载失败' : '加载消息失败')
    if (!isGood) return
    talk.messages = (data.list ?? []).map(readMessage)
    talk.sessionStatus = data.session_status ?? talk.sessionStatus
    talk.memberId = data.member_id ?? talk.memberId
    void markRead()
  }

  onLoad(query => {
    sessionId = Number.parseInt(query.sessionId ?? '')
    if (side === 'shop') return
    void loadMessages()
    every(REFRESH_EVERY, () => { if (!isLoading.value) void loadMessages() })
  })
  if (side === 'member') useMemberNews('cs_message', loadMessages)

  onShow(() => {
    isShown = true
    if (side === 'member') void markRead()
    else if (sessionId) void loadMessages()
    else talk.loading = false
  })
  onHide(() => { isShown = false })

  /** What comes while the page is covered waits until it shows again. */
  async function markRead() {
    const newest = talk.messages.findLast(message => message.by_member !== (side === 'member'))?.id
    if (!isShown || newest === readTo) return
    readTo = newest
    try {
      await call.markRead(sessionId)
    } catch (error) {
      readTo = undefined
      log.error('[ChatDetail] 标记已读失败:', error)
    }
  }

  const inputText = ref('')
  const { run: send, busy: sending } = useAction({
    run: (content: string) => call.send(sessionId, content).catch((error): Reply => {
      log.error('[ChatDetail] 发送失败:', error)
      return {}
    }),
    isSuccess: messageSucceeded,
    failure: '发送失败',
    onSuccess() {
      inputText.value = ''
      return loadMessages()
    },
  })

  function sendMessage() {
    const text = inputText.value.trim()
    if (text) void send(text)
  }

  return { talk, loadMessages, inputText, sendMessage, sending }
}
