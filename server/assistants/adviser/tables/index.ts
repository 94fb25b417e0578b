/** All that the shop has records of, as tables for the engine in `assistants/records`. */
import type { Source } from '../../records/source'
import { once } from '../once'
import { advertising, application, bills, links, owed, plans, quotas } from './bought'
import { cardsHeld, cardsOffered, cardUses } from './cards'
import { couponKinds, couponsHeld } from './coupons'
import { goods } from './goods'
import { letters, operatorLetters, talks } from './letters'
import { leavers, members } from './members'
import { dueOrders, orders, writtenOff } from './orders'
import { aiPackets, packets, posts, tags, wallet } from './put-out'
import { reviews } from './reviews'
import { cruise, plansToFill, profile, sendingRules, voice, welcome } from './settings'
import { masters, referrals, sentOut, staff } from './staff'
import { takings } from './takings'
import { visits } from './visits'
import type { Whose } from './whose'
import { actions, advised, knowledge, scripts, searchProfile } from './written'

const all: ((whose: Whose, question: string) => Source)[] = [
  takings, goods, members, leavers, visits, writtenOff, dueOrders, orders, couponKinds, couponsHeld, cardsHeld, cardsOffered, cardUses,
  staff, masters, sentOut, referrals, reviews, talks, letters, operatorLetters,
  packets, wallet, tags, posts, welcome, sendingRules, plansToFill, profile, voice, quotas, plans, application, links,
  cruise, aiPackets, owed, bills, advertising, knowledge, scripts, searchProfile, advised, actions,
]

export const tablesOf = once((store, shop, question: string): Source[] => all.map(table => table({ store, shop }, question)))
