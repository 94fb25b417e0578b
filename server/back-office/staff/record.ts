import { shops } from '../../catalog/shops/tables'
import { type Call, type MerchantCall, refuse } from '../../core/call'
import { type Staff, staff } from '../../identity/accounts/tables'
import { codePicture, staffLink } from '../../loyalty/invites/codes'

/** The one whom the path names, when they work for the merchant who asks. */
export const ownStaff = (call: MerchantCall): Staff =>
  call.store.first(staff, { id: call.pathId(), shopId: call.ownShop.id, removedAt: null }) ?? refuse('员工不存在')

export function staffRecord(call: Call, { id, name, phone, position, active, staffCode, shopId }: Staff) {
  const shop = call.store.find(shops, shopId)
  return {
    id, name, phone, staff_position: position || '推广员', status: active ? 1 : 0, promo_code: staffCode,
    qrcode_url: codePicture(staffLink(call, staffCode)), business_name: shop?.name ?? '', business_logo: shop?.logo ?? '',
  }
}
