/** What the merchant's side lets the AI do. A use is paid by its scene's quota and belongs to one service. */
export type QuotaKey = 'ai_marketing' | 'ai_advisor' | 'chat_sessions' | 'inbox_messages' | 'ai_create_product' | 'ai_scripts' | 'ai_member_tags' | 'ai_chat'
/**
 * Independent of the quota: ai_advisor pays for scenes of business, skerra and member, while guide
 * draws on both chat_sessions and ai_chat.
 */
type Service = 'skerra' | 'guide' | 'business' | 'product' | 'marketing' | 'member' | 'knowledge'

/** `monthly` uses come with the shop's plan; a pack adds `PACK` for good, at its price in fen. */
export const quotas: Record<QuotaKey, { name: string; monthly: number; packPrice: number }> = {
  ai_marketing: { name: 'AI执行', monthly: 100, packPrice: 2900 },
  ai_advisor: { name: 'AI军师', monthly: 100, packPrice: 1900 },
  chat_sessions: { name: 'AI客服', monthly: 100, packPrice: 2900 },
  inbox_messages: { name: '站内信', monthly: 200, packPrice: 1900 },
  ai_create_product: { name: 'AI建品', monthly: 100, packPrice: 2900 },
  ai_scripts: { name: 'AI话术', monthly: 10, packPrice: 1900 },
  ai_member_tags: { name: 'AI标签', monthly: 50, packPrice: 900 },
  ai_chat: { name: 'AI对话', monthly: 100, packPrice: 1900 },
}
/**
 * One size for all quotas, so changing it changes what a single use costs: 2900 fen for 100 is 29
 * fen each, 900 fen is 9.
 */
export const PACK = 100
/**
 * Object.keys gives plain strings; the cast holds because the Record type demands every key and
 * the literal allows no others. The order is that of `quotas`.
 */
export const quotaKeys = Object.keys(quotas) as QuotaKey[]

/**
 * Its parameter types make a misspelt quota or service a compile error.
 */
const scene = (quota: QuotaKey, service: Service, name: string) => ({ quota, service, name })

/**
 * Scenes with the same quota share its uses: 60 coupons and 40 pushes use up the 100 that
 * ai_marketing has in a month without a pack. Left without a type annotation so that its keys stay
 * known to the compiler.
 */
export const scenes = {
  coupon: scene('ai_marketing', 'marketing', 'AI发券'),
  push: scene('ai_marketing', 'marketing', 'AI推送'),
  recall: scene('ai_marketing', 'marketing', 'AI召回'),
  post: scene('ai_marketing', 'marketing', 'AI自媒体'),
  profile: scene('ai_marketing', 'marketing', 'SEO画像'),
  summary: scene('ai_advisor', 'business', '经营总结'),
  compass: scene('ai_advisor', 'business', '罗盘解读'),
  strategy: scene('ai_advisor', 'skerra', '策略推荐'),
  roi: scene('ai_advisor', 'skerra', 'ROI预测'),
  sleep_detect: scene('ai_advisor', 'member', '沉睡识别'),
  reply: scene('chat_sessions', 'guide', 'AI客服'),
  notice: scene('inbox_messages', 'marketing', '站内信'),
  retail: scene('ai_create_product', 'product', 'AI建零售品'),
  menu: scene('ai_create_product', 'product', 'AI建菜品'),
  service: scene('ai_create_product', 'product', 'AI建服务'),
  generate: scene('ai_scripts', 'knowledge', 'AI话术生成'),
  auto_tag: scene('ai_member_tags', 'member', 'AI打标'),
  chat: scene('ai_chat', 'guide', 'AI对话'),
  query: scene('ai_chat', 'business', 'AI问数'),
}
/**
 * Follows the keys above, so a new scene is added in one place.
 */
export type Scene = keyof typeof scenes
