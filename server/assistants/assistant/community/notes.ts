/** What residents and shops tell the town, in one form: all that stands in a post or a neighbour's service, line by line. */
import { monthDayText } from '../../../../src/shared/format'
import type { Store } from '../../../core/store'
import { sentencesIn } from '../../../core/text'
import { dayAfter, dayOf, weekOf } from '../../../core/town-time'
import { members } from '../../../identity/accounts/tables'
import { comments, type Post, type ServicePost } from '../../../messaging/community/tables'
import { daysIn } from '../../../tools/hearing/period'
import type { Asker } from '../asker'
import { NOTICE } from '../find/lines'
import { shopOf } from '../find/town'
import { speaksOfTheirs } from '../own/whose'
import { priceOfPost, untilOf } from '../tell/post-words'

export interface Note {
  title: string
  /** Its text, its form and its tags. */
  lines: string[]
  /** The least and the most that it costs, or pays, in yuan. */
  price?: [least: number, most: number]
  priceText: string
  place: string
  whom: string
  phone: string
  /** The last day that a notice was about, once it is over. */
  over?: string
  comments: Comment[]
}

/** "半夜饿了：小熊是我的！下班去拿" */
interface Comment { name: string; content: string }

const OF_THEN = /[今明后][天晚]|(?:这|本|下)个?(?:周末|(?:周|星期|礼拜)[一二三四五六日天])/g

/** In today's words: "下周末", written last Saturday, is this weekend. */
export function asOfToday(text: string, writtenAt: string, today = dayOf()): string {
  if (dayOf(writtenAt) === today) return text
  return text.replace(OF_THEN, said => {
    const { from, to } = daysIn(said, dayOf(writtenAt)).days[0]
    if (from === to) return `${{ [today]: '今天', [dayAfter(today, 1)]: '明天' }[from] ?? monthDayText(from)}${said.endsWith('晚') ? '晚上' : ''}`
    return `${weekOf(from) === weekOf(today) ? '这个周末，' : ''}${monthDayText(from)}到${Number(to.slice(8))}日`
  })
}

const jobTypes: Partial<Record<string, string>> = { 1: '全职', 2: '兼职', 3: '实习' }

/** "本周六" is the Saturday of the week in which it was written. */
function overSince({ type, title, content, createdAt }: Post): string | undefined {
  if (type !== NOTICE || /每|开始|起/.test(title + content)) return undefined
  const last = daysIn(`${title} ${content}`, dayOf(createdAt)).days.map(({ ahead }) => ahead.to).sort().at(-1)
  return last && last >= dayOf(createdAt) && last < dayOf() ? last : undefined
}

export function noteOfPost(post: Post, comments: Comment[] = [], author = ''): Note {
  const { content, tags, extra = {} } = post
  const title = asOfToday(post.title, post.createdAt)
  const [least, most] = [extra.salary_min, extra.salary_max].map(Number)
  const price = Number(extra.selling_price ?? extra.promotion_price)
  return {
    title: title || sentencesIn(content)[0], over: overSince(post), comments,
    lines: [
      title, ...sentencesIn(asOfToday(content, post.createdAt)), ...sentencesIn(extra.requirements ?? '').flatMap(line => line.split(/[，,]/)).map(line => `要求${line}`),
      ...sentencesIn(extra.usage_notes ?? ''), untilOf(post), ...tags, jobTypes[extra.job_type] ?? '', extra.category ?? '', extra.category_name ?? '',
    ].filter(Boolean),
    price: [[least || most, most || least], [price, price]].find(([sum]) => sum) as Note['price'],
    priceText: priceOfPost(post), place: extra.location ?? extra.work_address ?? '', whom: extra.contact_name ?? (author && `${author}发的`), phone: extra.contact_phone ?? '',
  }
}

export const noteOfService = ({ title, description, tags, categoryName, price, priceText, area, contactName, contactPhone }: ServicePost): Note => ({
  title, lines: [title, ...sentencesIn(description), ...tags, categoryName], price: price ? [price / 100, price / 100] : undefined, priceText,
  place: area, whom: contactName, phone: contactPhone, comments: [],
})

/** What others said to it; what answers a question stands with it. */
export const threadsOf = ({ comments }: Pick<Note, 'comments'>): string[] => comments.reduce<string[]>((threads, { name, content }) => {
  const said = `${name}留言说“${content.replace(/。$/, '')}”`
  return threads.at(-1)?.endsWith('？”') ? [...threads.slice(0, -1), `${threads.at(-1)}，${said}`] : [...threads, said]
}, [])

/** All that it tells. */
export const noteWords = ({ title, lines, priceText, place, whom, phone, over, ...note }: Note): string =>
  `${title}：${[over && `已经过了，那是${monthDayText(over)}的事`, ...lines.filter(line => line !== title), priceText, place, whom, phone && `电话${phone}`, ...threadsOf(note)].filter(Boolean).join('，')}`

/** What they wrote themselves is no news to them, unless they speak of it: "我捡到的那串钥匙有人来认吗". */
export const postsMeant = ({ town, member }: Pick<Asker, 'town' | 'member'>, words: string): readonly Post[] =>
  speaksOfTheirs(words) ? town.posts : town.posts.filter(({ memberId, shopId }) => (!memberId || memberId !== member?.id) && (!shopId || shopOf(town, shopId)))

/** With what others said to it, and who wrote it. */
export const noteIn = (store: Store, post: Post): Note => noteOfPost(post, commentsOn(store, post), store.find(members, post.memberId)?.nickname)

export const commentsOn = (store: Store, { id }: Pick<Post, 'id'>): Comment[] =>
  store.all(comments, { postId: id, status: 1 }, { order: 'createdAt' }).map(({ memberId, content, createdAt }) => ({ name: store.find(members, memberId)?.nickname ?? '有人', content: asOfToday(content, createdAt) }))
