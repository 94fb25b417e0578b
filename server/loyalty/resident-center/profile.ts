/** A resident's own profile, and what the town knows of them. */
import { sql } from 'drizzle-orm'
import { fenToYuan } from '../../../src/shared/format'
import { shopsCalled } from '../../catalog/shops/changes'
import { shops } from '../../catalog/shops/tables'
import { type Call, refuse } from '../../core/call'
import { oneLine } from '../../core/text'
import { DAY } from '../../core/town-time'
import { presentMember } from '../../identity/accounts/changes'
import { ownsShop } from '../../identity/accounts/owners'
import { comments, posts } from '../../messaging/community/tables'
import { footprints } from '../../sales/footprints/tables'
import { type Bought, boughtBy } from '../../sales/purchases/list'
import { cityNameOf, cityOf } from '../../tools/geography/regions'
import { districtAt } from '../../tools/geography/whereabouts'
import { dropPictures } from '../../tools/uploads/dropping'

const LONGEST_NAME = 20
const SHOWN_PURCHASES = 5
const SHOWN_ACTIVITIES = 10
const tagColors = ['#00A3C4', '#C25A00', '#6B4FD8']

export function showProfile(call: Call) {
  const { store, member } = call
  const { id, nickname, avatar, phone = '', lastPlace, createdAt } = member
  // However they paid: their footprints, their points and the assistant speak of the same sum.
  const bought = store.db.all<Bought>(sql`${boughtBy(id)} order by at desc`)
  const spent = bought.reduce((sum, { amount }) => sum + amount, 0)
  const been = store.all(footprints, { memberId: id }, { order: ['-visits', '-spent'] })
  const favourite = store.find(shops, been[0]?.shopId)
  const district = lastPlace && districtAt(store, lastPlace)
  return {
    member: {
      id, nickname, avatar, phone, city_code: district ? cityOf(district) : '', city_name: district ? cityNameOf(district) : '',
      member_days: Math.floor((Date.now() - Date.parse(createdAt)) / DAY) + 1,
    },
    stats: {
      total_visits: bought.length, total_spent: fenToYuan(spent), merchant_count: new Set(bought.map(({ shopId }) => shopId)).size,
      avg_amount: fenToYuan(bought.length ? spent / bought.length : 0),
    },
    favorite_merchant: favourite && { id: favourite.id, name: favourite.name, logo: favourite.logo, visit_count: been[0].visits },
    // What they go out for most.
    global_tags: [...new Set(been.flatMap(({ shopId }) => store.find(shops, shopId)?.categoryName ?? []))].slice(0, 3).map((name, index) => ({
      name: `爱${name}`, color: tagColors[index],
    })),
    recent_payments: bought.slice(0, SHOWN_PURCHASES).map(({ id, shopId, amount, at }) => {
      const shop = store.find(shops, shopId)
      return {
        id, business_id: shopId, business_name: shop?.name ?? '', business_logo: shop?.logo ?? '', business_type: shop?.type, amount: fenToYuan(amount), paid_at: at,
      }
    }),
  }
}

/** Changes what the call names. */
export function changeProfile(call: Call<{ avatar?: string; nickname?: string }>) {
  const { store, resident, backend } = call
  const avatar = call.picture('avatar')
  const nickname = oneLine(call.text('nickname'))
  if (!avatar && !nickname) refuse('昵称不能为空')
  if (nickname.length > LONGEST_NAME) refuse(`昵称不能超过${LONGEST_NAME}字`)
  refuseShopsName(call, nickname)
  presentMember(store, resident.id, { ...avatar && { avatar }, ...nickname && { nickname } })
  if (avatar) dropPictures(backend, [resident.avatar])
}

/** Their words stand under their name alone: nobody else speaks for a shop, or for the town. */
function refuseShopsName({ store, resident: { id: memberId } }: Call, nickname: string) {
  if (/官方|客服|管理员/.test(nickname)) refuse('昵称不能含“官方”“客服”“管理员”')
  const alike = shopsCalled(store, nickname)
  if (alike.length && !alike.some(({ id: shopId }) => ownsShop(store, memberId, shopId))) refuse('这是店铺的名字，请换一个昵称')
}

export function summarizeCommunity({ store, member: { id: memberId } }: Call) {
  const own = store.all(posts, { memberId, status: 1 }, { order: '-id' })
  const said = store.all(comments, { memberId, status: 1 }, { order: '-id' })
  const activities = [
    ...own.map(({ id, title, content, createdAt, likeCount, commentCount }) => ({
      type: 'post', id, content: title || content, created_at: createdAt, like_count: likeCount, comment_count: commentCount,
    })),
    ...said.map(({ postId, content, createdAt }) => ({ type: 'comment', id: postId, content, created_at: createdAt, like_count: 0, comment_count: 0 })),
  ]
  return {
    stats: { posts: own.length, likes: own.reduce((sum, { likeCount }) => sum + likeCount, 0), comments: said.length },
    activities: activities.sort((a, b) => b.created_at.localeCompare(a.created_at)).slice(0, SHOWN_ACTIVITIES),
  }
}
