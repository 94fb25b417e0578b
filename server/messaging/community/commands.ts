import { type Column, lt, or, sql } from 'drizzle-orm'
import { shops } from '../../catalog/shops/tables'
import { type Backend, refuse } from '../../core/call'
import { choiceOf, isChoice } from '../../core/choices'
import { type Commands, listed, mustConfirm, reasonIn } from '../../core/commands'
import { oneLine } from '../../core/text'
import { members } from '../../identity/accounts/tables'
import { takeBackNotice, tellMember } from '../notices/send'
import { decideReview, removeReview } from '../reviews/publishing'
import { reviews } from '../reviews/tables'
import { countComments } from './comments'
import { removeComment, removePost, removeService } from './removal'
import { comments, posts, services, type Status } from './tables'

const [PUBLISHED, WAITING, REJECTED] = [1, 2, 3] as const

/** What an operator reviews, by the names that they type, with the columns that hold its words. All have the other columns of a post that matter here. */
const kinds = {
  post: { table: posts, columns: [posts.title, posts.content], remove: removePost },
  service: { table: services as unknown as typeof posts, columns: [services.title, services.description], remove: removeService },
  comment: { table: comments as unknown as typeof posts, columns: [comments.content], remove: removeComment },
}
type Kind = keyof typeof kinds
const called: Record<Kind | 'review', string> = { post: '帖子', service: '便民服务', comment: '评论', review: '评价' }

const wordsOf = ({ columns }: { columns: Column[] }, row: object): string => columns.map(({ name }) => (row as Record<string, string>)[name]).filter(Boolean).join(' / ')

const ofEachKind = (list: (kind: Kind, of: typeof kinds[Kind]) => string[]) => (Object.keys(kinds) as Kind[]).flatMap(kind => list(kind, kinds[kind]))

const HOW_TO_DECIDE = `公开：npm run town -- community-approve 类型 编号，例如 community-approve post 7
不公开：npm run town -- community-reject 类型 编号 原因`

function listWaiting({ store }: Backend): string {
  return listed(ofEachKind((kind, of) => store.all(of.table, { status: WAITING }).map(row => `${kind} ${row.id}（${called[kind]}）：${wordsOf(of, row).slice(0, 80)}`)), '没有等待审核的。', HOW_TO_DECIDE)
}

const SHOWN = 50
const told = { 1: '已公开', 2: '等待审核', 3: '已收回', [-1]: '已删除' }

/** Nobody sees the number of what they complain about: it is found by its words. */
function find({ store }: Backend, words: string): string {
  const holds = (column: Column) => sql`instr(${column}, ${words})`
  const newest = { order: '-id', limit: SHOWN } as const
  const found = ofEachKind((kind, of) => store.all(of.table, [{ status: [1, 2, 3] }, or(...of.columns.map(holds))], newest)
    .map(row => `${kind} ${row.id}（${called[kind]}，${told[row.status]}）：${wordsOf(of, row)}`))
  const ofShops = store.all(reviews, holds(reviews.content), newest).map(({ id, shopId, score, content, published, rejected }) =>
    `review ${id}（评价，${told[rejected !== undefined ? 3 : published ? 1 : 2]}）：${store.find(shops, shopId)?.name}，${score}星，${content}`)
  return listed([...found, ...ofShops], `没有人写过“${words}”。`, `${HOW_TO_DECIDE}
永久删除：npm run town -- community-delete 类型 编号`)
}

const refuseKind = () => refuse('请在编号前面写类型：post（帖子）、service（便民服务）、comment（评论）或 review（评价），例如 post 7')
const refuseUnknown = (kind: string, id: string) => refuse(`没有找到 ${kind} ${id}。等待审核的：npm run town -- community
别的，用里面的词来找：npm run town -- community 词`)

