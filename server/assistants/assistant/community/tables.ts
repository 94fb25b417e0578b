/** All that residents and shops tell the town, as a table for the engine: "谁在找活干", "二手里哪样最便宜", "有几个招人的". */
import { members } from '../../../identity/accounts/tables'
import type { Post, ServicePost } from '../../../messaging/community/tables'
import { cityOf } from '../../../tools/geography/regions'
import type { Said } from '../../../tools/hearing/said'
import { answer } from '../../records/answer'
import { source } from '../../records/source'
import type { Trait } from '../../records/table'
import type { Answer } from '../answer'
import type { Asker } from '../asker'
import { shopOf } from '../find/town'
import { ever } from '../own/table'
import { callNeighbour } from '../tell/neighbours'
import { opensPost } from '../tell/suggestions'
import { cityOfAsker } from './find-notes'
import { commentsOn, type Note, noteOfPost, noteOfService, postsMeant } from './notes'
import { answerClauses } from './verdict'

type Entry = { post: Post; service?: undefined } | { service: ServicePost; post?: undefined }
type Told = Entry & { note: Note }

const kind = (said: RegExp, called: string, type?: Post['type']): Trait<Entry> => ({ said, called, kind: 'kind', isName: true, is: ({ post, service }) => type ? post?.type === type : service !== undefined })
const kinds = [
  kind(/求职|[想要在]?找(?:个|份)?(?:活|工作|事)[干做]?的?人?|会[^，]{1,6}的人/, '求职', 4), kind(/招(?:聘|人|工|(?=保洁|店员|阿姨))[里的]*(?:头|面)?|岗位|应聘|兼职|(?:招|做)的?活|工作/, '招聘', 3), kind(/二手[里的]*(?:头|面)?|转让|闲置/, '二手', 6),
  kind(/通知/, '通知', 2), kind(/便民服务|上门服务|街坊[^，]{0,2}接活/, '便民服务'),
]

const WHO = /谁|几个?人|几位/
/** Only who speaks of such things, and of several, is answered here. */
const OF_ALL = /有没有人|最|[几多]少?[个条样位]|谁|哪[个条样些]|都有/

export function tellCommunity(asker: Asker, words: string, clauses: Said[]): Answer | undefined {
  const meant = kinds.find(({ said }) => said.test(words))
  if (!OF_ALL.test(words) || !meant && !/帖/.test(words)) return undefined
  const { store, town } = asker
  const city = cityOfAsker(asker)
  const isNear = ({ districtCode }: Pick<Post, 'districtCode'>) => !districtCode || cityOf(districtCode) === city
  const entries: Entry[] = [...postsMeant(asker, words).filter(isNear).map(post => ({ post })), ...town.services.filter(isNear).map(service => ({ service }))]
  const all = entries.filter(entry => !meant || meant.is!(entry)).map((entry): Told => ({ ...entry, note: entry.post ? noteOfPost(entry.post) : noteOfService(entry.service) })).filter(({ note }) => !note.over)
  // What costs as agreed is neither cheap nor dear.
  const none = /便宜|低/.test(words) ? Infinity : 0
  const isPay = /工资|薪|赚|挣/.test(words)
  const { text, explained, rows } = answer([source<Told>('community', {
    called: '帖子', unit: '条个样', said: /帖子?|社区里?|街坊|东西|里[头面]|有人|最近|发(?:的|布|帖)|转让|二手|招|[样条个种]/, usual: ever, rows: () => all, at: ({ post, service }) => (post ?? service!).createdAt,
    call: ({ note, service }) => `${service ? `${service.contactName}的` : ''}${note.title}${note.priceText && `，${note.priceText}`}`, text: ({ note }) => `${note.title}，${note.lines.join()}`,
    ...WHO.test(words) && { who: ({ post, service }) => (post ?? service!).memberId ?? -(post?.shopId ?? 0),
      nameOf: ({ post, service }) => service?.contactName ?? shopOf(town, post!.shopId)?.name ?? store.find(members, post!.memberId ?? undefined)?.nickname ?? '一位街坊' },
    traits: [...kinds, { said: /捡[到了]?/, called: '捡到东西', is: ({ note }) => note.lines.some(line => line.includes('捡')) }, { said: /丢[了]?/, called: '丢了东西', is: ({ note }) => note.lines.some(line => /丢|寻/.test(line)) }],
    values: [
      { said: /工资|薪|[钱价贵赚挣]|便宜/, called: isPay ? '工资' : '价钱', isPlain: true, unit: '元块', most: isPay ? '工资最高' : '最贵', least: isPay ? '工资最低' : '最便宜', isEach: true, of: ({ note }) => (note.price?.[1] ?? none) * 100, tell: (_, told) => told?.note.priceText ?? '' },
      { said: /热闹|火|看的人|浏览/, called: '', unit: '人', most: '看的人最多', least: '看的人最少', of: ({ post, service }) => (post ?? service!).viewCount }, { said: /评论|留言/, called: '', unit: '条', most: '评论最多', least: '评论最少', of: ({ post }) => post?.commentCount ?? 0 },
    ],
    facts: [{ said: /电话|联系/, of: ({ note }) => note.phone ? `电话${note.phone}` : '没留电话' }, { said: /在哪里?|地址/, of: ({ note }) => note.place || '地址没写' }],
  })], words.replace('二手 ', '二手').replaceAll(' ', '，'))
  const found = rows as Told[]
  if (explained < LEAST || !found.length) return undefined
  const [one, ...others] = found
  const more = others.length ? '' : answerClauses(one.post ? noteOfPost(one.post, commentsOn(store, one.post)) : one.note, clauses)
  return {
    text: `${text}${more && !text.includes(more) && !more.startsWith('“') ? `${more}。` : ''}`, posts: found.flatMap(({ post }) => post ?? []).slice(0, FEW), services: found.flatMap(({ service }) => service ?? []).slice(0, FEW),
    suggestions: found.slice(0, FEW).flatMap(({ post, service }) => post ? [opensPost(post.title || '看原帖', post)] : callNeighbour(service!)),
  }
}

const FEW = 3
/** So much of it must be understood. */
const LEAST = 0.6
