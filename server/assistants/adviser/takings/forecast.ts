/** What a month or a year may come to, at the speed of the last weeks. */
import { dayAfter, dayOf, monthOf, weekOf } from '../../../core/town-time'
import { shopFigures } from '../../../sales/figures'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { endOfMonth, type Period, periodsIn } from '../../../tools/hearing/period'
import { type Abilities, type Asked, money } from '../ability'
import { festivalIn } from '../advice/festivals'
import { daysOf } from './days'
import { judgeDay, prepare, tellUsual } from './usual'

const LATELY = 30
const rounded = (fen: number) => money(Math.round(fen / 10_000) * 10_000)

/** The month, unless he speaks of the year. */
function spanOf(question: string): Period {
  const today = dayOf()
  if (/[这本]个?(?:周|星期|礼拜)/.test(question)) return { name: '本周', from: weekOf(today), to: dayAfter(weekOf(today), 6) }
  return /年底|全年|一年|今年|年终/.test(question) ? { name: '今年', from: `${today.slice(0, 4)}-01-01`, to: `${today.slice(0, 4)}-12-31` } : { name: '本月', from: monthOf(today), to: endOfMonth(today) }
}

/** The sum that he hopes for: his own, or the last month's. */
function goalIn({ store, shop, question }: Asked): number {
  const named = Math.max(0, ...(question.match(new RegExp(NUMBER, 'g')) ?? []).map(numberOf)) * 100
  if (named || !/[超赶离]过?.{0,2}上个?月/.test(question)) return named
  const [last] = periodsIn('上个月')
  return shopFigures(store, shop.id, last.from, last.to, { byDay: false }).takings
}

function foresee(asked: Asked): string {
  const { store, shop, question } = asked
  if (festivalIn(question) && !/[前底]/.test(question)) return prepare(asked)
  const today = dayOf()
  const sumOf = (from: string, to: string) => shopFigures(store, shop.id, from, to, { byDay: false }).takings
  const daily = sumOf(dayAfter(today, -LATELY), dayAfter(today, -1)) / LATELY
  const speed = `近${LATELY}天平均每天${money(Math.round(daily))}`
  const cost = /[赚挣落存攒]|利润|房租/.test(question) ? '这是收款，房租、材料和人工没有减，成本我不知道。' : ''
  const goal = goalIn(asked)
  if (/目标/.test(question) && !goal && !/定/.test(question)) return '目标是多少？说个数我就能算，比如“这个月能到一万吗”。'
  if (goal && /一天|每天/.test(question) && !/[才到]/.test(question)) return judgeDay(asked, goal / 100)
  const [next] = periodsIn(question.replace(/一下/g, '')).filter(({ from }) => from > today)
  if (next && next.from === next.to) return `${next.name}：${tellUsual({ store, shop, question }, next)}过节和天气会让它变。`
  if (/今[天日晚]/.test(question)) {
    const [sum, usually] = [sumOf(today, today), tellUsual({ store, shop, question }, { from: today })]
    return `${goal < 10_000 ? '' : sum >= goal ? '到了，' : `还差${money(goal - sum)}，`}今天到现在收款${money(sum)}；${usually}`
  }
  if (next || /(?<!一)下个?月|明年/.test(question)) {
    const days = next ? daysOf(next) : question.includes('明年') ? 365 : 30
    return `${speed}。照这个速度，${next?.name ?? (days > 30 ? '明年' : '下个月')}大约${rounded(daily * days)}；过节和天气会让它变。${cost}`
  }
  if (goal && /多久|什么时候|几天|哪天/.test(question)) return daily ? `${speed}，照这个速度收${money(goal)}要${Math.ceil(goal / daily)}天。` : `近${LATELY}天没有收款，算不出要多久。`
  const { name, from, to } = spanOf(question)
  const sofar = sumOf(from, today)
  const left = daysOf({ from: today, to }) - 1
  const expected = sofar + daily * left
  const end = { 今年: '年底', 本周: '周日' }[name] ?? '月底'
  if (/定/.test(question) && !goal) return `${name}可以定${rounded(expected * 1.1)}：照${speed}，${end}大约${rounded(expected)}，再多做一成。`
  if (goal < 100_000 && name !== '本周' || !goal) return `${name}到现在收款${money(sofar)}，${speed}。照这个速度，到${end}大约${rounded(expected)}${/还[能有]/.test(question) ? `，还能收${rounded(expected - sofar)}左右` : ''}。${cost}`
  return goal <= sofar ? `已经到了：${name}收款${money(sofar)}。${cost}`
    : `${expected >= goal ? '够得到' : '照现在的速度够不到'}，还差${money(goal - sofar)}。${name}到现在收款${money(sofar)}，剩${left}天${left ? `，每天要收${money(Math.round((goal - sofar) / left))}` : ''}；${speed}，${end}大约${rounded(expected)}。${cost}`
}

export const forecast = {
  forecast: {
    answer: foresee,
  },
} satisfies Abilities
