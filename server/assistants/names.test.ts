/** Whatever people call what they have, who asks is answered. */
import { expect, test } from 'vitest'
import { products } from '../catalog/products/tables'
import { shops } from '../catalog/shops/tables'
import { staff } from '../identity/accounts/tables'
import { cardTemplates } from '../loyalty/cards/tables'
import { openTown } from '../runtime/town'
import { answerMerchant } from './adviser/answer-merchant'
import { answerResident } from './assistant/answer-resident'
import { newConversation } from './assistant/conversations'
import { townOf } from './assistant/find/town'

const store = openTown()
const [tea, , milk] = store.all(products, { shopId: 1, deletedAt: null })
store.change(products, tea.id, { category: '**热卖**', specs: [{ id: 1, name: '*大杯', price: 1800 }], addons: [{ id: 2, name: '+珍珠+', price: 200 }] })
store.change(products, milk.id, { category: '+小料(' })
store.change(cardTemplates, store.first(cardTemplates, { shopId: 1 })!.id, { name: '暖冬卡(限100张' })
store.change(staff, store.first(staff, { shopId: 1, removedAt: null })!.id, { name: '小桃(早班' })
store.change(shops, 2, { address: '咸宁市(原桂花区)双鹤路' })

test.each(['**热卖**这一类卖了多少', '+小料(里面哪个最贵', '暖冬卡(限100张卖了几张', '小桃(早班带来几个会员'])('a merchant asks: %s', question =>
  expect(answerMerchant({ store, shop: store.find(shops, 1)!, question }, []).text).not.toBe(''))

test.each([`${tea.name}加+珍珠+多少钱`, '奶茶要*大杯多少钱', '不要+糖的奶茶'])('a resident asks: %s', question =>
  expect(answerResident({ store, town: townOf(store), now: new Date(), district: '咸安区', offers: [] }, question, newConversation()).text).not.toBe(''))
