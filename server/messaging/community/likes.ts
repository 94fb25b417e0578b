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
  const table = (kind === 'post' ? posts : services) as typeof posts
  const liked = store.first(table, { id: call.pathId(), status: 1 }) ?? refuse('内容不存在或已删除')
  call.limitStrangers('likes', GUESTS_AN_HOUR)
  const mine = { kind, likedId: liked.id, memberId: member.id }
  const isNew = !store.remove(likes, mine)
  if (isNew) store.add(likes, mine)
  const likeCount = store.count(likes, { kind, likedId: liked.id })
  store.change(table, liked.id, { likeCount })
  return { liked: isNew, like_count: likeCount }
}
