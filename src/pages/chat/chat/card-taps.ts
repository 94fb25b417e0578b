/** What a tap on one of an answer's cards opens. */
import { makePhoneCall } from '@/platform/system'
import { postPage } from '@/shared/post-page'
import type { Post, ServicePost } from '@/types/post'
import type { Product } from '@/types/product'
import type { Business } from '@/types/shop'
import { behaviorTracker } from '@/utils/behavior-tracker'
import { openPage, openProduct, openShop } from '@/utils/links'
import { logger } from '@/utils/log'
import { ui } from '@/utils/ui'

const log = logger('pages/chat/chat')

export function onMerchantTap(shop: Business) {
  const { id, name } = shop
  // Without an id there is no page to open, so the tap ends in a toast and no view is tracked.
  if (!id) return ui.showToast('商家信息不完整')
  behaviorTracker.viewMerchant(id, name)
  void openShop(shop)
}

export function onProductTap(product: Product) {
  if (!product.id) return ui.showToast('商品信息不完整')
  void openProduct(product)
}

export function onPostTap({ id, title, post_type }: Post) {
  log.log('[chat] 点击帖子:', id, title)
  if (!id) return ui.showToast('帖子信息不完整')
  void openPage(postPage(post_type), { id })
}

/**
 * A service may have a phone, a shop, both or neither. The choice between calling and details is
 * offered only when there is a phone.
 */
export async function onServiceTap(service: ServicePost) {
  const { id, title, phone, business_id } = service
  log.log('[chat] 点击服务:', id, title)
  // Without a phone the tap goes straight to the shop; without a shop either, it just shows the
  // title.
  if (!phone) return business_id ? void openShop(business_id) : ui.showToast(title || '服务')

  const index = await ui.choose('选择操作', ['拨打电话', '查看详情'])
  // Any answer other than 0 or 1 does nothing. Details mean the shop's page if there is one,
  // otherwise a dialog with the service's own text.
  if (index === 0) await call(phone)
  else if (index === 1) void (business_id ? openShop(business_id) : showDetails(service))
}

async function showDetails({ title, description, address, phone }: ServicePost) {
  const wantsCall = await ui.confirm({
    title: title || '服务',
    content: `${description || '暂无描述'}\n地址：${address || '暂无'}\n电话：${phone}`,
    confirmText: '拨打电话',
    cancelText: '关闭',
    dismissible: true,
  })
  if (wantsCall) await call(phone)
}

/**
 * Catches a failed call itself, so that both callers can simply await it.
 */
async function call(phone: string) {
  try {
    await makePhoneCall(phone)
  } catch {
    ui.showToast('拨号失败', { icon: 'error' })
  }
}
