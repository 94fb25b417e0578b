/** Which quota pays for a use of the AI, and to which service it belongs. */
import { aiQuotas, type QuotaKey, type Scene } from '../../../src/shared/ai-quotas'

export type { QuotaKey, Scene }
type Service = 'skerra' | 'guide' | 'business' | 'product' | 'marketing' | 'member' | 'knowledge'

export const quotaKeys = Object.keys(aiQuotas) as QuotaKey[]

/** Uses that come with a shop's plan each month. */
export const monthly: Record<QuotaKey, number> = {
  ai_advisor: 100, ai_chat: 100, ai_marketing: 100, chat_sessions: 100, inbox_messages: 200, ai_create_product: 100, ai_scripts: 10, ai_member_tags: 50,
}
/** Uses in a pack; they stay until they are used. */
export const PACK = 100

export const scenes: Record<Scene, [quota: QuotaKey, service: Service]> = {
  coupon: ['ai_marketing', 'marketing'],
  push: ['ai_marketing', 'marketing'],
  recall: ['ai_marketing', 'marketing'],
  post: ['ai_marketing', 'marketing'],
  profile: ['ai_marketing', 'marketing'],
  summary: ['ai_advisor', 'business'],
  compass: ['ai_advisor', 'business'],
  strategy: ['ai_advisor', 'skerra'],
  roi: ['ai_advisor', 'skerra'],
  sleep_detect: ['ai_advisor', 'member'],
  retail: ['ai_create_product', 'product'],
  menu: ['ai_create_product', 'product'],
  service: ['ai_create_product', 'product'],
  generate: ['ai_scripts', 'knowledge'],
  auto_tag: ['ai_member_tags', 'member'],
  chat: ['ai_chat', 'guide'],
  query: ['ai_chat', 'business'],
  reply: ['chat_sessions', 'guide'],
  notice: ['inbox_messages', 'marketing'],
}
