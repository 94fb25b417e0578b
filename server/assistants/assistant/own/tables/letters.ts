/** What the shops wrote to them. */
import { conversations, type Message, messages } from '../../../../messaging/messages/tables'
import { type Notice, notices } from '../../../../messaging/notices/tables'
import { source } from '../../../records/answer'
import { byShop, dateText, ever, type Own, shopName, shopsIn } from '../shops'

export function letters(asker: Own) {
  const { store, member } = asker
  const all = store.all(notices, { memberId: member.id, deleted: false }, { order: '-at' })
  return source<Notice>('letters', {
    called: '通知', unit: '条个封', said: /通知|消息|短信|给我[^，]{0,4}发[了过的]?|发给我/, usual: ever, rows: () => all, at: ({ at }) => at, text: ({ title, text }) => title + text,
    who: ({ shopId }) => shopId, nameOf: ({ shopId }) => shopName(asker, shopId), people: shopsIn(asker, () => all.map(({ shopId }) => shopId)), call: ({ shopId, title, text, at }) => `${shopName(asker, shopId)}${dateText(at)}发的“${title}”：${text.replace(/。$/, '')}`,
    traits: [{ said: /[看读][了过]|(?<=没有?|未)[看读]/, called: '看过', not: '没看过', is: ({ read }) => read }],
    parts: [byShop(({ shopId }) => shopName(asker, shopId))],
  })
}

interface Talk { shopId: number; last: Message }

/** How each conversation stands. */
export function talks(asker: Own) {
  const { store, member } = asker
  const all = store.all(conversations, { memberId: member.id }).flatMap(({ id, shopId, memberDeletedTo }): Talk[] => {
    const own = store.all(messages, { conversationId: id }, { order: '-id' }).filter(({ id }) => id > (memberDeletedTo ?? 0))
    return own.length ? [{ shopId, last: own[0] }] : []
  }).toSorted((a, b) => b.last.id - a.last.id)
  return source<Talk>('talks', {
    called: '聊过的店', unit: '家个', isThing: true, said: /消息|回[了复我]|聊|客服|商家|店家|老板|[发说讲][了过]?|最后/, rows: () => all, who: ({ shopId }) => shopId, nameOf: ({ shopId }) => shopName(asker, shopId), people: shopsIn(asker, () => all.map(({ shopId }) => shopId)),
    call: ({ shopId, last: { from, text, at } }) => from === 'shop' ? `${shopName(asker, shopId)}回了你：“${text}”（${dateText(at)}）` : `${shopName(asker, shopId)}还没回，你${dateText(at)}写的是“${text}”`,
  })
}
