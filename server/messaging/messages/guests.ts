import type { Store } from '../../core/store'
import type { Member } from '../../identity/accounts/tables'
import { type Conversation, conversations, type Message, messages } from './tables'

/** With a shop that both have written to, there is one conversation. Each side has come so far in it by the number of a message: those that wait for it get new ones. */
export default function joinConversations(store: Store, guest: Member, member: Member) {
  for (const theirs of store.all(conversations, { memberId: guest.id })) {
    const own = store.first(conversations, { memberId: member.id, shopId: theirs.shopId })
    if (!own) continue
    const waiting = [own, theirs].flatMap(conversation => store.all(messages, { conversationId: conversation.id }).filter(({ id, from }) => id > openedTo(conversation, from)))
    store.remove(messages, { id: waiting.map(({ id }) => id) })
    store.change(messages, { conversationId: theirs.id }, { conversationId: own.id })
    const readTo = store.first(messages, { conversationId: own.id }, '-id')?.id ?? 0
    store.change(conversations, own.id, { memberReadTo: readTo, shopReadTo: readTo, ended: own.ended && theirs.ended })
    for (const { id: _, ...message } of waiting.sort((a, b) => a.at.localeCompare(b.at))) store.add(messages, { ...message, conversationId: own.id })
    store.remove(conversations, theirs.id)
  }
}

/** How far the other side has read, or thrown away unread, what this one wrote. */
const openedTo = ({ memberReadTo, memberDeletedTo = 0, shopReadTo, shopDeletedTo = 0 }: Conversation, from: Message['from']) =>
  from === 'member' ? Math.max(shopReadTo, shopDeletedTo) : Math.max(memberReadTo, memberDeletedTo)
