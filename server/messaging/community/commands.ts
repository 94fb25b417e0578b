import { type Column, or, sql } from 'drizzle-orm'
import { shops } from '../../catalog/shops/tables'
import { type Backend, refuse } from '../../core/call'
import { isChoice } from '../../core/choices'
import { type Commands, listed } from '../../core/commands'
import { decideReview } from '../reviews/publishing'
import { reviews } from '../reviews/tables'
import { countComments } from './comments'
import { comments, posts, services, type Status } from './tables'

const WAITING = 2

/** What an operator reviews, by the names that they type. All have the columns of a post that matter here. */
const kinds = { post: posts, service: services as unknown as typeof posts, comment: comments as unknown as typeof posts }

function listWaiting({ store }: Backend): string {
  const waiting = Object.entries(kinds).flatMap(([kind, table]) =>
    store.all(table, { status: WAITING }).map(({ id, title, content }) => `${kind} ${id}: ${[title, content].filter(Boolean).join(' / ').slice(0, 80)}`))
  return listed(waiting, 'Nothing waits for review.')
}

const SHOWN = 50
const told = { 1: 'published', 2: 'waits', 3: 'rejected', [-1]: 'deleted' }

/** Nobody sees the number of what they complain about: it is found by its words. */
function find({ store }: Backend, words: string): string {
  const holds = (column: Column | undefined) => column && sql`instr(${column}, ${words})`
  const newest = { order: '-id', limit: SHOWN } as const
  const found = Object.entries(kinds).flatMap(([kind, table]) => store.all(table, [{ status: [1, 2, 3] }, or(holds(table.title), holds(table.content))], newest)
    .map(({ id, status, title, content }) => `${kind} ${id}, ${told[status]}: ${[title, content].filter(Boolean).join(' / ')}`))
  const ofShops = store.all(reviews, holds(reviews.content), newest).map(({ id, shopId, score, content, published, rejected }) =>
    `review ${id}, ${told[rejected !== undefined ? 3 : published ? 1 : 2]}: ${store.find(shops, shopId)?.name}, ${score} of 5: ${content}`)
  return listed([...found, ...ofShops], `Nobody has written "${words}".`)
}

function review({ store }: Backend, kind = '', id = '', fields: { status: Status; rejectReason: string | null }): string {
  const decided = kind === 'review'
    ? decideReview(store, Number(id), fields.rejectReason)
    : isChoice(kinds, kind) && store.change(kinds[kind], { id: Number(id), status: [1, 2, 3] }, fields) && store.find(kinds[kind], Number(id))
  if (!decided) return refuse(`There is no ${kind || 'post'} ${id}. "community" lists what waits, and "community WORDS" finds the rest.`)
  const comment = kind === 'comment' && store.find(comments, Number(id))
  if (comment) countComments(store, comment.postId)
  // A mistyped number shows by the words.
  return listed([`${kind} ${id} is ${told[fields.status]}: ${decided.content.slice(0, 80)}`], '')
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
    run: (backend, kind, id) => review(backend, kind, id, { status: 1, rejectReason: null }),
  },
  'community-reject': {
    usage: '<post|service|comment|review> <number> <why>',
    does: 'only its author still sees it, with the reason',
    run: (backend, kind, id, ...why) => review(backend, kind, id, { status: 3, rejectReason: why.join(' ') || refuse('Why? Its author is told.') }),
  },
} satisfies Commands