function review(backend: Backend, kind = '', id = '', status: Status, ...why: (string | undefined)[]): string {
  if (kind !== 'review' && !isChoice(kinds, kind)) return refuseKind()
  const rejectReason = status === REJECTED ? reasonIn(why) : null
  const wasPublic = kind === 'review' ? backend.store.has(reviews, { id: Number(id), published: true, rejected: null }) : backend.store.has(kinds[kind].table, { id: Number(id), status: PUBLISHED })
  const { words, memberId, before } = (kind === 'review' ? decideReview(backend.store, Number(id), rejectReason) : decide(backend, kind, Number(id), { status, rejectReason })) ?? refuseUnknown(kind, id)
  if (memberId) {
    const notice = (reason: string) => ({ shopId: 0, memberId, title: `您的${called[kind]}未通过审核`, text: `${words && `“${words}”`}别人看不到。原因：${reason}` })
    if (before) takeBackNotice(backend.store, notice(before))
    if (rejectReason) tellMember(backend, memberId, notice(rejectReason))
  }
  // A mistyped number shows by the words.
  const what = `${kind} ${id}，${oneLine(words.slice(0, 80))}`
  if (status === REJECTED) return `已收回，只有写的人看得到它和原因：${what}\n弄错了：npm run town -- community-approve ${kind} ${id}`
  if (wasPublic) refuse(`早就公开了：${what}`)
  return `已公开：${what}\n弄错了：npm run town -- community-reject ${kind} ${id} 原因`
}

/** Gives its words, who wrote them, and why it was rejected before; nothing where there is no such thing. */
function decide({ store }: Backend, kind: Kind, id: number, fields: { status: Status; rejectReason: string | null }) {
  const { table } = kinds[kind]
  const row = store.first(table, { id, status: [1, 2, 3] })
  if (!row) return undefined
  store.change(table, id, fields)
  if (kind === 'comment') countComments(store, store.find(comments, id)!.postId)
  return { words: wordsOf(kinds[kind], row), memberId: row.memberId, before: row.rejectReason }
}

const removable = { ...kinds, review: { table: reviews as unknown as typeof posts, columns: [reviews.content], remove: removeReview } }

/** For good, unlike what is rejected: for who asks it of what they wrote, or of what shows them. */
function remove(backend: Backend, kind = '', id = ''): string {
  const { store } = backend
  const of = choiceOf(removable, kind) ?? refuseKind()
  const row = store.find(of.table, Number(id)) ?? refuseUnknown(kind, id)
  const writer = store.find(members, row.memberId)?.nickname ?? store.find(shops, row.shopId)?.name
  const what = `${kind} ${id}，${writer}写的：${wordsOf(of, row)}`
  // Of each person the newest is read.
  const earlier = kind === 'review' && store.first(reviews, [{ shopId: row.shopId, memberId: row.memberId, published: true, rejected: null }, lt(reviews.id, row.id)], '-id')
  mustConfirm(`${oneLine(what)}\n要连同照片永久删除，不能恢复。${earlier ? `删除以后，大家会看到他以前写的那条，review ${earlier.id}：也要删的话，请先删那条。` : ''}`)
  of.remove(backend, row.id)
  return `已永久删除 ${oneLine(what)}`
}

export default {
  community: {
    usage: '[词…]',
    does: '等待审核的帖子（post）、便民服务（service）和评论（comment）；写上一个词，就找出写着它的所有内容，评价（review）也在内',
    run: (backend, ...words) => words.length ? find(backend, words.join(' ')) : listWaiting(backend),
  },
  'community-approve': {
    usage: 'post|service|comment|review 编号',
    does: '公开，大家都看得到',
    run: (backend, kind, id) => review(backend, kind, id, PUBLISHED),
  },
  'community-reject': {
    usage: 'post|service|comment|review 编号 原因…',
    does: '不公开，或者收回：只有写的人看得到，附上原因',
    run: (backend, kind, id, ...why) => review(backend, kind, id, REJECTED, ...why),
  },
  'community-delete': {
    usage: 'post|service|comment|review 编号',
    does: '连同照片永久删除',
    run: remove,
  },
} satisfies Commands
