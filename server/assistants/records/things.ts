/** A thing that stands one way or another is told by what it has, not counted: "生日券开着没有，送多少". */
import { tellAim } from './aims'
import { chosen } from './chosen'
import { listed, withTold } from './phrases'
import type { Aim, Told, Understood } from './understood'

const FEW = 10

/** What is asked of each, in the order of the question; else all that is known. */
export function tellThings<Row>(one: Understood<Row>, some?: Row[]): Told<Row> {
  const { table, steps, aims: asks, whens: [when] } = one
  const own = steps.filter(({ trait }) => trait)
  const all = some ?? chosen({ ...one, steps: steps.filter(({ trait }) => !trait) }, when)
  const those = one.said.wants.last || /上次/.test(one.said.about) ? all.slice(0, 1) : all
  // "充值活动有哪些" asks for those that hold.
  // "分别是什么" wants every one, and which of them are off.
  const isAll = /分别|全部|所有/.test(one.said.about)
  const open = isAll || own.length || one.named.length || !table.off ? [] : those.filter(row => !table.off!(row))
  const rows = open.length ? open : those
  if (!rows.length) return { text: `${table.called}还没有。`, rows }
  const usual: Aim<Row>[] = asks.length || own.length ? asks : (table.facts ?? []).map((fact, at) => ({ at, fact }))
  const tellOne = (row: Row) => {
    const told = [
      ...own.map(({ trait, at }) => ({ at, text: trait!.is!(row) ? trait!.called : trait!.not ?? `没${trait!.called}` })),
      ...usual.filter(({ measure }) => !measure || measure.value).map(ask => ({ at: ask.at, text: tellAim(ask, row, when, true) })),
    ]
    const called = `${table.call(row)}${isAll && table.off?.(row) ? '（没开）' : ''}`
    const texts = [...new Set(told.sort((a, b) => a.at - b.at).map(({ text }) => text))]
    return withTold(called, texts.filter(text => called.endsWith(`${text}）`) || !called.includes(text.replace(/元$/, ''))).join('，'))
  }
  return { text: `${listed(rows.slice(0, FEW).map(tellOne), FEW).replaceAll('、', '；')}。`, rows }
}
