import { isCardNumber } from '@/shared/counter-codes'
import { plainCode } from '@/shared/format'
import { authStore } from './identity/auth'
import { openPage } from './links'

/** A member card is taken on a page of its own, which is the merchant's: true where the code leads there. */
export function ledToCardDesk(code: string): boolean {
  if (!isCardNumber(code) || !authStore.isMerchantLoggedIn()) return false
  void openPage('pages/merchant/card-verify', { card_no: plainCode(code) })
  return true
}
