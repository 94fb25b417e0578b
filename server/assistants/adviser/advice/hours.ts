/** Whether to be open or to rest at some time: by what the last weeks brought just then. */
import { shareOf } from '../../../loyalty/customers/standing'
import type { Hours } from '../../../tools/hearing/hours'
import { lately } from '../../records/when'
import { money } from '../ability'
import type { Question } from '../question'
import { paidOn } from '../tables/takings'

const HOUR = 60
const [NOON, NIGHT] = [12 * HOUR, 29 * HOUR]

function judge(asked: Question, { name, from, to }: Pick<Hours, 'name' | 'from' | 'to'>): string {
  const { takings, sales } = paidOn(asked.but({ days: [], hours: { name, from, to, at: from } }), lately(30))
  const share = shareOf(takings, paidOn(asked.but({ days: [], hours: undefined }), lately(30)).takings)
  const verdict = share < 5 ? '关着少不了多少' : share < 10 ? '可开可不开，看你累不累' : '值得开着'
  return `${verdict}：近30天${name}收了${money(takings)}（${sales}笔），占${share}%。`
}

/** Before the hour that they name, or after it: who speaks of closing at ten means the evening. */
const beside = (isMorning: boolean, usual: number) => (asked: Question): string => {
  const { hours, sides } = asked.said
  const named = (hours ? [hours] : sides).find(({ part }) => !part)?.from ?? usual
  const clock = isMorning || named >= NOON ? named : named + NOON
  const name = `${clock / HOUR}点`.replace(/\.5点/, '点半')
  return judge(asked, isMorning ? { name: `${name}以前`, from: 0, to: clock } : { name: `${name}以后`, from: clock, to: NIGHT })
}

/** By the questions that name them. */
export const ofHours = {
  晚点开门行不行: beside(true, 10 * HOUR),
  ...Object.fromEntries(['早点关门会少赚多少', '晚上九点以后值不值得开', '晚上值不值得多开一个小时'].map(question => [question, beside(false, 21 * HOUR)])),
  中午关两个小时行不行: (asked: Question) => judge(asked, asked.said.hours ?? { name: '中午十二点到两点', from: NOON, to: NOON + 2 * HOUR }),
}
