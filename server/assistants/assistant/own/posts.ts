/** What a resident has put into the community: whether others see it, and why not. */
import { monthDayText } from '../../../../src/shared/format'
import { members } from '../../../identity/accounts/tables'
import { comments, type Post, posts } from '../../../messaging/community/tables'
import type { Question } from '../abilities/ability'
import type { Answer } from '../answer'
import { opens, opensPost } from '../tell/suggestions'
import type { Own } from './shops'

const myPosts = opens('我的帖子', '/pages/community/community?tab=mine')
const ASKS = /几条|哪一?天|几号|什么时候|多少钱|[点个]赞|评论|留言|有?人回|回复|通过|过审|审核|看不到|看不见|没人看|不显示|发出去了[吗没]|几个赞|多少赞|多少人看/
const THEIRS = /给我的|我(?:的|在社区)?(?:发|写|卖|那|登|贴)|我[^ ]{0,6}帖/

/**
 * Any status but 2 and 3 is told as visible, with its figures. The caller supplies the comment
 * count, which covers only comments of status 1.
 */
function stateOf({ status, rejectReason, likeCount, viewCount, createdAt, extra }: Post, commentCount: number): string {
  if (status === 2) return '还在审核，通过了别人才看得到，一般过一会儿就好'
  if (status === 3) return `没通过：${rejectReason ?? '没写原因'}。改好再发一次就行`
  return `${monthDayText(createdAt)}发的，${viewCount}人看过，${likeCount}个赞，${commentCount}条评论${extra?.selling_price ? `，标价${extra.selling_price}元` : ''}`
}

/** "我评论了谁的帖子" */
function tellMyComments({ store, member }: Own): Answer {
  // The limit applies before posts are looked up, so a comment whose post is no longer found
  // shortens the list and no older one fills the gap.
  const all = store.all(comments, { memberId: member.id }, { order: '-id', limit: FEW }).flatMap(({ postId, content }) => {
    const post = store.find(posts, postId)
    return post ? [{ post, content }] : []
  })
  return { text: all.length ? `你最近评论的是${all.map(({ post, content }) => `“${titleOf(post)}”：“${content}”`).join('；')}。` : '你还没有评论过帖子。', suggestions: all.map(({ post }) => opensPost(titleOf(post), post)) }
}

/**
 * Both constants stand below `tellMyComments`, which uses them; that works because it runs only
 * once the module has loaded.
 */
const FEW = 3
const titleOf = ({ title, content }: Post) => title || content.slice(0, 12)

/** What others wrote below it. */
function repliesTo({ store, member }: Own, postId: number): string {
  // Their own comments are left out, so a post where only they wrote is told as having none.
  const replies = store.all(comments, { postId, status: 1 }, { order: '-id' }).filter(({ memberId }) => memberId !== member.id)
  const told = replies.slice(0, FEW).map(({ memberId, content }) => `${store.find(members, memberId)?.nickname ?? '一位街坊'}说“${content}”`)
  return replies.length ? `有，${told.join('；')}。` : '还没有人评论。'
}

/** Nothing where they don't ask how one of theirs stands. */
export function tellMyPosts(asker: Own, { words }: Question): Answer | undefined {
  const { store, member } = asker
  // "我评论过谁的帖子" is about comments they wrote. "我发的帖子有人评论了吗" fits the first pattern as well, and the
  // second keeps it with their posts.
  if (/我[^ ]*(?:评论|回复)[了过]/.test(words) && !/我[发写][^ ]*帖/.test(words)) return tellMyComments(asker)
  if (!ASKS.test(words) || !THEIRS.test(words) && !/帖/.test(words)) return undefined
  // What remains once the common words are gone, as single distinct characters. "我卖的自行车有人回复吗"
  // leaves 卖, 自, 行, 车, and a post titled "转让自行车" weighs 3.
  const signs = [...new Set(words.replace(/帖子|有?[谁人]|回复|评论|留言|审核|通过|怎么|别人|为什么|看不到|[我的了吗没有发写那这个条个都在不]/g, ''))]
  // The content is searched only where there is no title. Spaces are no signs, hence the `trim`.
  const all = store.all(posts, { memberId: member.id }, { order: '-id' }).map(post => ({ post, weight: signs.filter(sign => sign.trim() && (post.title || post.content).includes(sign)).length }))
  if (/几条|多少条/.test(words)) return { text: `${all.length}条：${all.map(({ post }) => `“${titleOf(post)}”${post.status === 2 ? '（审核中）' : post.status === 3 ? '（没通过）' : ''}`).join('、')}。`, suggestions: [myPosts] }
  // Sorting a copy is stable, so equal weights keep the newest first, and `all` stays in its order
  // for the searches below.
  const [best] = all.toSorted((a, b) => b.weight - a.weight)
  const waiting = all.find(({ post }) => post.status === 2 || post.status === 3)
  const isOfReplies = /人回|回复|评论|留言/.test(words)
  // A post that shares characters with the question wins. Failing that, questions about replies,
  // likes or views take the newest visible post, and anything still open takes the newest that is
  // waiting or was turned down.
  const post = best?.weight ? best.post : (isOfReplies || /几个赞|多少赞|[点个]赞|人看/.test(words) ? all.find(({ post }) => post.status === 1) : undefined)?.post ?? waiting?.post
  if (!post) return undefined
  // Counts by the same status as `repliesTo`, but includes their own comments, so the figure can
  // exceed the replies told.
  const state = stateOf(post, store.count(comments, { postId: post.id, status: 1 }))
  return { text: `${isOfReplies && post.status === 1 ? repliesTo(asker, post.id) : ''}${state}。说的是你发的“${titleOf(post)}”。`, suggestions: [myPosts, ...post.status === 1 ? [opensPost('看这条', post)] : []] }
}
