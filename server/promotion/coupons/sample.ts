import { sql } from 'drizzle-orm'
import { moveMoney, outside, walletOf } from '../../billing/money/ledger'
import { daysAgo, inDays } from '../../core/sample/dates'
import type { NewRow, Store } from '../../core/store'
import { termsOf } from './record'
import { claims, coupons } from './tables'

type Row = NewRow<typeof coupons> & { id: number; endsInDays?: number }

const rows: Row[] = [
  { id: 1, shopId: 1, title: '奶茶见面券', kind: 1, value: 500, minSpend: 3000, total: 1000, validDays: 15 },
  { id: 2, shopId: 1, title: '奶茶红包', kind: 5, value: 200, total: 500, claimed: 214, endsInDays: 6 },
  { id: 3, shopId: 3, title: '火锅聚餐券', kind: 1, value: 2000, minSpend: 10000, total: 400, endsInDays: 20 },
  { id: 4, shopId: 5, title: '夜宵折扣券', kind: 2, value: 85, minSpend: 5000, total: 300, endsInDays: 4 },
  { id: 5, shopId: 6, title: '家宴代金券', kind: 3, value: 5000, minSpend: 20000, total: 200, endsInDays: 45 },
  { id: 6, shopId: 8, title: '蛋糕生日券', kind: 1, value: 1500, minSpend: 8800, total: 500, validDays: 30 },
  { id: 7, shopId: 7, title: '咖啡十张券包', kind: 1, value: 300, minSpend: 2000, total: 2000, batchSize: 10, validDays: 60 },
  { id: 8, shopId: 15, title: '买菜省心券', kind: 1, value: 600, minSpend: 3900, total: -1, perMember: 3, validDays: 7 },
  { id: 9, shopId: 15, title: '新米尝鲜红包', kind: 5, value: 300, total: 300, claimed: 98, endsInDays: 12 },
  { id: 10, shopId: 16, title: '鲜果折扣券', kind: 2, value: 90, total: 20, endsInDays: 9 },
  { id: 11, shopId: 23, title: '新客剪发券', kind: 3, value: 1000, total: 300, endsInDays: 30 },
  { id: 12, shopId: 25, title: '推拿舒缓券', kind: 1, value: 3000, minSpend: 15000, total: 200, endsInDays: 25 },
  { id: 13, shopId: 23, title: '烫发送旅行装护发素', kind: 4, value: 3900, total: -1, validDays: 90, plaza: false },
  { id: 14, shopId: 24, title: '手绘款送护甲油一支', kind: 4, value: 2900, total: -1, validDays: 90, plaza: false },
  { id: 15, shopId: 25, title: '全身推拿送艾草热敷贴', kind: 4, value: 1900, total: -1, validDays: 60, plaza: false },
  { id: 16, shopId: 31, title: '保洁首单券', kind: 1, value: 2000, minSpend: 9800, total: 500, endsInDays: 60 },
  { id: 17, shopId: 32, title: '空调清洗红包', kind: 5, value: 500, total: 200, claimed: 83, endsInDays: 3 },
  { id: 18, title: '新居民见面红包', kind: 5, value: 800, total: -1, claimed: 1206, validDays: 7 },
  { id: 19, title: '全城通用券', kind: 1, value: 800, minSpend: 5000, total: 5000, endsInDays: 14 },
  { id: 20, title: '随手一元红包', kind: 5, value: 100, total: -1, claimed: 3480, validDays: 1 },
  { id: 21, shopId: 9, title: '鸡汤暖胃券', kind: 1, value: 1000, minSpend: 6000, total: 300, endsInDays: -3 },
  { id: 22, shopId: 13, title: '过早红包', kind: 5, value: 150, total: 800, claimed: 402, endsInDays: 10 },
  { id: 23, shopId: 12, title: '江鲜尝鲜券', kind: 1, value: 4000, minSpend: 20000, total: 150, endsInDays: 5 },
  { id: 24, shopId: 19, title: '读书券', kind: 1, value: 1000, minSpend: 5900, total: 400, endsInDays: 40 },
  // What shops hand out themselves, beside what stands on the plaza.
  { id: 101, shopId: 1, title: '会员折扣券', kind: 2, value: 88, total: 200, validDays: 15, plaza: false },
  { id: 102, shopId: 1, title: '到店代金券', kind: 3, value: 1000, total: 1000, perMember: 3, validDays: 30, plaza: false },
  { id: 103, shopId: 1, title: '桂花冻免费加一份', kind: 4, value: 300, total: 200, validDays: 30, plaza: false },
  { id: 104, shopId: 1, title: '夏日第二杯', kind: 1, value: 800, minSpend: 4000, total: 300, perMember: 2, endsInDays: -90, plaza: false, active: false },
  { id: 105, shopId: 15, title: '会员日券', kind: 1, value: 1000, minSpend: 8000, total: 500, validDays: 30, plaza: false },
  { id: 106, shopId: 25, title: '老客回访券', kind: 1, value: 2000, minSpend: 12000, total: 100, validDays: 60, plaza: false },
]

/** What the sample resident claimed before today. */
const held: NewRow<typeof claims>[] = [
  { couponId: 18, memberId: 1, code: 'Q60351827490', claimedAt: daysAgo(40), usedAt: daysAgo(40) },
  // Used with a payment of their own past.
  { couponId: 1, memberId: 1, code: 'Q71820465337', claimedAt: daysAgo(20), validUntil: daysAgo(5) },
  { couponId: 11, memberId: 1, code: 'Q29047183660', claimedAt: daysAgo(3), validUntil: inDays(30) },
  { couponId: 21, memberId: 1, code: 'Q45619002771', claimedAt: daysAgo(9), validUntil: inDays(-3) },
]

export default function fill(store: Store) {
  for (const { endsInDays, ...row } of rows) {
    const createdAt = daysAgo(20 + row.id)
    store.add(coupons, { ...row, createdAt, ...endsInDays !== undefined && { validFrom: createdAt, validUntil: inDays(endsInDays) } })
  }
  for (const claim of held) store.add(claims, { ...claim, terms: termsOf(store.find(coupons, claim.couponId)!) })
  moveMoney(store, { from: outside, to: walletOf('member', 1), amount: 800, reason: 'redpacket', note: '新居民见面红包', referenceId: 18, at: daysAgo(40) })
}

/** Each counter tells what is in residents' hands. Of red packets it tells how much of the campaign's money has gone. */
export function countClaims(store: Store) {
  store.db.run(sql`update ${coupons} set "claimed" = (select count(*) from ${claims} where ${claims.couponId} = ${coupons.id}) where ${coupons.kind} <> 5`)
}
