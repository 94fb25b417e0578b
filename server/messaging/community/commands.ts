import { type Column, lt, or, sql } from 'drizzle-orm'
import { shops } from '../../catalog/shops/tables'
import { type Backend, refuse } from '../../core/call'
import { choiceOf, isChoice } from '../../core/choices'
import { type Commands, listed, mustConfirm } from '../../core/commands'
import { oneLine } from '../../core/text'
import { members } from '../../identity/accounts/tables'
import { tellMember } from '../notices/send'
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

const wordsOf = ({ columns }: { columns: Column[] }, row: object): string => columns.map(({ name }) => (row as Record<string, string>)[name]).filter(Boolean).join(' / ')

const ofEachKind = (list: (kind: Kind, of: typeof kinds[Kind]) => string[]) => (Object.keys(kinds) as Kind[]).flatMap(kind => list(kind, kinds[kind]))

function listWaiting({ store }: Backend): string {
  return listed(ofEachKind((kind, of) => store.all(of.table, { status: WAITING }).map(row => `${kind} ${row.id}: ${wordsOf(of, row).slice(0, 80)}`)), 'Nothing waits for review.')
}

const SHOWN = 50
const told = { 1: 'published', 2: 'waits', 3: 'rejected', [-1]: 'deleted' }

/** Nobody sees the number of what they complain about: it is found by its words. */
function find({ store }: Backend, words: string): string {
  const holds = (column: Column) => sql`instr(${column}, ${words})`
  const newest = { order: '-id', limit: SHOWN } as const
  const found = ofEachKind((kind, of) => store.all(of.table, [{ status: [1, 2, 3] }, or(...of.columns.map(holds))], newest)
    .map(row => `${kind} ${row.id}, ${told[row.status]}: ${wordsOf(of, row)}`))
  const ofShops = store.all(reviews, holds(reviews.content), newest).map(({ id, shopId, score, content, published, rejected }) =>
    `review ${id}, ${told[rejected !== undefined ? 3 : published ? 1 : 2]}: ${store.find(shops, shopId)?.name}, ${score} of 5: ${content}`)
  return listed([...found, ...ofShops], `Nobody has written "${words}".`)
}

const refuseKind = () => refuse(`What is it? Say ${Object.keys(kinds).join(', ')} or review before the number, as \`community\` lists it.`)
const refuseUnknown = (kind: string, id: string) => refuse(`There is no ${kind} ${id}. "community" lists what waits, and "community WORDS" finds the rest.`)

function review(backend: Backend, kind = '', id = '', status: Status, ...why: (string | undefined)[]): string {
  if (kind !== 'review' && !isChoice(kinds, kind)) return refuseKind()
  const rejectReason = status === REJECTED ? why.join(' ') || refuse('Why? Its author is told.') : null
  if (/^\d+$/.test(why[0] ?? '')) mustConfirm(`One at a time: of ${kind} ${id} its author would read "${rejectReason}".`)
  const words = (kind === 'review' ? decideReview(backend.store, Number(id), rejectReason)?.content : decide(backend, kind, Number(id), { status, rejectReason })) ?? refuseUnknown(kind, id)
  // A mistyped number shows by the words.
  return listed([`${kind} ${id} is ${told[status]}: ${words.slice(0, 80)}`], '')
}

/** Posts stand in a list of their author, with the reason; of the others they would hear nothing. */
const toldByNotice: Partial<Record<Kind, string>> = { service: '便民服务', comment: '评论' }

/** Gives its words; nothing where there is no such thing. */
function decide(backend: Backend, kind: Kind, id: number, fields: { status: Status; rejectReason: string | null }): string | undefined {
  const { store } = backend
  const { table } = kinds[kind]
  if (!store.change(table, { id, status: [1, 2, 3] }, fields)) return undefined
  const row = store.find(table, id)!
  const words = wordsOf(kinds[kind], row)
  if (kind === 'comment') countComments(store, store.find(comments, id)!.postId)
  const called = toldByNotice[kind]
  if (called && row.memberId && fields.rejectReason) {
    tellMember(backend, row.memberId, { shopId: 0, title: `您的${called}未通过审核`, text: `“${words}”别人看不到。原因：${fields.rejectReason}` })
  }
  return words
}

const removable = { ...kinds, review: { table: reviews as unknown as typeof posts, columns: [reviews.content], remove: removeReview } }

/** For good, unlike what is rejected: for who asks it of what they wrote, or of what shows them. */
function remove(backend: Backend, kind = '', id = ''): string {
  const { store } = backend
  const of = choiceOf(removable, kind) ?? refuseKind()
  const row = store.find(of.table, Number(id)) ?? refuseUnknown(kind, id)
  const writer = store.find(members, row.memberId)?.nickname ?? store.find(shops, row.shopId)?.name
  const what = `${kind} ${id} by ${writer}: ${wordsOf(of, row)}`
  // Of each person the newest is read.
  const earlier = kind === 'review' && store.first(reviews, [{ shopId: row.shopId, memberId: row.memberId, published: true, rejected: null }, lt(reviews.id, row.id)], '-id')
  mustConfirm(`${oneLine(what)}\nIt is deleted for good, with its photos.${earlier ? ` Its writer's earlier one, review ${earlier.id}, is read in its place: where that has to go, too, delete it first.` : ''}`)
  of.remove(backend, row.id)
  return `Deleted ${oneLine(what)}`
}

export default {
  community: {
    usage: '[WORDS]',
    does: 'lists the posts, services and comments that wait for review; with words, all in which they stand, also published ones and reviews',
    run: (backend, ...words) => words.length ? find(backend, words.join(' ')) : listWaiting(backend),
  },
  'community-approve': {
    usage: '<post|service|comment|review> <number>',
    does: 'everybody sees it from now on',
    run: (backend, kind, id) => review(backend, kind, id, PUBLISHED),
  },
  'community-reject': {
    usage: '<post|service|comment|review> <number> <why>',
    does: 'only its author still sees it, with the reason',
    run: (backend, kind, id, ...why) => review(backend, kind, id, REJECTED, ...why),
  },
  'community-delete': {
    usage: '<post|service|comment|review> <number>',
    does: 'it is gone for good, with its photos',
    run: remove,
  },
} satisfies Commands
