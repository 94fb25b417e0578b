/*
 * Keeps one conversation with a shop current by loading the whole list again: when the page loads,
 * every five seconds, on each socket message and after a successful send. Each answer passes
 * through take, which fills the shared talk state and then tries to mark the messages as read.
 * That mark goes out only while the page is shown, so showing the page tries it again. The session
 * id comes from the page's query and has to be set before any path is built.
 */
import { onScopeDispose, ref, shallowReactive } from 'vue'
import { useAction } from '@/composables/action'
import { useLatest } from '@/composables/latest'
import { onHide, onLoad, onShow, pageTimer } from '@/platform/page'
import type { Id } from '@/types/id'
import type { CsMessage } from '@/types/message'
import type { Reply } from '@/types/reply'
import { apiGet, apiPost } from '@/utils/api'
import { apiEndpoints } from '@/utils/endpoints'
import { logger } from '@/utils/log'
import type { Raw } from '@/utils/records/fields'
import { readMessage } from '@/utils/records/message'
import { failureText, messageSucceeded } from '@/utils/reply'
import { MemberWS } from '@/utils/sockets/member-socket'

interface Conversation { list?: Raw[]; session_status?: number }

const REFRESH_EVERY = 5000
const log = logger('pages/chat/chat-detail')

/** A resident's conversation with one shop, kept up to date while its page lives. What he sees counts as read. */
export function useShopTalk() {
  const talk = shallowReactive({
    messages: [] as CsMessage[],
    /** 1 while the shop can be written to. */
    sessionStatus: 1,
    /** Nothing has been answered yet. */
    loading: true,
    /** Why the messages didn't come the last time. */
    error: '',
  })
  const { every } = pageTimer()
  let sessionId = NaN
  let isShown = false
  let readTo: Id | undefined

  const pathOf = (key: 'csMemberMessages' | 'csMemberRead') => apiEndpoints[key].replace(':id', String(sessionId))

  const { run: loadMessages, loading: isLoading } = useLatest(
    () => apiGet<Conversation>(pathOf('csMemberMessages')),
    take,
    error => {
      log.error('[ChatDetail] 加载消息失败:', error)
      take({ message: failureText(error, '') })
    },
  )

  // Failures come here too, as a reply without data. They set only the error and end the loading
  // state; the messages already on screen stay.
  function take(reply: Reply<Conversation>) {
    const { data } = reply
    const isGood = messageSucceeded(reply) && data
    talk.loading = false
    talk.error = isGood ? '' : failureText(reply, '加载失败')
    if (!isGood) return
    talk.messages = (data.list ?? []).map(readMessage)
    // A reply without a status keeps the one known before.
    talk.sessionStatus = data.session_status ?? talk.sessionStatus
    void markRead()
  }

  onLoad(query => {
    sessionId = Number.parseInt(query.sessionId ?? '')
    void loadMessages()
    // A tick is skipped while a load is under way, so a slow network doesn't pile up requests.
    every(REFRESH_EVERY, () => { if (!isLoading.value) void loadMessages() })
  })
  MemberWS.on('cs_message', loadMessages)
  // Needs the same function that was given to on, or the listener would outlive the page.
  onScopeDispose(() => MemberWS.off('cs_message', loadMessages))

  onShow(() => {
    isShown = true
    void markRead()
  })
  onHide(() => { isShown = false })

  /** What comes while the page is covered waits until it shows again. */
  async function markRead() {
    // Only the shop's messages count here. If there are none, newest is undefined, equals the
    // initial readTo, and nothing is sent.
    const newest = talk.messages.findLast(message => !message.by_member)?.id
    if (!isShown || newest === readTo) return
    // Set before the request, so that a reload during it doesn't report the same message twice.
    readTo = newest
    try {
      await apiPost(pathOf('csMemberRead'))
    } catch (error) {
      // Forgetting the mark lets the next load or showing of the page try again.
      readTo = undefined
      log.error('[ChatDetail] 标记已读失败:', error)
    }
  }

  const inputText = ref('')
  const { run: send, busy: sending } = useAction({
    run: (content: string) => apiPost(apiEndpoints.csMemberSend, { session_id: sessionId, content }).catch((error): Reply => {
      log.error('[ChatDetail] 发送失败:', error)
      return {}
    }),
    isSuccess: messageSucceeded,
    failure: '发送失败',
    onSuccess() {
      // Cleared only on success, so a text that failed to go out stays for another try.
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
