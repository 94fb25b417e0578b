/** The member cards of the shops: what merchants sell, what residents hold, what the counter takes. */
import type { ShopId } from '../../../src/types/numbers'
import { area, get, post, put } from '../../core/area'
import type { Call } from '../../core/call'
import type { Store } from '../../core/store'
import { issueByHand, showCard, takeFromCard } from './counter'
import { listCards, listMoves } from './ledgers'
import { buyCard, fillCard, listOwn, listPlans, showCode } from './own'
import { templateRecord } from './record'
import { cardTemplates } from './tables'
import { createTemplate, listTemplates, showTemplate, toggleTemplate, updateTemplate } from './templates'
import { isOffered } from './trades'

declare module '../../core/calls' { interface Areas { cards: typeof cards } }
export const cards = area({
  cardTemplatesPublic: get(listOffered),
  cardTemplates: get(listOffered),

  cardTemplateList: get(listTemplates),
  cardTemplateDetail: get('/:id', showTemplate),
  cardTemplateCreate: post(createTemplate),
  cardTemplateUpdate: put('/:id', updateTemplate),
  cardTemplateToggleStatus: put('/:id', toggleTemplate),

  cardManualIssue: post(issueByHand),
  cardInfo: get(showCard),
  cardVerify: post(takeFromCard),
  cardLogs: get('/:ledger', listMoves),
  cardList: get(listCards),

  cardMyCards: get(listOwn),
  cardQrcode: get(showCode),
  cardPurchase: post(buyCard),
  cardRechargePlans: get(listPlans),
  cardRecharge: post(fillCard),
})

export const cardsOf = (store: Store, shopId: ShopId | undefined) =>
  store.all(cardTemplates, { shopId, listed: true }).filter(template => isOffered(store, template))

function listOffered(call: Call<{ business_id?: ShopId | string }>) {
  return { list: cardsOf(call.store, call.number('business_id')).map(template => templateRecord(call.store, template)) }
}
