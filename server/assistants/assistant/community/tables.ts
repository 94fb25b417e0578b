/** All that residents and shops tell the town, as a table for the engine: "谁在找活干", "二手里哪样最便宜", "有几个招人的". */
import { members } from '../../../identity/accounts/tables'
import type { Post, ServicePost } from '../../../messaging/community/tables'
import { cityOf } from '../../../tools/geography/regions'
import type { Said } from '../../../tools/hearing/said'
import { answer } from '../../records/answer'
import { source } from '../../records/source'
import type { Table, Trait, Value } from '../../records/table'
import type { Asker } from '../asker'
import { shopOf } from '../find/town'
import { ever } from '../own/table'
import type { Answer } from '../reply'
import { callNeighbour } from '../tell/neighbours'
import { opensPost } from '../tell/suggestions'
import { cityOfAsker } from './find-notes'
import { commentsOn, type Note, noteOfPost, noteOfService, postsMeant } from './notes'
import { answerClauses } from './verdict'

/**
 * Just one of post and service is set; own is that same row again, so date, views and member can
 * be read without asking which it is.
 */
interface Told { post?: Post; service?: ServicePost; own: Post | ServicePost; note: Note }

/**
 * Without a type, the test holds just for rows that have no post, which are the neighbours'
 * services.
 */
const kind = (said: RegExp, called: string, type?: Post['type']): Trait<Told> => ({ said, called, kind: 'kind', isName: true, is: ({ post }) => post?.type === type })
/**
 * Order counts, since tellCommunity takes the first that matches: "找工作" fits both 求职 and 招聘, and
 * must be met as 求职.
 */
const kinds = [
  kind(/求职|[想要在]?找(?:个|份)?(?:活|工作|事)[干做]?的?人?|会[^，]{1,6}的人/, '求职', 4),
  kind(/招(?:聘|人|工|(?=保洁|店员|阿姨))[里的]*(?:头|面)?|岗位|应聘|兼职|(?:招|做)的?活|工作/, '招聘', 3),
  kind(/二手[里的]*(?:头|面)?|转让|闲置/, '二手', 6), kind(/通知/, '通知', 2), kind(/便民服务|上门服务|街坊[^，]{0,2}接活/, '便民服务'),
]
/**
 * Looks at the lines of a note and not at its title, so a word that stands in the title alone
 * doesn't count.
 */
const speaksOf = (said: RegExp, called: string, written: RegExp): Trait<Told> => ({ said, called, is: ({ note }) => note.lines.some(line => written.test(line)) })

const WHO = /谁|几个?人|几位/
/** Only who speaks of such things, and of several, is answered here. */
const OF_ALL = /有没有人|最|[几多]少?[个条样位]|谁|哪[个条样些]|都有/

/**
 * Posts and services share this limit on what is shown beside the text.
 */
const FEW = 3
/** So much of it must be understood. */
const LEAST = 0.6

/** What costs as agreed is neither cheap nor dear. */
function priceIn(words: string): Value<Told> {
  // A row without a price counts as Infinity when the cheapest is wanted and as 0 otherwise, so it
  // lands at the far end either way.
  const none = /便宜|低/.test(words) ? Infinity : 0
  // Wage words change the labels alone; pay and price are read from the same field.
  const [called, most, least] = /工资|薪|赚|挣/.test(words) ? ['工资', '工资最高', '工资最低'] : ['价钱', '最贵', '最便宜']
  return {
    said: /工资|薪|[钱价贵赚挣]|便宜/, called, most, least, isPlain: true, unit: '元块', isEach: true,
    // Compares by the upper end, in hundredths of a yuan: a job at 4000 to 6000 counts as 600000.
    of: ({ note }) => (note.price?.[1] ?? none) * 100, tell: (_, told) => told?.note.priceText ?? '',
  }
}

/**
 * When the words ask for people, rows are also keyed by who wrote them. A shop's post without a
 * member takes the negated shop id, so shop 7 becomes -7 and stays apart from member 7.
 */
