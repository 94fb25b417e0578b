/** What a resident and the shops wrote to each other. */
import type { ShopId } from '../../../../src/types/numbers'
import { conversations, type Message, messages } from '../../../messaging/messages/tables'
import { notices } from '../../../messaging/notices/tables'
import type { Question } from '../abilities/ability'
import type { Answer } from '../answer'
import { opens } from '../tell/suggestions'
import { dateWords } from './rows'
import { callShops, type Own, shopCalled, shopMeant } from './shops'

const ASKS = /回(?:复|消息|信|话)?(?:了|过|没|我|吗|什么)|谁[^ ]*(?:发|找|回)|(?:说|发|回|写)了?(?:些)?什么|有[^ ]{0,4}消息[吗没]|通知/
const HOW = /怎么|不回|不理|邻居|私信|撤/
const FEW = 3

/** What the shops wrote to all their members. */
function tellLetters({ store, member }: Own, shopId?: ShopId): Answer {
  const all = store.all(notices, { memberId: member.id, ...shopId && { shopId } }, { order: '-at', limit: FEW })
  return {
    text: all.length ? `${all.map(({ shopId, title, text, at }) => `${shopCalled(store, shopId)}${dateWords(at)}发的“${title}”：${text.replace(/。$/, '')}`).join('；')}。` : `${shopId ? shopCalled(store, shopId) : '店家'}没有给你发过通知。`,
    suggestions: [opens('消息列表', '/pages/chat/messages')],
  }
}

/** Whether the shops answered, and what. Nothing where they ask how one writes. */
export function tellTalks(asker: Own, { text, words }: Question): Answer | undefined {
  if (!ASKS.test(words) || HOW.test(words)) return undefined
  const { store, member } = asker
  const talks = store.all(conversations, { memberId: member.id }).flatMap(({ id, shopId, memberDeletedTo }) => {
    const last = store.all(messages, { conversationId: id }, { order: '-id', limit: 1 }).find(({ id }) => id > (memberDeletedTo ?? 0))
    return last ? [{ shopId, last }] : []
  }).toSorted((a, b) => b.last.id - a.last.id)
  const named = shopMeant(asker, text, talks.map(({ shopId }) => shopId))
  const meant = named ? talks.filter(({ shopId }) => shopId === named.shop.id) : talks
  if (words.includes('通知')) return tellLetters(asker, named?.shop.id)
  const tell = ({ shopId, last: { from, text, at } }: { shopId: number; last: Message }) =>
    from === 'shop' ? `${shopCalled(store, shopId)}回了你：“${text}”（${dateWords(at)}）` : `${shopCalled(store, shopId)}还没回，你${dateWords(at)}写的是“${text}”`
  return {
    text: meant.length ? `${meant.slice(0, FEW).map(tell).join('；')}。` : `你和${named?.shop.name ?? '店家'}还没有聊过。`,
    suggestions: [opens('消息列表', '/pages/chat/messages'), ...callShops([named?.shop])],
  }
}
