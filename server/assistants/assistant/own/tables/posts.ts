/** What they told the town, and what they said to others there. */
import { members } from '../../../../identity/accounts/tables'
import { type Comment, comments, likes, type Post, posts as records, services } from '../../../../messaging/community/tables'
import { wordsIn } from '../../../../tools/hearing/words'
import { namedIn } from '../../../records/named'
import type { Named } from '../../../records/table'
import { dateText, type Own } from '../shops'
import { ownTable } from '../table'

const titleOf = ({ title, content }: Pick<Post, 'title' | 'content'>) => title || content.slice(0, 12)
const standing = { 1: '已经发出来了', 2: '还在审核，通过了别人才看得到', 3: '没通过', [-1]: '撤下来了' }

/** 爬山 stands in "约人爬潜山". */
const namedLoosely = (text: string, rows: Written[]) => wordsIn(text).filter(word => word.length === 2).flatMap((word): Named<Written>[] => {
  const found = rows.filter(post => new RegExp(Array.from(word).join('.')).test(titleOf(post)))
  return found.length ? [{ called: word, rows: found, at: text.indexOf(word) }] : []
})

/** A service that they offer is told like a post. */
type Written = Pick<Post, 'title' | 'content' | 'status' | 'rejectReason' | 'createdAt' | 'viewCount' | 'likeCount'> & { post?: Post; priceText: string }

function writtenBy({ store, member: { id: memberId } }: Own): Written[] {
  const posts = store.all(records, { memberId }).map(post => ({ ...post, post, priceText: post.extra?.selling_price ? `${post.extra.selling_price}元` : '' }))
  const offered = store.all(services, { memberId }).map(service => ({ ...service, content: service.description }))
  return [...posts, ...offered].sort((a, b) => b.createdAt.localeCompare(a.createdAt))
}

export function posts(asker: Own) {
  const { store, member } = asker
  const all = writtenBy(asker)
  const replies = ({ post }: Written) => post ? store.all(comments, { postId: post.id, status: 1 }, { order: '-id' }).filter(({ memberId }) => memberId !== member.id) : []
  const standingOf = ({ status, rejectReason }: Written) => `${standing[status]}${rejectReason ? `，原因是“${rejectReason}”` : ''}`
  const repliesTo = (own: Written) => {
    const told = replies(own).map(({ memberId, content }) => `${store.find(members, memberId)?.nickname ?? '一位街坊'}说“${content}”`)
    return own.status === 1 ? told.join('，') || '还没有人评论' : standingOf(own)
  }
  return ownTable<Written>('posts', {
    called: '帖子', unit: '条个', said: /帖子?|社区里?|便民服务|[那哪这]条|[发登贴][了过的]?布?的?|卖的?/, rows: () => all, at: ({ createdAt }) => createdAt, text: ({ title, content }) => `${title}${content}`,
    call: post => `“${titleOf(post)}”`, named: text => [namedIn(text, all, titleOf), namedLoosely(text, all)].find(({ length }) => length) ?? [],
    off: post => post.status === 1 ? undefined : standingOf(post),
    traits: [
      { said: /通过(?:了?审核)?的|过审的|(?<=没有?|未)(?:通过|过审)/, called: '通过审核', not: '还没通过审核', is: ({ status }) => status === 1 },
      { said: /(?:在|等)审核?/, called: '还在审核', is: ({ status }) => status === 2 }, { said: /二手|闲置/, called: '二手', isName: true, kind: 'kind', is: ({ post }) => post?.type === 6 },
    ],
    values: [
      { said: /看[过的了]?人?|浏览/, called: '看过的', unit: '人个位次', most: '看的人最多', least: '看的人最少', of: ({ viewCount }) => viewCount },
      { said: /赞(?![了过])/, called: '赞', unit: '个', most: '赞最多', least: '赞最少', of: ({ likeCount }) => likeCount },
      { said: /评论(?![了过])|留言|回复?/, called: '评论', unit: '条个', most: '评论最多', least: '评论最少', of: post => replies(post).length },
    ],
    whole: post => [`${dateText(post.createdAt)}发的“${post.content.replace(/。$/, '')}”`, post.priceText && `标价${post.priceText}`, `${post.viewCount}人看过`, repliesTo(post)].filter(Boolean).join('，'),
  })
}

/** "我评论了谁的帖子" */
export function remarks({ store, member }: Own) {
  const postOf = ({ postId }: Comment) => store.find(records, postId)
  return ownTable<Comment>('remarks', {
    called: '评论', unit: '条个', never: /(?:有|谁)[^，我]{0,4}(?:留言|评论|回复)/, said: /评论[了过]?|留言|回复|帖子?|社区里?/,
    rows: () => store.all(comments, { memberId: member.id }, { order: '-createdAt' }), at: ({ createdAt }) => createdAt, text: ({ content }) => content,
    call: one => { const post = postOf(one); return `${dateText(one.createdAt)}在“${post ? titleOf(post) : '一条帖子'}”下面说“${one.content}”` },
    who: one => postOf(one)?.memberId, nameOf: one => store.find(members, postOf(one)?.memberId ?? undefined)?.nickname ?? '一位街坊',
  })
}

/** "我赞过哪些帖子" */
export function liked({ store, member }: Own) {
  const all = store.all(likes, { memberId: member.id }, { order: '-id' })
  const titles = { post: (id: number) => store.find(records, id), service: (id: number) => store.find(services, id) }
  return ownTable<{ title: string; at: string }>('liked', {
    called: '点赞的帖子', unit: '条个', said: /点?赞[了过]的?|帖子?|社区里?/, at: ({ at }) => at, call: ({ title }) => `“${title}”`,
    rows: () => all.flatMap(({ kind, likedId, at }) => { const found = titles[kind](likedId); return found ? [{ title: found.title, at }] : [] }),
  })
}
