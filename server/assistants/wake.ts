/** The first answer takes much longer than any other: all that hears reads what it knows, and the program is still slow. At the start nobody waits for it. */
import { shops } from '../catalog/shops/tables'
import { logFault } from '../core/faults'
import type { Store } from '../core/store'
import { answerMerchant } from './adviser/answer-merchant'
import { answerResident } from './assistant/answer-resident'
import { guestAt } from './assistant/asker'
import { newConversation } from './assistant/conversations'
import { listeners } from './listeners'

export function wakeAssistants(store: Store) {
  for (const listener of listeners) listener.hear('你好')
  try {
    for (const question of ['附近哪里有火锅', '两杯奶茶多少钱', '怎么退款']) answerResident(guestAt(store), question, newConversation())
    const shop = store.first(shops, [])
    if (shop) answerMerchant({ store, shop, question: '昨天收了多少' }, [])
  } catch (error) {
    // No town stays closed for that.
    logFault('A question at the start:', error)
  }
}
