/** How far a resident has come in the town, by plain rules from what they did there. */
import type { MemberId } from '../../../src/types/numbers'
import { relations } from '../../catalog/relations/tables'
import type { Store } from '../../core/store'
import { dayOf } from '../../core/town-time'
import { comments, posts } from '../../messaging/community/tables'
import { reviews } from '../../messaging/reviews/tables'
import { footprints } from '../../sales/footprints/tables'

export const levels = [
  { name: '探索者', from: 0 }, { name: '新街坊', from: 200 }, { name: '老街坊', from: 600 }, { name: '城市达人', from: 1500 }, { name: '金桂居民', from: 4000 },
]

function deedsOf(store: Store, memberId: MemberId) {
  const been = store.all(footprints, { memberId })
  /** Talk costs nothing: a day of it counts once, however much they say. */
  const daysOf = (rows: { createdAt: string }[]) => new Set(rows.map(({ createdAt }) => dayOf(createdAt))).size
  const sum = (field: 'visits' | 'spent') => been.reduce((all, footprint) => all + footprint[field], 0)
  return {
    shops: been.length, visits: sum('visits'), yuan: Math.floor(sum('spent') / 100),
    posts: daysOf(store.all(posts, { memberId, status: 1 })), comments: daysOf(store.all(comments, { memberId, status: 1 })),
    reviews: daysOf(store.all(reviews, { memberId, published: true, rejected: null })),
    likes: store.count(relations, { memberId, kind: ['follow', 'like'] }),
    shares: daysOf(store.all(relations, { memberId, kind: 'share' }).map(({ at }) => ({ createdAt: at }))),
  }
}

/** One for each yuan, and some for what helps others. */
export function pointsOf(store: Store, memberId: MemberId): number {
  const { yuan, posts, comments, reviews, shares } = deedsOf(store, memberId)
  return yuan + 5 * posts + 2 * comments + 10 * reviews + 2 * shares
}

export function growthOf(store: Store, memberId: MemberId) {
  const points = pointsOf(store, memberId)
  const current = levels.findLast(({ from }) => points >= from)!
  const next = levels[levels.indexOf(current) + 1]
  const { shops, visits, yuan, posts, comments, reviews, likes, shares } = deedsOf(store, memberId)
  const score = (value: number, full: number) => Math.min(100, Math.round(value / full * 100))
  return {
    level: {
      current: { name: current.name }, next: next && { name: next.name }, points, target: next?.from ?? current.from,
      progress: next ? Math.floor(points / next.from * 100) : 100,
    },
    radar: {
      消费: score(yuan, 2000), 探店: score(shops, 12), 常客: score(visits, 40), 点评: score(reviews, 8), 社区: score(posts * 2 + comments, 20), 互动: score(likes + shares, 20),
    },
  }
}
