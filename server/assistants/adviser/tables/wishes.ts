/** Which tables a wish is about: what a sentence is like decides among those that understand it equally. */
import type { Heard } from '../../../tools/hearing/listener'

export const wishes = {
  takings: ['takings'], daily: ['takings'], monthly: ['takings'], average: ['takings'], channels: ['takings'], compare: ['takings'], judge: ['takings'], whatsNew: ['orders', 'takings'], busyTimes: ['takings', 'visits'], paid: ['takings'], biggest: ['takings'],
  goods: ['goods'], bestGoods: ['goods'], worstGoods: ['goods'], shelf: ['goods'], stock: ['goods'],
  members: ['members'], newMembers: ['members'], asleep: ['members'], onceOnly: ['members'], rhythm: ['members'], birthdays: ['members'], best: ['members'], person: ['members'], visits: ['visits'],
  memberCards: ['cards', 'cardMoves', 'cardsOffered', 'plans'], cardsLow: ['cards'], coupons: ['couponKinds', 'coupons', 'rules'], packets: ['packets', 'wallet'],
  orders: ['orders', 'due'], cancelled: ['orders'], reviews: ['reviews'], letters: ['letters', 'talks'], cruise: ['cruise', 'rules'], staff: ['staff', 'masters'], quota: ['quotas'], shopFacts: ['profile'], fading: ['members'],
} satisfies Record<string, string[]>
export type Recorded = keyof typeof wishes

/** Who asks of one person may ask of anything that they have. */
const HALF = 0.5

export const likelyOf = ({ wishes: heard }: Pick<Heard<string>, 'wishes'>) => (table: string): number =>
  heard.reduce((sum, { name, sure }) => (wishes as Record<string, string[]>)[name]?.includes(table) ? sum + sure * (name === 'person' ? HALF : 1) : sum, 0)
