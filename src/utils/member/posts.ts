/** What a member does to posts and other things that residents publish. */
import type { TownPost } from '@/types/community'
import type { Id } from '@/types/id'
import { apiDelete, apiPost, recordPath } from '@/utils/api'
import { behaviorTracker } from '@/utils/behavior-tracker'
import { actingMemberId, authStore } from '@/utils/identity/auth'
import { askForLogin } from '@/utils/identity/login-step'
import { failureText, succeeded } from '@/utils/reply'
import { ui } from '@/utils/ui'

export interface Liked { is_liked: boolean; like_count: number }
type LikePath = `/api/ugc/like/${string}` | `/api/ugc-service/${string}/like` | `/api/ugc-job/${string}/like`

/** Likes that wait for the backend, by their path. */
const waiting = new Set<string>()

/** The mark changes at once, and back when the backend doesn't agree. Gives what it is now, or nothing when it stayed. */
export async function toggleLike(thing: Liked, path: LikePath): Promise<boolean | undefined> {
  if (!authStore.isMemberLoggedIn()) return void askForLogin()
  if (waiting.has(path)) return
  waiting.add(path)
  const { is_liked, like_count } = thing
  const mark = (liked: boolean) => Object.assign(thing, { is_liked: liked, like_count: Math.max(0, like_count + (liked ? 1 : -1)) })
  mark(!is_liked)
  try {
    const reply = await apiPost(path)
    if (!succeeded(reply)) throw reply
    mark(reply.data?.liked ?? !is_liked)
    return thing.is_liked
  } catch (cause) {
    Object.assign(thing, { is_liked, like_count })
    ui.showToast(failureText(cause, '操作失败'))
  } finally {
    waiting.delete(path)
  }
}

const postName = ({ title, content }: TownPost) => title || content.slice(0, 20)

export async function likePost(post: TownPost) {
  if (await toggleLike(post, recordPath('ugcLike', post.id))) behaviorTracker.like('post', post.id, postName(post))
}

/** Ids come as numbers and as texts. */
export const isMyPost = ({ member_id }: { member_id?: Id }) => member_id !== undefined && String(member_id) === String(actingMemberId())

/** For `useAction`. */
export const deletion = {
  ask: { title: '确认删除', content: '删除后不可恢复，确定删除吗？' },
  run: ({ id }: TownPost) => apiDelete(recordPath('ugcPost', id)),
  failure: '删除失败',
}
