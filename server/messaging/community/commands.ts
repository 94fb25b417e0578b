import { type Backend, refuse } from '../../core/call'
import { isChoice } from '../../core/choices'
import { type Commands, listed } from '../../core/commands'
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

function review({ store }: Backend, kind = '', id = '', fields: { status: Status; rejectReason: string | null }): string {
  if (!isChoice(kinds, kind) || !store.change(kinds[kind], { id: Number(id), status: [1, 2, 3] }, fields)) refuse(`There is no ${kind || 'post'} ${id}. "community" lists what waits.`)
  const comment = kind === 'comment' && store.find(comments, Number(id))
  if (comment) countComments(store, comment.postId)
  return `${kind} ${id} is ${fields.status === 1 ? 'published' : 'rejected'}.`
}

export default {
  community: {
    usage: '',
    does: 'lists the posts, services and comments that wait for review',
    run: listWaiting,
  },
  'community-approve': {
    usage: '<post|service|comment> <number>',
    does: 'everybody sees it from now on',
    run: (backend, kind, id) => review(backend, kind, id, { status: 1, rejectReason: null }),
  },
  'community-reject': {
    usage: '<post|service|comment> <number> [why]',
    does: 'only its author still sees it, with the reason',
    run: (backend, kind, id, ...why) => review(backend, kind, id, { status: 3, rejectReason: why.join(' ') }),
  },
} satisfies Commands
