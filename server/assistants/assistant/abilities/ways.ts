/** Where in the app a resident does something, as the pages show it; what they don't show is said too. */
import { accountWays } from './ways/account'
import { communityWays } from './ways/community'
import { moneyWays } from './ways/money'
import { orderWays } from './ways/orders'
import { phoneWays } from './ways/phone'

export const ways = { ...accountWays, ...communityWays, ...moneyWays, ...orderWays, ...phoneWays }
