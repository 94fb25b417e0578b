/** Ways to reach the shop's people. */
import { useAction } from '@/composables/action'
import { makePhoneCall } from '@/platform/system'
import { apiEndpoints } from '@/shared/endpoints'
import type { Business } from '@/types/shop'
import { apiPost } from '@/utils/api'
import { needsResident } from '@/utils/identity/login-step'
import { openPage } from '@/utils/links'
import { messageSucceeded } from '@/utils/reply'
import { ui } from '@/utils/ui'

export function callShop({ phone }: Business) {
  if (phone) void makePhoneCall(phone.replaceAll('-', ''))
  else ui.showToast('暂无电话')
}

/** Opens the conversation with a shop, which the server keeps or begins. */
export const useCustomerService = () => useAction({
  async run(shop: Business) {
    if (!needsResident()) return
    return apiPost(apiEndpoints.csMemberCreate, { business_id: shop.id })
  },
  isSuccess: messageSucceeded,
  failure: '创建会话失败',
  lost: '网络错误，请重试',
  onSuccess: (reply, shop) => openPage('pages/chat/chat-detail', {
    sessionId: reply.data?.session_id, businessId: shop.id, name: shop.name || '商户',
  }),
})
