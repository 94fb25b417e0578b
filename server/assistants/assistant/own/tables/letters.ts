/** What the shops wrote to them, and how each conversation stands. */
import { type Conversation, conversations, type Message, messages } from '../../../../messaging/messages/tables'
import { notices } from '../../../../messaging/notices/tables'
import { dateText, type Own } from '../shops'
import { ofShops, ownTable } from '../table'

/** A notice to all members has a title; what a shop writes to them alone has none. */
interface Letter { shopId: number; at: string; title?: string; text: string; isRead: boolean }

/** What is left of a conversation, the latest first. */
const linesOf = ({ store }: Own, { id, memberDeletedTo }: Conversation): Message[] => store.all(messages, { conversationId: id }, { order: '-id' }).filter(line => line.id > (memberDeletedTo ?? 0))

function lettersTo(asker: Own): Letter[] {
  const { store, member } = asker
  const notes = store.all(notices, { memberId: member.id, deleted: false }).map(({ shopId, at, title, text, read }) => ({ shopId, at, title, text, isRead: read }))
  const chats = store.all(conversations, { memberId: member.id }).flatMap(talk =>
    linesOf(asker, talk).filter(({ from }) => from === 'shop').map(({ id, at, text }) => ({ shopId: talk.shopId, at, text, isRead: id <= talk.memberReadTo })))
  return [...notes, ...chats].sort((a, b) => b.at.localeCompare(a.at))
}

/** "有人给我发消息没" asks for those that they haven't read, if there are any. */
export function letters(asker: Own) {
  const all = lettersTo(asker)
  const own = ofShops(asker, all, ({ shopId }) => shopId)
  return ownTable<Letter>('letters', {
    ...own, called: '消息', unit: '条个封', said: /(?:新的?)?(?:通知|消息|短信)|给我[^，]{0,4}发[了过的]?|发给我|[发写]了?/,
    stands: ({ isRead }) => !isRead, alone: '没看过的消息', at: ({ at }) => at, text: ({ title = '', text }) => title + text, call: letter => `${own.nameOf(letter)}${dateText(letter.at)}发的“${letter.title ?? letter.text}”`,
    traits: [
      { said: /[看读][了过]|(?<=没有?|未)[看读]/, called: '看过', not: '没看过', is: ({ isRead }) => isRead },
      { said: /通知/, called: '通知', isName: true, kind: 'kind', is: ({ title }) => title !== undefined },
    ],
    facts: [{ said: /[说讲写]的?了?(?:什么|啥)|内容/, of: ({ text }) => text.replace(/。$/, '') }],
  })
}

interface Talk { shopId: number; last: Message }

/** "商家回我了吗" */
export function talks(asker: Own) {
  const all = asker.store.all(conversations, { memberId: asker.member.id })
    .flatMap((talk): Talk[] => linesOf(asker, talk).slice(0, 1).map(last => ({ shopId: talk.shopId, last }))).sort((a, b) => b.last.id - a.last.id)
  const own = ofShops(asker, all, ({ shopId }) => shopId)
  const called = (talk: Talk) => {
    const { from, text, at } = talk.last
    return from === 'shop' ? `${own.nameOf(talk)}回了你：“${text}”（${dateText(at)}）` : `${own.nameOf(talk)}还没回，你${dateText(at)}写的是“${text}”`
  }
  return ownTable<Talk>('talks', {
    ...own, called: '聊过的店', unit: '家个', isThing: true, said: /回[了复我]|聊|客服|商家|店家|老板|[说讲][了过]?|最后/,
    call: called,
  })
}
