/** What others wrote to the shop: the operator's notices, customers' messages and reviews, and whether these were answered. */
import { dayOf } from '../../../core/town-time'
import { conversations, type Message, messages } from '../../../messaging/messages/tables'
import { operatorNotices } from '../../../messaging/operator-notices/tables'
import { reviews } from '../../../messaging/reviews/tables'
import { numberOf } from '../../../tools/hearing/numbers'
import { isNoun, wordsIn } from '../../../tools/hearing/words'
import { nameOf } from '../named'
import { type Asked, isMeant, whenText } from '../question'
import { author, POOR } from '../records/reviews'
import { dayText, momentText } from '../takings/days'
import type { State } from './state'

/** Said of any letter. */
const COMMON = /人$|回话|评价|[差好]评|回复|[有没还什么几多少们]|一下|客人|顾客|会员|店里|消息|通知|平台|公告|东西|时候|留言|[那这]个/
const topicsIn = (text: string) => [...new Set(wordsIn(text).filter(word => (word.length > 1 || isNoun(word)) && !COMMON.test(word)))]
const shared = (topics: string[], text: string) => topics.filter(word => text.includes(word)).length
/** The one that says most of what they speak of. */
const nearest = <Letter>(topics: string[], letters: Letter[], textOf: (letter: Letter) => string) =>
  letters.map(letter => ({ letter, count: shared(topics, textOf(letter)) })).toSorted((a, b) => b.count - a.count).at(0)

function tellNotice({ store, shop: { id: shopId }, said: { about, wants } }: Asked): string | undefined {
  const topics = topicsIn(about)
  const all = store.all(operatorNotices, { shopId }, { order: '-at' })
  const unread = all.filter(({ read }) => !read)
  if (/没[看读]|未读/.test(about)) return unread.length ? `有${unread.length}条没看：${unread.map(({ title, text }) => `“${title}”，${text}`).join('；')}` : '通知都看过了。'
  const found = nearest(topics, all, ({ title, text }) => title + text)
  if (!found?.count) return /通知|公告/.test(about) ? all.length ? `最近的通知是${dayText(dayOf(all[0].at))}的“${all[0].title}”：${all[0].text}` : '平台还没有给你发过通知。' : undefined
  const { title, text, at } = found.letter
  const clauses = text.split(/[，。]/).filter(Boolean)
  // What is affected decides, else what is said of it at all.
  const own = nearest(topics.filter(word => word !== '影响' && !title.includes(word)), clauses, clause => clause)
  const clause = own?.count ? own.letter : clauses.find(clause => clause.includes('影响'))
  const opening = !clause || !wants.yesNo || !about.includes('影响') ? '' : /不受|没有/.test(clause) ? '没有影响，' : '有影响，'
  return `${opening}${dayText(dayOf(at))}的通知“${title}”写着：“${opening ? clause : text.replace(/。$/, '')}”。`
}

/** What a customer wrote since the shop last answered, or before its last answer. */
interface Talk { who: string; written: Message[]; answer?: Message }

function talksOf({ store, shop: { id: shopId } }: Asked): Talk[] {
  return store.all(conversations, { shopId }).flatMap(({ id, memberId, shopDeletedTo }) => {
    const all = store.all(messages, { conversationId: id }).filter(message => message.id > (shopDeletedTo ?? 0))
    const written = all.filter(({ from }) => from === 'member')
    const answer = all.at(-1)?.from === 'shop' ? all.at(-1) : undefined
    return written.length ? [{ who: nameOf(store, { memberId }), written: answer ? written : written.filter(({ id }) => id > (all.findLast(({ from }) => from === 'shop')?.id ?? 0)), answer }] : []
  })
}

const textOf = ({ written }: Talk) => written.map(({ text }) => text).join('，')
const quote = (talk: Talk) => `${talk.who}${momentText(talk.written[0].at)}写的“${textOf(talk)}”`

