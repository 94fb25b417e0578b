/** Where in the app a merchant does something, as the pages show it; what they don't show is said too. */
import { appWays } from './app'
import { customerWays } from './customers'
import { goodsWays } from './goods'
import { moneyWays } from './money'
import { offerWays } from './offers'
import { peopleWays } from './people'
import { shopWays } from './shop'

export const ways = { ...goodsWays, ...shopWays, ...offerWays, ...moneyWays, ...customerWays, ...peopleWays, ...appWays }
