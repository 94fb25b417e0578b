/** What a shop tells the town: within its monthly quota, and always after a review. */
import { and, gte } from 'drizzle-orm'
import type { ShopId } from '../../../src/types/numbers'
import { useAi, whySpent } from '../../billing/ai-usage/quota'
import { type Shop, shops } from '../../catalog/shops/tables'
import { area, get, post } from '../../core/area'
import { type MerchantCall, type Paging, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { dayOf, monthOf, startOf } from '../../core/town-time'
import { merchants } from '../../identity/accounts/tables'
import { tagsIn } from './author'
import { postRecord } from './record'
import { writeForShop } from './shop-writer'
import { posts } from './tables'

const MONTHLY_POSTS = 30
const WAITING = 2
const TAKEN_BACK = -1

declare module '../../core/calls' { interface Areas { shopPost: typeof shopPostAnswers } }
export const shopPostAnswers = area({
  merchantPostsQuota: get((call: MerchantCall) => quotaOf(call.store, call.ownShop)),
  merchantPostsMine: get(listShopPosts),
  merchantPostsGenerate: post((call: MerchantCall<{ business_id?: ShopId | string; keywords?: string[]; topic?: string }>) => {
    const shop = writingShop(call)
    if (!quotaOf(call.store, shop).canPost) refuse('本月配额已用完')
    const spent = whySpent(call.store, shop.id, 'post')
    if (spent) refuse(spent)
    const written = writeForShop(call, shop, call.texts('keywords'), call.text('topic'))
    useAi(call.store, shop.id, 'post', `写好了《${written.title}》`)
    return written
  }),
  merchantPostsPublish: post(publish),
}, {
  'DELETE /api/merchant-posts/:id': takeBack,
})

/** A shop writes by its own login; phones with an earlier app send the resident who is linked to it. */
function writingShop(call: MerchantCall<{ business_id?: ShopId | string }>): Shop {
  if (call.caller?.kind !== 'member') return call.ownShop
  const shopId = call.number('business_id')
  const merchant = call.store.first(merchants, { memberId: call.member.id, ...shopId && { shopId } })
  return call.store.find(shops, merchant?.shopId) ?? refuse('当前登录的会员不属于该商家，请用商家账号登录', 403)
}

/** A post that was taken back stays counted. */
function quotaOf(store: Store, { id: shopId }: Shop) {
  const monthBegan = startOf(monthOf(dayOf()))
  const used = store.count(posts, [{ shopId, type: 1 }, and(gte(posts.createdAt, monthBegan))!])
  const remaining = Math.max(0, MONTHLY_POSTS - used)
  return { used, limit: MONTHLY_POSTS, remaining, canPost: remaining > 0 }
}

function listShopPosts(call: MerchantCall<{ status?: number | string } & Paging>) {
  const { store, ownShop: shop } = call
  const status = ([1, 2, 3] as const).filter(status => !call.number('status') || status === call.number('status'))
  const page = call.pageOf(posts, { shopId: shop.id, type: 1, status }, ['-createdAt', '-id'], post => postRecord(store, post))
  return { ...page, totalPages: Math.ceil(page.total / call.part().limit) }
}

function publish(call: MerchantCall<{ business_id?: ShopId | string; title?: string; content: string; tags?: string[]; post_type?: number; source?: string }>) {
  const shop = writingShop(call)
  if (!quotaOf(call.store, shop).canPost) refuse('本月配额已用完')
  const published = call.store.add(posts, {
    type: 1,
    shopId: shop.id,
    title: call.text('title'),
    content: call.text('content') || refuse('内容不能为空'),
    tags: tagsIn(call, 'tags'),
    districtCode: shop.districtCode,
    status: WAITING,
  })
  return postRecord(call.store, published)
}

function takeBack(call: MerchantCall<{ business_id?: ShopId | string }>) {
  const shop = writingShop(call)
  const post = call.store.first(posts, { id: call.pathId(), shopId: shop.id, status: [2, 3] }) ?? refuse('只能删除未通过审核的帖子')
  call.store.change(posts, post.id, { status: TAKEN_BACK, title: '', content: '', tags: [] })
}
