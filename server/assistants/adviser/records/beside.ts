/** Things that are set beside each other by one figure: which has more and by how much, or what they make together. */
import type { Asked } from '../question'

export interface Thing { name: string; value: number; /** What else is asked of each. */ more?: string }

export function tellBeside({ said: { about, wants } }: Pick<Asked, 'said'>, things: Thing[], tell: (value: number) => string): string {
  const list = things.map(({ name, value, more }) => `${name}${tell(value)}${more ? `（${more}）` : ''}`).join('，')
  if (wants.sum) return `一共${tell(things.reduce((sum, { value }) => sum + value, 0))}：${list}。`
  const [first, second] = things
  if (/几倍|多少倍/.test(about) && second.value) return `${Math.round(first.value / second.value * 10) / 10}倍：${list}。`
  const isLeast = /哪.*[少差低]|最[少差低]/.test(about.replace(/多少/g, ''))
  const [best, next] = things.toSorted((a, b) => (b.value - a.value) * (isLeast ? -1 : 1))
  if (best.value === next.value && things.length === 2) return `一样多：${list}。`
  const change = tell(Math.abs(best.value - next.value))
  // "珍珠奶茶比柠檬茶多几杯" asks of the first that they name.
  if (things.length === 2 && wants.comparison && !/哪|谁/.test(about)) return `${first.name}${first.value > second.value ? '多' : '少'}${change}：${list}。`
  return `${best.name}${things.length > 2 ? '最' : ''}${isLeast ? '少' : '多'}${wants.difference || things.length === 2 ? `，${isLeast ? '少' : '多'}${change}` : ''}：${list}。`
}
