/** Where in the app a merchant does something, as the pages show it; what they don't show is said too. */
import type { Abilities } from '../ability'
import { appWays } from './app'
import { customerWays } from './customers'
import { explaining } from './explain'
import { goodsWays } from './goods'
import { helperWays } from './helpers'
import { moneyWays } from './money'
import { offerWays } from './offers'
import { orderWays } from './orders'
import { peopleWays } from './people'
import { shopWays } from './shop'

export const ways = { ...goodsWays, ...shopWays, ...orderWays, ...offerWays, ...moneyWays, ...customerWays, ...peopleWays, ...appWays, ...explaining, ...helperWays } satisfies Abilities
