/** What the shop's records answer: each ability under its name. */
import type { Records } from '../ability'
import { states } from '../states'
import { takings } from '../takings'
import { memberCards } from './cards'
import { offers } from './coupons'
import { goods } from './goods'
import { mail } from './letters'
import { members } from './members'
import { bookings } from './orders'
import { bill } from './payments'
import { opinions } from './reviews'
import { standing } from './shop'
import { team } from './staff'

/**
 * Joins the abilities of the imported topics into one flat object; where two topics use the same
 * name, the later spread silently replaces the earlier, so a new ability needs a name of its own.
 */
export const records = { ...takings, ...bill, ...members, ...memberCards, ...goods, ...offers, ...bookings, ...opinions, ...mail, ...standing, ...states, ...team } satisfies Records
