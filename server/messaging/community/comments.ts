/** What people say under a post. */
import { eq, or } from 'drizzle-orm'
import type { Id } from '../../../src/types/id'
import { area, get, post } from '../../core/area'
import { type Call, type Paging, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { oneLine } from '../../core/text'
import { commentRecord } from './record'
import { statusOf } from './review'
import { comments, posts } from './tables'
import { findPost } from './view'

const COMMENTS_AN_HOUR = 60
const LONGEST = 500

declare module '../../core/calls' { interface Areas { comment: typeof commentAnswers } }
export const commentAnswers = area({
  ugcComments: get('/:id', listComments),
  ugcComment: post('/:id', writeComment),
})

/** The newest first: a page asks for fifty at most, and its reader looks for their own. What waits or was rejected is for its author. */
function listComments(call: Call<Paging>) {
  const { id: postId } = findPost(call, call.pathId())
  const asker = call.maybeMember
  const { list, ...page } = call.pageOf(comments, [{ postId }, or(eq(comments.status, 1), asker && eq(comments.memberId, asker.id))!], ['-createdAt', '-id'],
    comment => commentRecord(call.store, comment))
  return { ...page, comments: list }
}

function writeComment(call: Call<{ content: string; reply_to_member_id?: Id }>) {
  const { resident, store } = call
  const { id: postId } = findPost(call, call.pathId())
  const content = oneLine(call.text('content')) || refuse('请写下评论')
  if (content.length > LONGEST) refuse(`评论不能超过${LONGEST}字`)
  call.limitLogin('comments', COMMENTS_AN_HOUR)
  const comment = store.add(comments, { postId, memberId: resident.id, content, answersId: call.number('reply_to_member_id'), status: statusOf(content) })
  countComments(store, postId)
  return commentRecord(store, comment)
}

/** Brings the post's own counter up to date. */
export function countComments(store: Store, postId: number) {
  store.change(posts, postId, { commentCount: store.count(comments, { postId, status: 1 }) })
}