function tableOf({ store, town }: Asker, words: string, all: Told[]): Table<Told> {
  const nameOf = ({ post, service }: Told) => service?.contactName ?? shopOf(town, post?.shopId)?.name ?? store.find(members, post?.memberId ?? undefined)?.nickname ?? '一位街坊'
  return {
    called: '帖子', unit: '条个样', said: /帖子?|社区里?|街坊|东西|里[头面]|有人|最近|发(?:的|布|帖)|转让|二手|招|[样条个种]/, usual: ever,
    rows: () => all, at: ({ own }) => own.createdAt, text: ({ note }) => `${note.title}，${note.lines.join()}`,
    call: ({ note, service }) => `${service ? `${service.contactName}的` : ''}${note.title}${note.priceText && `，${note.priceText}`}`,
    ...WHO.test(words) && { nameOf, who: ({ own, post }) => own.memberId ?? -(post?.shopId ?? 0) },
    traits: [...kinds, speaksOf(/捡[到了]?/, '捡到东西', /捡/), speaksOf(/丢[了]?/, '丢了东西', /丢|寻/)],
    values: [
      priceIn(words), { said: /热闹|火|看的人|浏览/, called: '', unit: '人', most: '看的人最多', least: '看的人最少', of: ({ own }) => own.viewCount },
      { said: /评论|留言/, called: '', unit: '条', most: '评论最多', least: '评论最少', of: ({ post }) => post?.commentCount ?? 0 },
    ],
    facts: [
      { said: /电话|联系/, of: ({ note }) => note.phone ? `电话${note.phone}` : '没留电话' }, { said: /在哪里?|地址/, of: ({ note }) => note.place || '地址没写' },
    ],
  }
}

export function tellCommunity(asker: Asker, words: string, clauses: Said[]): Answer | undefined {
  const meant = kinds.find(({ said }) => said.test(words))
  // Both are needed: a word for several or for the extreme, and a kind or 帖. "有几个招人的" passes by 几个
  // and 招人; "沙发是几楼的" has neither and is left alone.
  if (!OF_ALL.test(words) || !meant && !/帖/.test(words)) return undefined
  const city = cityOfAsker(asker)
  // What names no district counts as near.
  const isNear = ({ districtCode }: Pick<Post, 'districtCode'>) => !districtCode || cityOf(districtCode) === city
  // Comments are left out here, so they can't decide which rows match; they are read further down,
  // for a single find.
  const posts = postsMeant(asker, words).filter(isNear).map((post): Told => ({ post, own: post, note: noteOfPost(post) }))
  const services = asker.town.services.filter(isNear).map((service): Told => ({ service, own: service, note: noteOfService(service) }))
  const all = [...posts, ...services].filter(told => !told.note.over && (!meant || meant.is!(told)))
  // 二手 is joined to the word after it before the other spaces become commas: "二手 沙发 最便宜" is asked
  // as "二手沙发，最便宜".
  const { text, explained, rows } = answer([source('community', tableOf(asker, words, all))], words.replace('二手 ', '二手').replaceAll(' ', '，'))
  const found = rows as Told[]
  // An empty find gives nothing too, so this never answers that there is none.
  if (explained < LEAST || !found.length) return undefined
  const [{ post, note }, ...others] = found
  // The clauses are answered from the note itself only when a single row is left; with several it
  // would be unclear whose answer it is.
  const more = others.length ? '' : answerClauses(post ? noteOfPost(post, commentsOn(asker.store, post)) : note, clauses)
  const few = found.slice(0, FEW)
  return {
    text: `${text}${more && !text.includes(more) && !more.startsWith('“') ? `${more}。` : ''}`, posts: few.flatMap(({ post }) => post ?? []), services: few.flatMap(({ service }) => service ?? []),
    suggestions: few.flatMap(({ post, service }) => post ? [opensPost(post.title || '看原帖', post)] : callNeighbour(service!)),
  }
}
