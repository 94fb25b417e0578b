/** What the assistant knows: everything that anybody may see, but for posts whose author said no. */
import { posts, services, type Post, type ServicePost } from '../community/tables'
import { products, type Product } from '../products/tables'
import { shops, type Shop } from '../shops/tables'
import type { Store } from '../store'

export interface Town { shops: Shop[]; products: Product[]; services: ServicePost[]; posts: Post[] }

export const townOf = (store: Store): Town =>
  ({ shops: store.all(shops), products: store.all(products, { onSale: true }), services: store.all(services, { status: 1 }), posts: store.all(posts, { status: 1, isPrivate: false }) })
