/** Everything that the backend answers, one file an area. */
import { accounts } from './accounts'
import { appService } from './app-service'
import { assistant } from './assistant'
import { bookings } from './bookings'
import { cards } from './cards'
import { community } from './community'
import { contracts } from './contracts'
import { coupons } from './coupons'
import { districts } from './districts'
import { invites } from './invites'
import { messages } from './messages'
import { notices } from './notices'
import { offers } from './offers'
import { places } from './places'
import { products } from './products'
import { readAloud } from './read-aloud'
import { relations } from './relations'
import { reviews } from './reviews'
import { shops } from './shops'
import { speech } from './speech'
import { uploads } from './uploads'

/**
 * Gathers the separately written areas of the backend into one array, so that code which needs
 * them all can take them together instead of naming each. An area joins by being imported above
 * and also entered here: the import alone does not put it in the array.
 */
export const areas = [
  accounts,
  appService,
  bookings,
  assistant,
  cards,
  community,
  contracts,
  coupons,
  districts,
  invites,
  messages,
  notices,
  offers,
  places,
  products,
  readAloud,
  relations,
  reviews,
  shops,
  speech,
  uploads,
]
