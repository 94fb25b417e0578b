/** All that residents have themselves, as tables for the engine in `assistants/records`. */
import type { Source } from '../../../records/answer'
import type { Own } from '../shops'
import { account, points } from './account'
import { cards, cardUses, clubs } from './cards'
import { coupons } from './coupons'
import { letters, talks } from './letters'
import { posts, remarks, reviews } from './opinions'
import { orders } from './orders'
import { plans } from './plans'
import { cart, followed } from './shops'
import { spending } from './spending'
import { balance, wallet } from './wallet'

const all: ((asker: Own, question: string) => Source)[] = [spending, orders, coupons, cards, cardUses, clubs, wallet, balance, reviews, posts, remarks, talks, letters, followed, cart, points, plans, account]

/** "我去了几次安家茶" asks for all that they paid, however they did. */
const OF_CARDS = /[卡充存扣办刷用]/

export const tablesOf = (asker: Own, question: string): Source[] => all.filter(table => table !== cardUses || OF_CARDS.test(question)).map(table => table(asker, question))
