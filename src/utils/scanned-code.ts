export interface Invitation { type: 'invitation'; inviteCode: string; merchantId?: string; page?: string }

/** What a scanned text means. It may come from anywhere, so it gives ids and never the address of a page. */
type ScannedCode =
  | { type: 'payment'; merchantId?: string }
  | { type: 'staff'; code: string }
  | { type: 'join'; merchantId: string }
  | Invitation
  | { type: 'merchant'; merchantId: string }
  | { type: 'product'; merchantId: string; productId: string }
  | { type: 'url' | 'unknown' }
  /** Has the form of a code of the town, without the ids that belong to it. */
  | { type?: undefined }

export function readScannedCode(text: string): ScannedCode {
  const merchantId = namedMerchant(text)
  if (text.startsWith('dyfo://pay') && merchantId) return { type: 'payment', merchantId }
  const joins = joinedShop(text)
  if (joins) return { type: 'join', merchantId: joins }
  return /^https?:\/\//.test(text) ? readLink(text) : readPlainText(text)
}

/** The code by which a shop's staff bring customers, alone or at the end of its link. */
export const staffCodeOf = (text: string): string | undefined =>
  part(text, /\/staff\/([^?&#]*)/) ?? (/^BS_[\da-f]{6,8}$/i.test(text) ? text : undefined)

/** The shop whose club a code invites to join; codes printed earlier open in the app alone. */
export const joinedShop = (text: string) => part(text, /(?:^dyfo:\/\/member\/join|^https?:\/\/[^/]+\/#\/pages\/member\/join-preview)\?business_id=(\d+)$/)

function readLink(link: string): ScannedCode {
  const own = readOwnLink(link)
  if (own) return own
  const code = part(link, /\/staff\/(\w+)/)
  if (code) return { type: 'staff', code }
  // Shops print payment codes of many makers.
  if (/pay|jhzf|qulpex/i.test(link)) return { type: 'payment', merchantId: namedMerchant(link) ?? part(link, /\/pay\/(\d+)/) }
  if (link.includes('/s/')) return merchant(part(link, /\/s\/(\d+)/))
  if (link.includes('/p/')) return product(...link.match(/\/p\/(\d+)\/(\d+)/)?.slice(1) ?? [])
  return readInvitation(link) ?? { type: 'url' }
}

/** A link to one of the app's own pages, as it is shared or stands on a poster. */
function readOwnLink(link: string): ScannedCode | undefined {
  const [, page, query] = /\/#\/pages\/([\w/-]+)\??(.*)/.exec(link) ?? []
  if (!page) return undefined
  const fields = new URLSearchParams(query)
  const [inviteCode, shopId] = (fields.get('scene') ?? '').split(',')
  if (page === 'chat/chat' && /^\w+$/.test(inviteCode) && /^\d+$/.test(shopId)) {
    return { type: 'invitation', inviteCode, merchantId: shopId, page: fields.get('page') ?? undefined }
  }
  const id = part(query, /(?:^|&)id=(\d+)/)
  if (page === 'mall/business-detail' && id && !fields.has('invite_code')) return merchant(id)
  const shop = part(query, /(?:^|&)merchantId=(\d+)/)
  return page.startsWith('mall/product-') && id && shop ? product(shop, id) : undefined
}

function readPlainText(text: string): ScannedCode {
  if (text.startsWith('merchant_')) return merchant(text.slice('merchant_'.length))
  if (text.startsWith('product_')) return product(...text.split('_').slice(1))
  if (/^\d+$/.test(text)) return merchant(text)
  return readInvitation(text) ?? { type: 'unknown' }
}

function readInvitation(text: string): ScannedCode | undefined {
  if (!/invite(_code)?=/.test(text)) return undefined
  const inviteCode = part(text, /invite_code=(\w+)/i)
  return inviteCode ? { type: 'invitation', inviteCode, merchantId: namedMerchant(text), page: part(text, /page=([a-z-]+)/) } : {}
}

const part = (text: string, pattern: RegExp) => pattern.exec(text)?.[1]
const namedMerchant = (text: string) => part(text, /business_id=(\d+)/)
const merchant = (merchantId?: string): ScannedCode => merchantId ? { type: 'merchant', merchantId } : {}
const product = (merchantId?: string, productId?: string): ScannedCode =>
  merchantId && productId ? { type: 'product', merchantId, productId } : {}
