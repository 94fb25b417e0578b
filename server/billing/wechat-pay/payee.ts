/** Who gets the money, and whether anybody can. */
import type { ShopId } from '../../../src/types/numbers'
import { CLOSED, shops } from '../../catalog/shops/tables'
import { type Backend, refuse } from '../../core/call'
import { isSampleTown } from '../../core/sample'
import type { Store } from '../../core/store'
import { paymentApplications } from '../../onboarding/applications/tables'
import type { PayAccount } from './account'

/** The shop's number at WeChat Pay, where it is paid. */
export const subMerchantOf = (store: Store, shopId: ShopId) => store.first(paymentApplications, { shopId, standing: 'approved' }, '-id')?.subMerchantId

/** Only the sample's town pretends, and only while it has no accounts; any other takes no payments then. */
export const wayToPay = ({ settings, store }: Backend) => settings.payAccounts ? 'wechat' : isSampleTown(store) ? 'simulated' : undefined

/** Why nobody can pay by WeChat, if so. Without a shop it is the operator who would be paid. */
export function obstacleOf(backend: Backend, shopId?: ShopId): string | undefined {
  if (backend.store.find(shops, shopId)?.closed) return CLOSED
  const { payAccounts } = backend.settings
  if (!wayToPay(backend) || payAccounts && !payAccounts[shopId ? 'shops' : 'operator']) return '平台尚未开通微信支付'
  if (shopId && !subMerchantOf(backend.store, shopId)) return '该商家尚未开通收款'
}

/** None where payments are simulated. */
export function payeeOf(backend: Backend, shopId?: ShopId): { account: PayAccount; subMerchantId?: string } | undefined {
  const obstacle = obstacleOf(backend, shopId)
  if (obstacle) refuse(obstacle)
  const account = backend.settings.payAccounts?.[shopId ? 'shops' : 'operator']
  return account && { account, subMerchantId: shopId ? subMerchantOf(backend.store, shopId) : undefined }
}
