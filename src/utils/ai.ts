/** The app's one client of the AI assistant. It remembers the running conversation, so that the next question goes on with it. */
import { type Fields, request as send, streamText } from '@/platform/request'
import { getDeviceInfo } from '@/platform/system'
import type { ChatSuggestion, ScanRecord } from '@/types/chat'
import type { Position } from '@/types/place'
import type { Reply } from '@/types/reply'
import { apiEndpoints } from '../shared/endpoints'
import type { Raw } from '../shared/records/fields'
import { apiPost } from './api/client'
import { appConfig } from './config'
import { authStore } from './identity/auth'
import { logger } from './log'
import { failureText } from './reply'

/** Where the asker is. */
export interface AskedFrom { location?: Position; regionName?: string }

interface AnswerEnd {
  session_id?: string
  tokens_used?: number
  model?: string
  /** The connection broke after a part of the answer had come. */
  interrupted?: boolean
}

/** Of `done` and `error` exactly one is called, once; after an abort none is. */
interface AnswerHandlers {
  delta?: (text: string) => void
  cards?: (cards: Raw[]) => void
  suggestions?: (suggestions: ChatSuggestion[]) => void
  done?: (end: AnswerEnd) => void
  /** The text is empty when nobody gave a reason. */
  error?: (message: string) => void
}

interface StreamEvent {
  type: string
  data?: AnswerEnd & { content?: string; cards?: Raw[]; suggestions?: ChatSuggestion[]; message?: string }
}

/** What the assistant answers in one piece. */
export interface AssistantReply extends Reply {
  ai_reply?: string
  session_id?: string
  merchants?: Raw[]
  products?: Raw[]
  coupons?: Raw[]
  posts?: Raw[]
  services?: Raw[]
}

const log = logger('utils/ai')
const UNAVAILABLE = 'AI服务暂时不可用'

let currentSessionId: string | null = null

export const aiService = {
  /** Asks, and hands the answer over while it is written. Returns what stops it. */
  chatStream(query: string, from: AskedFrom, on: AnswerHandlers): () => void {
    const abort = new AbortController()
    void readAnswer(questionFields(query, from), on, abort.signal)
    return () => abort.abort()
  },

  /** The answer in one piece. Never fails. */
  async chatNew(query: string, from: AskedFrom = {}): Promise<AssistantReply> {
    try {
      const reply = await apiPost(apiEndpoints.aiChat, questionFields(query, from))
      const answer: AssistantReply = reply.data || reply
      if (answer.session_id) currentSessionId = answer.session_id
      log.log('[AI] 后端返回:', answer)
      return answer
    } catch (failure) {
      log.error('[AI] 对话失败:', failure)
      return refusal(failure)
    }
  },

  /** What the assistant says to a scanned code. Never fails. */
  async scanChat(query: string, from: AskedFrom, scan?: ScanRecord): Promise<AssistantReply> {
    try {
      const { statusCode, data } = await send<AssistantReply>({
        url: `${appConfig.apiBaseUrl}/api/ai-chat/scan`,
        method: 'POST',
        data: { query, scan_type: scan?.type ?? 'unknown', scan_id: null, ...placeFields(from), scan_info: scan && JSON.stringify(scan) },
        timeout: 30000,
      })
      if (statusCode !== 200) throw `API错误: ${statusCode}`
      log.log('[AI] 扫码返回:', data)
      return data
    } catch (failure) {
      log.error('[AI] 扫码对话失败:', failure)
      return refusal(failure)
    }
  },

  /** The next question begins a new conversation. */
  clearHistory() {
    currentSessionId = null
  },
}

const refusal = (failure: unknown): AssistantReply =>
  ({ status: 0, msg: failureText(failure, UNAVAILABLE, '网络错误'), ai_reply: '抱歉，AI服务暂时不可用，请稍后再试。' })

function placeFields({ location, regionName }: AskedFrom) {
  const position = location?.latitude && location.longitude ? { latitude: location.latitude, longitude: location.longitude } : {}
  return { ...position, region_name: regionName || undefined }
}

function questionFields(query: string, from: AskedFrom) {
  return { query, ...placeFields(from), session_id: currentSessionId ?? undefined, device_id: getDeviceInfo().deviceId || undefined }
}

async function readAnswer(data: Fields, on: AnswerHandlers, signal: AbortSignal) {
  const token = authStore.getMemberToken() || authStore.getMerchantToken()
  let received = false
  let ended = false

  function end(report?: () => void) {
    if (ended || signal.aborted) return
    ended = true
    report?.()
  }

  function take({ type, data = {} }: StreamEvent) {
    if (signal.aborted) return
    if (type === 'delta' && data.content) {
      received = true
      on.delta?.(data.content)
    } else if (type === 'card' && data.cards) {
      received = true
      on.cards?.(data.cards)
    } else if (type === 'suggestions' && data.suggestions) {
      on.suggestions?.(data.suggestions)
    } else if (type === 'done') {
      if (data.session_id) currentSessionId = data.session_id
      end(() => on.done?.(data))
    } else if (type === 'error') {
      end(() => on.error?.(data.message ?? ''))
    }
  }

  // What was tapped shows first.
  await new Promise(shown => setTimeout(shown))
  let unfinished = ''
  try {
    const pieces = streamText({
      url: `${appConfig.apiBaseUrl}/api/ai-chat/chat/stream`, data, headers: token ? { Authorization: `Bearer ${token}` } : {}, signal,
    })
    for await (const text of pieces) {
      const lines = (unfinished + text).split('\n')
      unfinished = lines.pop()!
      for (const line of lines) readEvent(line.trim(), take)
    }
    // A reply that stops without a word is over all the same.
    end(() => received ? on.done?.({}) : on.error?.(''))
  } catch (failure) {
    end(() => received ? on.done?.({ interrupted: true }) : on.error?.(failureText(failure, '', '网络错误')))
  }
}

/** One unreadable event doesn't stop the others. */
function readEvent(line: string, take: (event: StreamEvent) => void) {
  if (!line.startsWith('data: ')) return
  try {
    take(JSON.parse(line.slice(6)) as StreamEvent)
  } catch (failure) {
    log.warn('[AI·流式] 解析事件失败:', failure, line)
  }
}
