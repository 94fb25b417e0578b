/** Letters: what customers write to the shop, what the shop writes to its members, and the operator's notices. */
import { ne } from 'drizzle-orm'
import { dayOf } from '../../../core/town-time'
import { CARD_USED } from '../../../loyalty/cards/counter'
import { conversations, type Message, messages } from '../../../messaging/messages/tables'
import { type Notice, notices } from '../../../messaging/notices/tables'
import { type OperatorNotice, operatorNotices } from '../../../messaging/operator-notices/tables'
import { dayText } from '../../records/aims'
import { source } from '../../records/source'
import { EVER } from '../../records/when'
import { during, fewDaysAtOnce, nameIn, ofCustomers, type Whose } from './whose'

/** What a customer wrote since the shop last answered, or before its last answer. */
interface Talk { memberId: number; written: Message[]; answer?: Message; isRead: boolean }

const THANKS = 4
const ANSWERED = /(?<=[没未还冇])(?:有)?回复?[了过他她]?|回[了过复他她]+(?:们|人家)?了?|答复/

export function openTalks({ store, shop: { id: shopId } }: Whose): Talk[] {
  return store.all(conversations, { shopId }).flatMap(({ id, memberId, shopDeletedTo, shopReadTo }): Talk[] => {
    const letters = store.all(messages, { conversationId: id }).filter(message => message.id > (shopDeletedTo ?? 0))
    const answer = letters.at(-1)?.from === 'shop' ? letters.at(-1) : undefined
    const before = answer ? 0 : letters.findLast(({ from }) => from === 'shop')?.id ?? 0
    const own = letters.filter(({ from }) => from === 'member')
    const last = own.filter(({ id }) => id > before)
    // "谢谢！" says nothing alone.
    const written = last.some(({ text }) => text.length > THANKS) ? last : own
    return last.length ? [{ memberId, written, answer, isRead: written.every(({ id }) => id <= shopReadTo) }] : []
  })
}

export const textOf = ({ written }: Talk) => written.map(({ text }) => text).join('，')

function callTalk(whose: Whose, talk: Talk): string {
  const day = dayOf(talk.written[0].at)
  return `${nameIn(whose, talk)}${day === dayOf() ? '今天' : dayText(day)}写的“${textOf(talk)}”`
}

const WHERE_TO_ANSWER = '在商户中心点“客户消息”就能回。'

export function talks(whose: Whose) {
  return source<Talk>('talks', {
    called: '客户消息', unit: '位条个', said: /客户消息|消息|留言|私信|[找问喊叫要给跟]我[留说发写]?|写给|客人|顾客|说|写|发/, rows: () => openTalks(whose), at: ({ written }) => written.at(-1)!.at, usual: EVER, ...ofCustomers(whose),
    text: textOf, call: talk => callTalk(whose, talk),
    traits: [{ said: ANSWERED, called: '回过', not: '还没回', is: ({ answer }) => answer !== undefined }, { said: /没看|未读|看[了过]/, called: '看过', is: ({ isRead }) => isRead }],
    facts: [{ said: /怎么回|回的?(?:是)?(?:什么|啥)/, of: ({ answer }) => answer ? `回的是“${answer.text}”` : '还没回' }], note: WHERE_TO_ANSWER,
  })
}

const lettersOf = fewDaysAtOnce((store, { id: shopId }, when) => store.all(notices, [{ shopId }, ne(notices.title, CARD_USED), during(notices.at, when)], { order: '-at' }))

export function letters(whose: Whose) {
  return source<Notice>('letters', {
    called: '站内信', unit: '封条', never: /[找问喊叫要给跟]我(?!们?的?会员)|留言/, said: /站内信|通知|短信|发给?|群发|消息|(?<!微)信|给(?:会员|客人|顾客)/, at: ({ at }) => at, ...ofCustomers(whose),
    rows: when => lettersOf(whose, when),
    call: ({ title, memberId }) => `${nameIn(whose, { memberId })}的“${title}”`,
    text: ({ title, text }) => title + text,
    traits: [
      { said: /(?<![有看])没.{0,2}[看读]|未读|(?<!没)[看读]了?|看过|点开|打开/, called: '看过', is: ({ read }) => read },
      { said: /自动|AI|巡航|小管家/i, called: '自动发', is: ({ byAi }) => byAi },
    ],
    parts: [{ said: /什么|啥|内容|标题/, of: ({ title, text }) => `“${title}”：${text}` }],
  })
}

export function operatorLetters({ store, shop: { id: shopId } }: Whose) {
  const all = store.all(operatorNotices, { shopId }, { order: '-at' })
  return source<OperatorNotice>('notices', {
    called: '平台通知', unit: '条个', said: /(?:平台|官方|系统)[^，]{0,4}(?:通知|公告|消息|说|维护|升级)|通知|公告|维护|系统/, rows: () => all, isThing: true,
    text: ({ title, text }) => title + text,
    call: ({ at, title }) => `${dayText(dayOf(at))}的“${title}”`,
    whole: ({ text, read }) => `写着“${text.replace(/。$/, '')}”${read ? '' : '，还没看过'}`,
  })
}
