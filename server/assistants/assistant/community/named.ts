/** The one post, offer or neighbour that a question names by what is written there, whatever else it sounds like: "沙发是几楼的", "烤串拼盘那个优惠". */
import { monthDayText } from '../../../../src/shared/format'
import type { Post, ServicePost } from '../../../messaging/community/tables'
import { read, type Said } from '../../../tools/hearing/said'
import { namedIn } from '../../records/named'
import type { Asker } from '../asker'
import { NOTICE, PROMOTION } from '../find/lines'
import { shopOf } from '../find/town'
import { tellMine } from '../own/records'
import { isKnown, type Own } from '../own/shops'
import type { Answer } from '../reply'
import { callNeighbour, serviceWords } from '../tell/neighbours'
import { priceOfPost } from '../tell/post-words'
import { calls, callShop, opensPost } from '../tell/suggestions'
import { likenessTo, pairsOf, postText } from './find-notes'
import { commentsOn, type Note, noteOfPost, noteOfService, postsMeant } from './notes'
import { answerClauses } from './verdict'

/** "那时候还有水吧" is asked of the notice that there is none. */
const OFF = /停[水电气]|[有没来][水电气](?!果|器|话|管|梯|脑|视|动|瓶)/

type Row = { post: Post; service?: undefined } | { service: ServicePost; post?: undefined }

const UNKNOWN = /^(?!价钱|收不收钱|要多久)[^，；]+没写/

/** So much of what is written there they must say; where nothing else was understood, little is enough. */
const LEAST = { surely: 8, likely: 6, maybe: 2 }

const BY_NAME = 3
/** All that they say stands there, and they say so much: "沙发要自己搬吗". */
const ALL = 4
const MUCH = 3

/** What shops write of their jobs and offers is asked for by a word for it. */
const cues: Partial<Record<Post['type'], RegExp>> = { 4: /请|雇|求职|找[个位]|会[^ ]*的人/, 3: /招|应聘|上班|[早晚夜]班|店员|工作|工[资钱]|兼职/, 5: /优惠|活动|套餐|拼盘|特价|[那这]个|送|减/ }

function rowNamed(asker: Asker, clauses: Said[], least: number): Row | undefined {
  const { town, now } = asker
  const text = clauses.map(({ about }) => about).join(' ')
  const posts = postsMeant(asker, text)
  const pairs = pairsOf(text)
  const isOpen = ({ endsAt, type }: Post) => (!endsAt || endsAt > now.toISOString()) && (cues[type]?.test(text) ?? true)
  // Who says 落地扇 means that one.
  const named = namedIn(text, [...posts, ...town.services], ({ title }) => title).filter(({ called, rows }) => called.length > 2 && rows.length === 1).flatMap(({ rows }) => rows)
  const bonus = (row: Post | ServicePost) => named.includes(row) ? BY_NAME : 0
  const likeness = (title: string, rest: string) => {
    const isWhole = pairs.size >= MUCH && likenessTo(pairs, title + rest) === pairs.size
    return likenessTo(pairs, title) * 2 + likenessTo(pairs, rest) + (isWhole ? ALL : 0)
  }
  const isOutage = ({ type, title }: Post) => type === NOTICE && OFF.test(title) && OFF.test(text)
  const ofPost = (post: Post) => likeness(`${post.title} ${shopOf(town, post.shopId)?.name ?? ''}`, postText(post))
  const rows: { row: Row; weight: number }[] = [
    ...posts.filter(isOpen).map(post => ({ row: { post }, weight: bonus(post) + (isOutage(post) ? LEAST.likely : 0) + ofPost(post) })),
    ...town.services.map(service => ({ row: { service }, weight: bonus(service) + likeness(service.title, `${service.description} ${service.tags.join()}`) })),
  ].sort((a, b) => b.weight - a.weight)
  const [best, second] = rows
  return best && best.weight >= least && best.weight > (second?.weight ?? 0) ? best.row : undefined
}

/** An offer of a shop is reached there, and holds for some days alone. */
function noteOf({ store, town }: Asker, post: Post): Note {
  const note = noteOfPost(post, commentsOn(store, post))
  const shop = shopOf(town, post.shopId)
  return { ...note, phone: note.phone || shop?.phone || '', place: note.place || shop?.address || '', lines: [...note.lines, ...post.endsAt ? [`${monthDayText(post.endsAt)}截止`] : []] }
}

/** "我的自行车卖掉没": of their own they know more than the town. */
function tellOwn(asker: Own, clauses: Said[]): Answer | undefined {
  const words = clauses.map(({ about }) => about).join(' ')
  return tellMine(asker, { words, said: read(words) }, [{ name: 'posting', sure: 1 }], ['posts'])
}

/** Nothing where no note is named, or where it tells nothing of what is asked. */
export function tellNamed(asker: Asker, clauses: Said[], how: keyof typeof LEAST): Answer | undefined {
  const row = rowNamed(asker, clauses, LEAST[how])
  if (!row) return undefined
  const own = row.post?.memberId && isKnown(asker) && row.post.memberId === asker.member.id ? tellOwn(asker, clauses) : undefined
  if (own) return own
  const told = answerClauses(row.post ? noteOf(asker, row.post) : noteOfService(row.service), clauses)
  if (!told || UNKNOWN.test(told)) return undefined
  if (row.service) return { text: `${told}。\n${serviceWords(row.service)}。`, services: [row.service], suggestions: callNeighbour(row.service) }
  const { post } = row
  const shop = shopOf(asker.town, post.shopId)
  const { contact_name: name = '对方', contact_phone: phone } = post.extra ?? {}
  return {
    text: `${told}。\n${[post.title, shop?.name, priceOfPost(post), post.type === PROMOTION && post.endsAt ? `到${monthDayText(post.endsAt)}` : ''].filter(Boolean).join('，')}。`,
    posts: [post], suggestions: [opensPost('看原帖', post), ...phone ? [calls(name, phone)] : shop ? callShop(shop) : []],
  }
}
