/** Of what a question asks that says several things at once. */
import type { Asked } from '../../question'
import { takings } from '../../takings'
import { goods } from '../goods'
import { members } from '../members'
import { unknownThing } from '../shelf'
import { comers, STRANGERS } from '../visits'
import { ofCardKinds, ofCards } from './cards'
import { ofClaims, ofCoupons } from './coupons'
import { ofGoods } from './goods'
import { ofMembers, tagsIn } from './members'
import { ofOrders } from './orders'
import { ofPayments } from './payments'
import { ofReviews } from './reviews'
import { tellSeveral } from './several'
import { ofStaff } from './staff'

const PEOPLE = /人|谁|哪[个位些几]|会员|客|几[个位]|有没有|名单/
/** Others are counted, sold or booked, or they ask what to do. */
const OTHERS = /(?:几|多少|哪)[张杯份笔单条款天月]|平均|最好|卖[得了]|商品|[款样约]|订(?!过)|[拿取]|券[^，,]{0,4}哪个|哪[个张种]券|充[^，,]{0,4}多|怎么|如何|各来|[男女]的|学生|年纪|年轻|老人|一[次回]就|得[勤多]一?些/

const tellPeople = (asked: Asked, ...alone: ('trait' | 'not')[]) => {
  const { member, said: { about, wants } } = asked
  // "没人用" asks for nobody.
  if (alone.length && !/会员(?!卡|折)|客|谁|(?<!没有?)人(?![用领来])|几[个位]/.test(about)) return tellPeople(asked)
  return member && ofMembers.named!(asked).length < 2 || !PEOPLE.test(about) || OTHERS.test(about) || wants.why ? undefined : tellSeveral({ ...ofMembers, alone }, asked)
}
/** Of what the shop doesn't have no sum of all is told. */
const tellGoods = (asked: Asked) => asked.said.wants.sum && !asked.goods && unknownThing(asked) ? undefined : tellSeveral(ofGoods, asked)
/** Who booked and stayed away is told with the time that is over; money that went back isn't in the app. */
const tellOrders = (asked: Asked) => /哪[个样款种][^，,]{0,4}[订定]得最[多少]/.test(asked.said.about) ? goods.bestGoods.answer(asked) : /没来|爽约|鸽子/.test(asked.said.about) && !asked.said.wants.sum || /退[了款]?(?:多少|.{0,3}钱)|退款/.test(asked.said.about) ? undefined : tellSeveral(ofOrders, asked)
const tellCards = (asked: Asked) => /充[^，,]{0,4}多/.test(asked.said.about) ? undefined : asked.said.limit && asked.said.about.includes('余额') ? tellSeveral(ofCards, asked) : tellPeople(asked, 'not') ?? tellSeveral(ofCardKinds, asked) ?? tellSeveral(ofCards, asked)
/** "昨天收了多少" wants the sum of all: single payments are meant where they are counted. */
const tellPayments = (asked: Asked) => /预[订定约]/.test(asked.said.about) ? tellOrders(asked) : /[笔单]/.test(asked.said.about) ? tellSeveral(ofPayments, asked) : undefined

/** What ends on days to come is told with what to do about it. */
const tellClaims = (asked: Asked) => /[过到]期/.test(asked.said.about) && asked.said.days.length ? undefined : tellSeveral(ofClaims, asked)

/** "谁拉的人最多" asks for one of the staff, "阿澄拉来的谁花得最多" for a customer. */
const tellStaff = (asked: Asked) => {
  const { about } = asked.said
  const isOfStaff = /(?:谁|哪[个位])[^，,]{0,8}[拉带招推][^来]/.test(about)
  return (isOfStaff ? undefined : tellPeople(asked)) ?? (/[拉带招推扫]/.test(about) ? tellSeveral(ofStaff, asked) : undefined)
}

/** By what a question wants; people may be told by any of these records. */
const subjects: Record<string, ((asked: Asked) => string | undefined) | undefined> = {
  goods: tellGoods, bestGoods: tellGoods, worstGoods: tellGoods, shelf: asked => tellGoods(asked) ?? tellSeveral({ ...ofGoods, alone: ['rank'] }, asked), stock: tellGoods, orders: tellOrders, cancelled: tellOrders, takings: tellPayments, biggest: tellPayments, memberCards: tellCards, cardsLow: tellCards,
  // "抹茶芋圆是不是比上个月少" compares what was sold of it.
  members: asked => tellPeople(asked, asked.said.days.length || tagsIn(asked).length ? 'trait' : 'not'), compare: asked => asked.goods && goods.goods.answer(asked),
  coupons: asked => (/单子|几[笔单]/.test(asked.said.about) ? tellSeveral(ofPayments, asked) : undefined) ?? tellPeople(asked, 'not') ?? tellSeveral(ofCoupons, asked) ?? tellClaims(asked),
  reviews: asked => tellPeople(asked) ?? tellSeveral(ofReviews, asked), staff: tellStaff, person: asked => tellStaff(asked) ?? (/[订约取拿]/.test(asked.said.about) ? tellOrders(asked) : undefined),
}

/** "除掉卖卡充值的，这个月卖了多少" is about neither. */
const isWithoutCards = ({ said: { without = '', counts, wants } }: Asked) => /卡|充/.test(without) && counts === 'money' && !wants.names

export function tellCrossed(name: string, asked: Asked): string | undefined {
  if (asked.said.wants.why) return undefined
  if (isWithoutCards(asked) && !(name in takings)) return takings[asked.said.wants.usual ? 'average' : 'takings'].answer(asked)
  // Who never joined is in no list of members.
  if (name in members && STRANGERS.test(asked.said.about)) return comers.visits.answer(asked.said.days.length ? asked : asked.but({ isEver: true }))
  return subjects[name]?.(asked) ?? (/几笔|哪一?笔|单子/.test(asked.said.about) ? tellPayments(asked) : undefined) ?? (name === 'person' && !asked.member ? undefined : tellPeople(asked))
}
