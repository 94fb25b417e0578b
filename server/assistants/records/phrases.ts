/** Parts of sentences that all answers have. */
import type { Understood } from './understood'
import { type When, whenText } from './when'

const MANY = 10
export const listed = (all: string[], most = MANY): string => `${all.slice(0, most).join('、')}${all.length > most ? '等' : ''}`

/** 上周用过券的会员 */
export function headOf<Row>({ table, steps, named = [] }: Pick<Understood<Row>, 'table' | 'steps'> & Partial<Pick<Understood<Row>, 'named'>>, when?: When, called?: string): string {
  const names = steps.filter(({ trait, isNot }) => trait?.isName && !isNot)
  const except = steps.filter(({ isExcept }) => isExcept).map(({ what }) => `${what}，`).join('')
  const those = named.map(({ rows, called }) => rows.length > 1 || !table.call(rows[0]).includes(called) ? called : table.call(rows[0]))
  const whats = [...steps.filter(step => !names.includes(step) && !step.isExcept).map(({ what }) => what)].filter(Boolean).join('、')
  // "储值卡和次卡" are of one kind, "储值卡充值" are not.
  const isOfKinds = new Set(names.map(({ trait }) => trait!.kind)).size > 1
  const own = called ?? ([...those, ...names.map(({ what }) => what)].join(isOfKinds ? '' : '和') || (whats ? table.called : table.alone ?? table.called))
  return `${except}${when ? whenText(when) : ''}${whats && `${whats}${own && !whats.endsWith('的') ? '的' : ''}`}${own}`
}

/** 上周券一张也没有, 上周没花钱 */
export const noneOf = <Row>(one: Pick<Understood<Row>, 'table' | 'steps'>, when?: When): string => one.table.none ? `${headOf(one, when, '')}${one.table.none}` : `${headOf(one, when)}一${one.table.unit[0]}也没有`

/** What is said first where they ask for a yes or no. */
export const yes = ({ said: { wants, about } }: Pick<Understood<never>, 'said'>, isSo: boolean, [is, isNot] = ['有', '没有']) => wants.yesNo && !about.includes('够') ? `${isSo ? is : isNot}，` : ''
