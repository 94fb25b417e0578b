/** One store of likes, whichever address a page uses. */
import { type Call, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import type { Member } from '../../identity/accounts/tables'
import { likes, posts, services } from './tables'

type Kind = 'post' | 'service'

/** Guests are easily invented: enough for all who sit in a shop's Wi-Fi. */
const GUESTS_AN_HOUR = 100

export const isLiked = (store: Store, kind: Kind, likedId: number, member?: Member) =>
  member !== undefined && store.has(likes, { kind, likedId, memberId: member.id })

/** Each tap turns it round. */
export const toggleLike = (kind: Kind) => (call: Call) => {
  const { store, member } = call
  const liked = store.first(tableOf(kind), { id: call.pathId(), status: 1 }) ?? refuse('内容不存在或已删除')
  call.limitStrangers('likes', GUESTS_AN_HOUR)
  const mine = { kind, likedId: liked.id, memberId: member.id }
  const isNew = !store.remove(likes, mine)
  if (isNew) store.add(likes, mine)
  return { liked: isNew, like_count: countLikes(store, kind, liked.id) }
}

const tableOf = (kind: Kind) => (kind === 'post' ? posts : services) as typeof posts

/** Brings the counter up to date that the post or service carries. */
export function countLikes(store: Store, kind: Kind, likedId: number): number {
  const likeCount = store.count(likes, { kind, likedId })
  store.change(tableOf(kind), likedId, { likeCount })
  return likeCount
}
