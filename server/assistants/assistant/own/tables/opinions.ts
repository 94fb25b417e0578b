/** What they wrote: of shops, and for the town. */
import { monthDayText } from '../../../../../src/shared/format'
import { members } from '../../../../identity/accounts/tables'
import { type Comment, comments, type Post, posts as records } from '../../../../messaging/community/tables'
import { type Review, reviews as opinions } from '../../../../messaging/reviews/tables'
import { wordsIn } from '../../../../tools/hearing/words'
import { source } from '../../../records/answer'
import { namedIn } from '../../../records/named'
import { byShop, dateText, ever, type Own, shopName, shopsIn } from '../shops'

export function reviews(asker: Own) {
  const { store, member } = asker
  const all = store.all(opinions, { memberId: member.id }, { order: '-createdAt' })
  return source<Review>('reviews', {
    called: '评价', unit: '条个次', said: /评价|点评|店家|老板|评[了过分]|[写打给夸骂][了过的]?/, usual: ever, rows: () => all, at: ({ createdAt }) => createdAt, text: ({ content }) => content,
    who: ({ shopId }) => shopId, nameOf: ({ shopId }) => shopName(asker, shopId), people: shopsIn(asker, () => all.map(({ shopId }) => shopId)), call: ({ shopId, score }) => `${shopName(asker, shopId)}${score}分`,
    traits: [{ said: /回复?过|(?<=没[有]?)回|回了(?=几|多少|的|话)话?/, called: '店家回过', not: '店家没回', is: ({ replies }) => replies.length > 0 }],
    values: [{ said: /打?[几多少]分|几颗?星|[分星]/, called: '打了', unit: '分星', most: '分最高', least: '分最低', isEach: true, of: ({ score }) => score }],
    facts: [{ said: /怎么回的|回[复了我]+的?(?:是)?(?:什么|啥)?/, of: ({ replies }) => replies.length ? `店家回了“${replies.at(-1)!}”` : '店家还没回' }, { said: /写的?(?:了|是)?(?:些)?(?:什么|啥)/, of: ({ content }) => `写的是“${content}”` }],
    parts: [byShop(({ shopId }) => shopName(asker, shopId))],
  })
}

const titleOf = ({ title, content }: Post) => title || content.slice(0, 12)
const standing = { 1: '已经发出来了', 2: '还在审核，通过了别人才看得到', 3: '没通过' }

/** 爬山 stands in "约人爬潜山". */
const namedLoosely = (text: string, rows: Post[]) => wordsIn(text).filter(word => word.length === 2).flatMap(word => {
  const found = rows.filter(post => new RegExp(Array.from(word).join('.')).test(titleOf(post)))
  return found.length ? [{ called: word, rows: found, at: text.indexOf(word) }] : []
})

export function posts({ store, member }: Own) {
  const all = store.all(records, { memberId: member.id }, { order: '-createdAt' })
  const replies = ({ id }: Post) => store.all(comments, { postId: id, status: 1 }, { order: '-id' }).filter(({ memberId }) => memberId !== member.id)
  return source<Post>('posts', {
    called: '帖子', unit: '条个', said: /帖子?|社区里?|[发登贴][了过的]?|卖的?/, usual: ever, rows: () => all, at: ({ createdAt }) => createdAt, text: post => `${post.title}${post.content}`, call: post => `“${titleOf(post)}”`, named: text => [namedIn(text, all, titleOf), namedLoosely(text, all)].find(({ length }) => length) ?? [],
    traits: [
      { said: /通过(?:了?审核)?|过审|审核过了?/, called: '通过审核', not: '还没通过审核', is: ({ status }) => status === 1 }, { said: /(?:在|等)审核?/, called: '还在审核', is: ({ status }) => status === 2 },
    ],
    values: [
      { said: /看[过的了]?人?|浏览/, called: '看过的', unit: '人个位', most: '看的人最多', least: '看的人最少', of: ({ viewCount }) => viewCount }, { said: /赞/, called: '赞', unit: '个', most: '赞最多', least: '赞最少', of: ({ likeCount }) => likeCount },
      { said: /评论(?![了过])|留言|回复?/, called: '评论', unit: '条个', most: '评论最多', least: '评论最少', of: post => replies(post).length },
    ],
    facts: [
      { said: /为什么|怎么[^，]*(?:看不[到见]|没通过)|看不[到见]|不显示|原因/, of: ({ status, rejectReason }) => `${standing[status as 1]}${rejectReason ? `，原因是“${rejectReason}”` : ''}` },
      { said: /有?人[^，]{0,3}[回问评认][^，]?|谁[^，]{0,3}[回问评认][^，]?|[问说回]的?(?:是)?什么|谁[^，]*留过?言|留过?言|评论(?![了过])/, of: post => post.status !== 1 ? standing[post.status as 1] : replies(post).map(({ memberId, content }) => `${store.find(members, memberId)?.nickname ?? '一位街坊'}说“${content}”`).join('，') || '还没有人评论' },
      { said: /多少钱|标价|几块/, of: ({ extra }) => extra?.selling_price ? `标价${extra.selling_price}元` : '没写价钱' }, { said: /哪一?天|几号|什么时候/, of: ({ createdAt }) => `${monthDayText(createdAt)}发的` },
    ],
  })
}

/** "我评论了谁的帖子" */
export function remarks({ store, member }: Own) {
  const postOf = ({ postId }: Comment) => store.find(records, postId)
  return source<Comment>('remarks', {
    called: '评论', unit: '条个', said: /评论[了过]?|留言|回复|帖子?|社区里?/, usual: ever, rows: () => store.all(comments, { memberId: member.id }, { order: '-createdAt' }), at: ({ createdAt }) => createdAt, text: ({ content }) => content,
    call: one => { const post = postOf(one); return `${dateText(one.createdAt)}在“${post ? titleOf(post) : '一条帖子'}”下面说“${one.content}”` },
    who: one => postOf(one)?.memberId, nameOf: one => store.find(members, postOf(one)?.memberId ?? undefined)?.nickname ?? '一位街坊',
  })
}