function tellMessages(asked: Asked): string | undefined {
  const { member, said: { about, days: [span] } } = asked
  const all = talksOf(asked)
  const mine = all.find(({ who }) => about.includes(who) || member && who.includes(member.called))
  const near = nearest(topicsIn(about), all, textOf)
  const found = mine ?? (near?.count ? near.letter : undefined)
  if (found) return found.answer ? `回过了：${quote(found)}，你回的是“${found.answer.text}”。` : `还没回：${quote(found)}。在商户中心点“客户消息”就能回。`
  const waiting = all.filter(({ answer }) => !answer)
  const isThen = ({ written }: Talk) => written.some(({ at }) => (!span || dayOf(at) >= span.from && dayOf(at) <= span.to) && isMeant(asked, at))
  const none = waiting.some(isThen) ? '' : `${whenText(asked, span ?? { name: '' })}没有，别的时候`
  return waiting.length ? `${none}还没回的有${waiting.length}位：${waiting.map(quote).join('；')}。在商户中心点“客户消息”就能回。` : '客人的消息都回过了。'
}

const STARS = /([1-5一二三四五])颗?[星分](?!钟)(以[上下])?/
const UNANSWERED = /没(?:有)?回|未回/

function tellReplies(asked: Asked): string {
  const { store, shop: { id: shopId }, said: { about, days: [span] } } = asked
  const [stars = '', star, side] = STARS.exec(about) ?? []
  const limit = numberOf(star ?? '零')
  const isOfThese = (score: number) => !limit ? !/差评|低分|不满/.test(about) || score <= POOR : side === '以下' ? score <= limit : side ? score >= limit : score === limit
  const all = store.all(reviews, { shopId, published: true }, { order: '-createdAt' })
    .filter(review => isOfThese(review.score) && (!span || dayOf(review.createdAt) >= span.from && dayOf(review.createdAt) <= span.to))
  const byName = all.filter(review => about.includes(author(review, asked)))
  const topics = stars ? [] : topicsIn(about)
  const most = Math.max(0, ...all.map(({ content }) => shared(topics, content)))
  const found = byName.length ? byName : all.filter(({ content }) => shared(topics, content) === most)
  const kind = stars ? `${stars}的评价` : about.includes('差评') ? '差评' : '评价'
  if (!found.length) return `${span?.name ?? ''}没有${kind}，也就没有要回的。`
  const open = found.filter(({ replies }) => !replies.length)
  const tell = (review: typeof found[number]) => `${author(review, asked)}${review.score}分“${review.content}”${review.replies.length ? `，回的是“${review.replies.at(-1)}”` : ''}`
  const shown = UNANSWERED.test(about) && open.length ? open : found
  const each = found.length > 1 ? '都' : ''
  const standing = open.length ? open.length === found.length ? `${each}还没回` : `${open.length}条没回，${found.length - open.length}条回过` : `${each}回过了`
  const count = `${span?.name ?? ''}${kind}有${found.length}条`
  return `${/有没有|有几|多少/.test(about) && !UNANSWERED.test(about) ? `${count}，${standing}` : `${standing}，${count}`}：${shown.slice(0, 3).map(tell).join('；')}。`
}

/** What the shop answered, or didn't; nobody came again, and nothing was called back. */
const ANSWERED = '(?:(?<!人)没(?:有)?回(?![来头到])|(?<![撤找退来人几多一二两三四五六七八九十])回[了过复]+(?:[他她]们?|人家)?[了过]?(?:没|吗|吧|几|什么|$)|等我回|答复了?没|怎么回复?的|回[他她]了?没|回的(?:是)?什么)'

export const letters: State[] = [
  { said: new RegExp(`(?:评价|评论|[差好]评|[星分]的)[^，,]*[，,]?[^，,]*${ANSWERED}`), tell: tellReplies },
  { said: new RegExp(`(?:客人|顾客|人|会员|谁|消息|留言|私信|[有那][个位]).*${ANSWERED}|(?:客户消息|留言|私信)[^，,]{0,6}(?:什么|谁|哪)`), tell: tellMessages },
  { said: /维护|系统(?:升级|更新)|(?:平台|官方)[^，,]{0,6}(?:通知|公告|说什么|说了|说的)|通知(?:里|上)|授权书|夜市(?:周|报名)/, tell: tellNotice },
]
