/** Finding one post for the person who asks. */
import { type Call, refuse } from '../../core/call'
import type { Member } from '../../identity/accounts/tables'
import { type Post, posts } from './tables'

export const isOwn = (post: Post, member: Member | undefined) => member !== undefined && post.memberId === member.id

/** Before its review a post is there for its author alone. */
export function findPost(call: Call, id: number | undefined, types?: Post['type'][]): Post {
  const post = call.store.find(posts, id)
  const isThere = post && (post.status === 1 || isOwn(post, call.maybeMember)) && (!types || types.includes(post.type))
  return isThere ? post : refuse('内容不存在或已删除')
}

/** Opening it counts as a view. */
export function viewPost(call: Call, id: number | undefined, types?: Post['type'][]): Post {
  const post = findPost(call, id, types)
  const viewCount = post.viewCount + 1
  call.store.change(posts, post.id, { viewCount })
  return { ...post, viewCount }
}
