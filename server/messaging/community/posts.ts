/** What residents tell the town and what they sell. */
import type { ShopId } from '../../../src/types/numbers'
import { ofOpenShops } from '../../catalog/shops/closed'
import { area, del, get, post, sameAs } from '../../core/area'
import { type Call, type Paging, refuse, type Switch, type Texts } from '../../core/call'
import { couponRecord, hasClaimed, openCouponsOf } from '../../promotion/coupons/record'
import { rowsIn } from '../../tools/geography/regions'
import { filled } from '../../tools/language-model/written'
import { authorOf, districtOf, linesIn, tagsIn } from './author'
import { forms } from './forms'
import { toggleLike } from './likes'
import { type PostExtras, promotionIn } from './promotions'
import { postRecord } from './record'
import { removePost } from './removal'
import { statusOf } from './review'
import { type Post, posts } from './tables'
import { findPost, isOwn, viewPost } from './view'
import { write } from './writer'

/** What the first feed shows: everything that has none of its own, and promotions. */
const talk: Post['type'][] = [1, 2, 5]
const asked: Post['type'][] = [1, 2, 3, 4, 6]
const SECONDHAND = 6
const MOST_PICTURES = 9

declare module '../../core/calls' { interface Areas { post: typeof postAnswers } }
export const postAnswers = area({
  ugcPosts: get(listPosts),
  ugcMyPosts: get(listOwnPosts),
  ugcPost: [post(publishPost), get('/:id', showPost), del('/:id', deletePost), post('/:id/like', toggleLike('post'))],
  ugcPostDetail: sameAs('ugcPost'),
  ugcLike: post('/:id', toggleLike('post')),
  ugcAiGenerate: post(writeForAuthor),
})

function listPosts(call: Call<{ post_type?: number; city_code?: string } & Paging>) {
  const type = asked.find(type => type === call.number('post_type'))
  return call.pageOf(posts, [{ status: 1, type: type ?? talk }, rowsIn(posts.districtCode, call.text('city_code')), ofOpenShops(posts.shopId)], ['-createdAt', '-id'],
    post => postRecord(call.store, post, call.maybeMember))
}

/** With what waits for review and what was rejected. */
function listOwnPosts(call: Call<Paging>) {
  const { store, member } = call
  const { list, ...page } = call.pageOf(posts, { memberId: member.id }, ['-createdAt', '-id'], post => postRecord(store, post, member))
  return { ...page, posts: list }
}

interface NewPost {
  title?: string
  content: string
  post_type?: number
  extra_data?: PostExtras
  images?: Texts
  tags?: Texts
  is_private?: Switch
  district_code?: string
  city_code?: string
  type?: string
  business_id?: ShopId | string
}

function publishPost(call: Call<NewPost>) {
  const author = authorOf(call)
  const title = call.text('title')
  const content = call.text('content') || refuse('请填写内容')
  const type = asked.find(type => type === call.number('post_type')) ?? 1
  const extra = call.field('extra_data')
  const form = call.with<PostExtras>(extra)
  const published = call.store.add(posts, {
    type,
    memberId: author.id,
    title,
    content,
    pictures: call.pictures('images').slice(0, MOST_PICTURES),
    tags: tagsIn(call, 'tags'),
    isPrivate: call.flag('is_private'),
    districtCode: districtOf(call, author),
    status: statusOf(title, content),
    extra: type === SECONDHAND ? linesIn(form, ['category', 'contact_phone', 'location'], ['original_price', 'selling_price']) : undefined,
    ...call.text('type') === 'promotion' && promotionIn(call, form),
  })
  return postRecord(call.store, published, author)
}

function showPost(call: Call) {
  const { store, maybeMember: asker } = call
  const post = viewPost(call, call.pathId())
  const coupon = post.shopId && openCouponsOf(store, post.shopId).find(coupon => !hasClaimed(store, coupon, asker))
  return { ...postRecord(store, post, asker), merchant_coupon: coupon ? couponRecord(store, coupon, asker) : undefined }
}

function deletePost(call: Call) {
  const post = findPost(call, call.pathId())
  if (!isOwn(post, call.member)) refuse('只能删除自己发布的内容', 403)
  removePost(call.backend, post.id)
}

function writeForAuthor(call: Call<{ description: string; type: string }>) {
  const said = call.text('description')
  const kind = call.text('type')
  const plain = write(kind, said) ?? refuse('不支持的类型')
  const { what, fields } = forms[kind]
  return { generated: { ...plain, ...filled(call, { facts: `他说：${said}`, wish: `替他写成${what}，用他自己的口气` }, fields) } }
}
