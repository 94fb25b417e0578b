/** All that residents have themselves, as tables for the engine in `assistants/records`. Of two that understand as much the first answers. */
import { keptWith } from '../../../../core/kept-with'
import type { Source } from '../../../records/source'
import type { Own } from '../shops'
import { account, points } from './account'
import { cards, cardUses } from './cards'
import { cart } from './cart'
import { clubs } from './clubs'
import { coupons, unclaimed } from './coupons'
import { followed } from './followed'
import { invitation, invited } from './invites'
import { letters, talks } from './letters'
import { orders } from './orders'
import { plans } from './plans'
import { liked, posts, remarks } from './posts'
import { reviews } from './reviews'
import { spending } from './spending'
import { balance, wallet } from './wallet'

const all: ((asker: Own, question: string) => Source)[] = [
  account, spending, orders, coupons, unclaimed, cards, plans, cardUses, clubs, balance, wallet, reviews, posts, remarks, liked, talks, letters, followed, cart, points, invitation, invited,
]

/** One question is asked of them several times. */
const keep = keptWith<Source[]>()

export const tablesOf = (asker: Own, question: string): Source[] =>
  keep(asker, question, () => all.map(table => table(asker, question)))
