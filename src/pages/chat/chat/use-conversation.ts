import { computed, ref, shallowReactive } from 'vue'
import { announce } from '@/platform/dialogs'
import { onShow, onUnload } from '@/platform/page'
import type { ChatMessage, NewMessage } from '@/types/chat'
import { aiService, type AskedFrom } from '@/utils/ai'
import { behaviorTracker } from '@/utils/behavior-tracker'
import { authStore } from '@/utils/identity/auth'
import { openLogin } from '@/utils/identity/login-step'
import { relaunchPage } from '@/utils/links'
import { logger } from '@/utils/log'
import { ui } from '@/utils/ui'
import { cardGroup } from './card-group'
import { useHistory } from './use-history'

const log = logger('pages/chat/chat')
export const WELCOME = '我是您的"Vorlane"贴心小管家，请问有什么可以帮您？'
const THINKING = '思考中...'
/** Who asks without a login meets a daily limit. */
const LIMIT_REACHED = '已达上限'
/** Pieces come faster than the eye reads; what is between leaves the phone free to scroll and type. */
const DRAW_EVERY = 40

/** Whose conversation the assistant remembers; a guest's goes on after their login. */
let rememberedFor: string | undefined

/** The question that found a guest's day used up. After the login it is asked again, on whichever page that leads to. */
let unanswered: [question: string, label?: string] | undefined

export type Conversation = ReturnType<typeof useConversation>

/** The conversation with the assistant: its messages, the question being typed, the answer being written. */
export function useConversation(askedFrom: () => AskedFrom) {
  /** Each message tells its own changes, so that a growing answer leaves the others alone. */
  const messages = shallowReactive<ChatMessage[]>([])
  const inputText = ref('')
  /** What stops each answer that is awaited, and what the page says meanwhile. */
  const running = shallowReactive(new Map<() => void, string>())
  const isLoading = computed(() => running.size > 0)
  const loadingText = computed(() => [...running.values()].at(-1))
  let lastId = 0

  const history = useHistory()
  if (rememberedFor && rememberedFor !== history.person && !rememberedFor.endsWith('guest')) aiService.clearHistory()
  rememberedFor = history.person
  history.load().forEach(addMessage)
  if (!messages.length) addMessage({ role: 'assistant', content: WELCOME })
  onUnload(stopAnswers)
  onShow(() => {
    // Nothing of the former person stays: no conversation, picture, count or open line.
    if (!history.isCurrent()) return void relaunchPage('pages/chat/chat')
    if (unanswered && !isGuest()) void sendMessage(...unanswered)
  })

  const saveChatHistory = () => history.save(messages)

  function addMessage(message: NewMessage): ChatMessage {
    const added = shallowReactive<ChatMessage>({ ...message, id: ++lastId })
    messages.push(added)
    return added
  }

  /** Sends what is typed, or a question that stands behind a label of its own. */
  async function sendMessage(query = inputText.value, label?: string) {
    const question = query.trim()
    if (!question || isLoading.value) return
    behaviorTracker.search(question)
    behaviorTracker.aiChat(question)

    const isTyped = query === inputText.value
    addMessage({ role: 'user', content: label ?? question })
    inputText.value = ''
    const refusal = await writeAnswer(question, addMessage({ role: 'assistant', content: '', _streaming: true }))
    saveChatHistory()
    // Nobody types the same question twice because the network was away.
    if (refusal !== undefined && isTyped) inputText.value ||= question
    unanswered = refusal?.includes(LIMIT_REACHED) ? [question, label] : undefined
    if (refusal && unanswered) void offerLogin(refusal)
  }

  /** Lets an answer grow into its message. Resolves when it is over, with the reason when it was refused. */
  function writeAnswer(question: string, message: ChatMessage): Promise<string | void> {
    return new Promise(resolve => {
      let text = ''
      let drawing: ReturnType<typeof setTimeout> | undefined

      function draw() {
        drawing = undefined
        message.content = text
      }
      function end(fields: Partial<ChatMessage> = {}, refusal?: string) {
        clearTimeout(drawing)
        draw()
        Object.assign(message, fields, { _streaming: false })
        running.delete(stop)
        resolve(refusal)
      }
      function stop() {
        abort()
        end()
      }

      const abort = aiService.chatStream(question, askedFrom(), {
        delta(piece) {
          text += piece
          drawing ??= setTimeout(draw, DRAW_EVERY)
        },
        cards: cards => Object.assign(message, cardGroup(cards)),
        suggestions(suggestions) {
          if (suggestions.length) message.suggestions = suggestions
        },
        done({ tokens_used, model, interrupted }) {
          end({ tokens_used, model, _interrupted: interrupted })
          // Whole: readers would stumble over each piece.
          announce(text)
        },
        error(reason) {
          log.error('[AI] 对话异常:', reason)
          text = reason || 'AI服务暂时不可用'
          end({}, reason)
          announce(text)
        },
      })
      running.set(stop, THINKING)
    })
  }

  /** Asks something that is answered in one piece. An answer to a conversation that was cleared or left is dropped. */
  async function askOnce(question: string, busyText: string, ask: () => Promise<NewMessage>) {
    const stop = () => running.delete(stop)
    addMessage({ role: 'user', content: question })
    running.set(stop, busyText)
    const answer = await ask()
    if (!stop()) return
    addMessage(answer)
    announce(answer.content)
    saveChatHistory()
  }

  function stopAnswers() {
    for (const stop of running.keys()) stop()
  }

  async function clearChatHistory() {
    if (!await ui.confirm({ content: '确定清空所有聊天记录吗？', confirmText: '确认' })) return
    stopAnswers()
    aiService.clearHistory()
    messages.length = 0
    addMessage({ role: 'assistant', content: '' })
    saveChatHistory()
    ui.showToast('已清空', { icon: 'success' })
  }

  return { messages, inputText, isLoading, loadingText, sendMessage, askOnce, saveChatHistory, clearChatHistory }
}

/** Questions go out in the member's name, a merchant's only where there is none. */
const isGuest = () => authStore.isMemberLoggedIn() ? authStore.getMemberInfo()?.is_guest === true : !authStore.isMerchantLoggedIn()

/** Who has chosen the guest mode finds the way to the login under the answer. */
async function offerLogin(reason: string) {
  if (authStore.isMemberLoggedIn() || authStore.isMerchantLoggedIn()) return
  const wantsLogin = await ui.confirm({
    title: '温馨提示',
    content: reason.includes('登录') ? reason : '今日对话次数已达上限，登录后可继续使用',
    confirmText: '立即登录',
    cancelText: '稍后再说',
  })
  if (wantsLogin) await openLogin()
}
