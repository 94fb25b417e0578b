/** Everything that the backend answers, one file an area. */
import { accounts } from './accounts'
import { appService } from './app-service'
import { community } from './community'
import { coupons } from './coupons'
import { districts } from './districts'
import { offers } from './offers'
import { products } from './products'
import { shops } from './shops'

export const areas = [accounts, appService, community, coupons, districts, offers, products, shops]
