/** What the shops wrote to them, and how each conversation stands. */
import { conversations, messages } from '../../../../messaging/messages/tables'
import { notices } from '../../../../messaging/notices/tables'
import { dateText, type Own } from '../shops'
import { ofShops, ownTable } from '../table'

interface Letter { shopId: number; at: string; text: string; isOwn: boolean; isRead: boolean }

/** The latest first. */
function lettersOf({ store, member }: Own): Letter[] {
  const notes = store.all(notices, { memberId: member.id, deleted: false }).map(({ shopId, at, title, text, read }) => ({ shopId, at, text: `${title}：${text}`, isOwn: false, isRead: read }))
  const chats = store.all(conversations, { memberId: member.id }).flatMap(({ id, shopId, memberReadTo, memberDeletedTo }) =>
    store.all(messages, { conversationId: id }).filter(line => line.id > (memberDeletedTo ?? 0)).map(line => ({ shopId, at: line.at, text: line.text, isOwn: line.from === 'member', isRead: line.from === 'member' || line.id <= memberReadTo })))
  return [...notes, ...chats].sort((a, b) => b.at.localeCompare(a.at))
}

const FEW = 6

/** "商家回我了吗", "搬家那个说了什么": what was said last with each shop. */
export function talks(asker: Own) {
  const all = lettersOf(asker)
  const linesOf = ({ shopId }: Letter) => all.filter(one => one.shopId === shopId)
  const own = ofShops(asker, all.filter((letter, at) => all.findIndex(({ shopId }) => shopId === letter.shopId) === at), ({ shopId }) => shopId)
  return ownTable<Letter>('talks', {
    ...own, called: '来信的店', unit: '家个', said: /消息|通知|客服|商家|店家|老板/, call: own.nameOf, at: ({ at }) => at,
    traits: [{ said: /没[看读]|未读|新的?消息/, called: '有没看的', is: letter => linesOf(letter).some(({ isRead }) => !isRead) }],
    whole: letter => linesOf(letter).slice(0, FEW).toReversed().map(({ at, text, isOwn, isRead }) => `${dateText(at)}${isOwn ? '你' : '店家'}说“${text}”${isRead ? '' : '（没看过）'}`).join('，'),
  })
}

export function letters(asker: Own) {
  const all = lettersOf(asker).filter(({ isOwn }) => !isOwn)
  const own = ofShops(asker, all, ({ shopId }) => shopId)
  return ownTable<Letter>('letters', {
    ...own, called: '消息', unit: '条个封', said: /消息/, at: ({ at }) => at, text: ({ text }) => text, call: letter => `${own.nameOf(letter)}${dateText(letter.at)}发的“${letter.text}”`,
    traits: [{ said: /看/, called: '看过', not: '没看过', is: ({ isRead }) => isRead }],
  })
}
