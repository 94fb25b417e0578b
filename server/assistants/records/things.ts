/** A thing that stands one way or another is told by what it has, not counted: "生日券开着没有，送多少". */
import { tellAim } from './aims'
import { chosen } from './chosen'
import { listed, withTold } from './phrases'
import type { Aim, Told, Understood } from './understood'

const FEW = 10

/** What is asked of each, in the order of the question; else all that is known. */
export function tellThings<Row>(one: Understood<Row>, some?: Row[]): Told<Row> {
  const { table, aims: asks, whens: [when] } = one
  const all = some ?? chosen(one, when)
  const those = one.said.wants.last || /上次/.test(one.said.about) ? all.slice(0, 1) : all
  // "充值活动有哪些" asks for those that hold.
  // "分别是什么" wants every one, and which of them are off.
  const isAll = /分别|全部|所有/.test(one.said.about)
  const open = isAll || one.named.length || !table.off ? [] : those.filter(row => !table.off!(row))
  const rows = open.length ? open : those
  if (!rows.length) return { text: `${table.called}还没有。`, rows }
  const facts = table.whole ? [{ said: table.said, of: table.whole }] : table.facts ?? []
  const usual: Aim<Row>[] = !table.whole && asks.length ? asks : facts.map((fact, at) => ({ at, fact }))
  const tellOne = (row: Row) => {
    const told = usual.filter(({ measure }) => !measure || measure.value).toSorted((a, b) => a.at - b.at)
    const called = `${table.call(row)}${isAll && table.off?.(row) ? '（没开）' : ''}`
    const texts = [...new Set(told.map(ask => tellAim(ask, row, when, true)))]
    return withTold(called, texts.filter(text => called.endsWith(`${text}）`) || !called.includes(text.replace(/元$/, ''))).join('，'))
  }
  return { text: `${listed(rows.slice(0, FEW).map(tellOne), FEW).replaceAll('、', '；')}。`, rows }
}
