import { sql } from 'drizzle-orm'
import type { Store } from '../../core/store'
import { likes, posts, services } from './tables'

export default {
  /** A post held those who liked it, before they had a table of their own. */
  'likes of older posts': (store: Store) => {
    if (!store.keeps(posts, 'likes')) return
    store.db.run(sql`insert or ignore into ${likes} ("memberId", "kind", "likedId", "at") select value, 'post', posts.id, "createdAt" from ${posts}, json_each(posts.likes)`)
    store.db.run(sql`update ${posts} set "likeCount" = (select count(*) from ${likes} where kind = 'post' and "likedId" = posts.id)`)
  },
  /** A service stood at its writer's door. */
  'rough places of older services': (store: Store) => {
    store.db.run(sql`update ${services} set latitude = round(latitude, 2), longitude = round(longitude, 2)`)
  },
}
