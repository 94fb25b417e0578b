/** What residents and shops tell the town, in one form: all that stands in a post or a neighbour's service, line by line. */
import { monthDayText } from '../../../../src/shared/format'
import type { Store } from '../../../core/store'
import { sentencesIn } from '../../../core/text'
import { dayAfter, dayOf, weekOf } from '../../../core/town-time'
import { members } from '../../../identity/accounts/tables'
import { toldIn } from '../../../messaging/community/record'
import { comments, type Post, type ServicePost } from '../../../messaging/community/tables'
import { daysIn } from '../../../tools/hearing/period'
import type { Asker } from '../asker'
import { NOTICE } from '../find/lines'
import { shopOf } from '../find/town'
import { priceOfPost, termsOf } from '../tell/post-words'

export interface Note {
  title: string
  /** Who is behind it, what it costs or pays, and where. */
  head: string[]
  /** All else: its text, its form, its tags, and what others said to it. */
  lines: string[]
  /** The least and the most that it costs, or pays, in yuan. */
  price?: [least: number, most: number]
  whom: string
  phone: string
  /** It told of days that are gone. */
  isOver?: boolean
}

/** "半夜饿了：小熊是我的！下班去拿" */
interface Comment { name: string; content: string }

const OF_THEN = /[今明后][天晚]|(?:这|本|下)个?(?:周末|(?:周|星期|礼拜)[一二三四五六日天])/g

/** In today's words: "下周末", written last Saturday, is this weekend. */
function asOfToday(text: string, writtenAt: string, today = dayOf()): string {
  if (dayOf(writtenAt) === today) return text
  return text.replace(OF_THEN, said => {
    const { from, to } = daysIn(said, dayOf(writtenAt)).days[0]
    if (from === to) return `${{ [today]: '今天', [dayAfter(today, 1)]: '明天' }[from] ?? monthDayText(from)}${said.endsWith('晚') ? '晚上' : ''}`
    return `${weekOf(from) === weekOf(today) ? '这个周末，' : ''}${monthDayText(from)}到${Number(to.slice(8))}日`
  })
}

export const jobTypes: Partial<Record<string, string>> = { 1: '全职', 2: '兼职', 3: '实习' }

/** "本周六" is the Saturday of the week in which it was written. */
function isOver({ type, title, content, createdAt }: Post): boolean {
  if (type !== NOTICE || /每|开始|起/.test(title + content)) return false
  const last = daysIn(`${title} ${content}`, dayOf(createdAt)).days.map(({ ahead }) => ahead.to).sort().at(-1)
  return last !== undefined && last >= dayOf(createdAt) && last < dayOf()
}

/** Tags mostly say again what stands there. */
const newIn = (tags: string[], text: string) => tags.filter(tag => !text.includes(tag))

export function noteOfPost(post: Post, comments: Comment[] = [], author = '', extra: Record<string, string> = post.extra ?? {}): Note {
  const { createdAt } = post
  const [first, ...others] = sentencesIn(asOfToday(post.content, createdAt))
  const title = asOfToday(post.title, createdAt)
  const [least, most] = [extra.salary_min, extra.salary_max].map(Number)
  const price = Number(extra.selling_price ?? extra.promotion_price)
  return {
    title: title || first, isOver: isOver(post),
    head: [extra.company_name, priceOfPost(post), extra.location ?? extra.work_address].filter(Boolean),
    lines: [...title ? [first] : [], ...others, extra.requirements && `要求${extra.requirements}`, extra.skills && `会${extra.skills.replaceAll(',', '、')}`, extra.age && `${extra.age}岁`, extra.education, jobTypes[extra.job_type] ?? '', termsOf(post), ...newIn(post.tags, post.title + post.content), ...threadsOf(comments)].filter(Boolean),
    price: [[least || most, most || least], [price, price]].find(([sum]) => sum) as Note['price'],
    whom: extra.contact_name ?? extra.name ?? author, phone: extra.contact_phone ?? '',
  }
}

export const noteOfService = ({ title, description, tags, price, priceText, area, contactName, contactPhone }: ServicePost): Note => ({
  title, head: [priceText, area].filter(Boolean), lines: [...sentencesIn(description), ...newIn(tags, title + description)],
  price: price ? [price / 100, price / 100] : undefined, whom: contactName, phone: contactPhone,
})

/** What answers a question stands with it. */
const threadsOf = (comments: Comment[]): string[] => comments.reduce<string[]>((threads, { name, content }) => {
  const said = `${name}留言说“${content.replace(/。$/, '')}”`
  return threads.at(-1)?.endsWith('？”') ? [...threads.slice(0, -1), `${threads.at(-1)}，${said}`] : [...threads, said]
}, [])

/** In a list. */
export const noteLine = ({ title, head, phone }: Note): string => [title, ...head, phone].filter(Boolean).join('，')

/** It is short, so all of it is told: whatever they ask stands there, or nowhere. */
export const noteWords = ({ title, head, lines, whom, phone, isOver }: Note): string =>
  `${[title, isOver && '已经过了', ...head].filter(Boolean).join('，')}。${lines.map(line => `${line}。`).join('')}${phone ? `别的打电话问${whom}：${phone}。` : ''}`

/** What they wrote themselves is no news to them. */
export const postsMeant = ({ town, member }: Pick<Asker, 'town' | 'member'>): readonly Post[] =>
  town.posts.filter(({ memberId, shopId }) => (!memberId || memberId !== member?.id) && (!shopId || shopOf(town, shopId)))

/** With what others said to it, and who wrote it. */
export const noteIn = (store: Store, post: Post): Note => noteOfPost(post, commentsOn(store, post), store.find(members, post.memberId)?.nickname, toldIn(store, post))

export const commentsOn = (store: Store, { id }: Pick<Post, 'id'>): Comment[] =>
  store.all(comments, { postId: id, status: 1 }, { order: 'createdAt' }).map(({ memberId, content, createdAt }) => ({ name: store.find(members, memberId)?.nickname ?? '有人', content: asOfToday(content, createdAt) }))
