/** Which of their records somebody asks for, by the questions that were taught: an answer that stands as "= {我的券}" is told by those. */
import { answersOf, type Lesson, writtenFor } from '../../../tools/hearing/lessons'
import { Listener } from '../../../tools/hearing/listener'

export const tables = {
  我的订单: ['orders'], 我的券: ['coupons', 'unclaimed'], 我的卡: ['cards', 'plans', 'clubs'], 我的零钱: ['balance', 'wallet'], 我的积分: ['points'], 我的消费: ['spending'],
  我的评价: ['reviews'], 我的帖子: ['posts', 'remarks', 'liked'], 我的消息: ['talks', 'letters'], 我关注的店: ['followed'], 我的购物车: ['cart'], 我推荐的人: ['invitation', 'invited'], 我的账号: ['account'],
}
export type Kind = keyof typeof tables
export const kinds = Object.keys(tables) as Kind[]

/** Whatever no record holds. */
const ELSE = ''

const lessons = (): Lesson[] => {
  const told = writtenFor('residents')
  return answersOf('residents').map((lesson, at) => ({ ...lesson, wish: kinds.find(kind => told[at].text === `{${kind}}`) ?? ELSE, least: 0 }))
}

export const records = new Listener<Kind | typeof ELSE>('residents', undefined, 'residents-records', lessons)

/** So sure it must be that a record holds it. */
const SURE = 0.5

export function recordsAsked(text: string): Kind | undefined {
  const [{ name, sure }] = records.hear(text).wishes
  return name !== ELSE && sure >= SURE ? name : undefined
}
