/** Whether to be open or to rest at some time: by what the last weeks brought just then. */
import { shareOf } from '../../../loyalty/customers/standing'
import type { Hours } from '../../../tools/hearing/hours'
import { lately } from '../../records/when'
import { money } from '../ability'
import type { Telling } from '../fixed'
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

const LATE = beside(false, 21 * HOUR)
const REST = '{周几收得最少}那天休息、搞活动最划算。'

/** By the questions that name them. */
export const ofHours = {
  晚点开门行不行: beside(true, 10 * HOUR), 早点关门会少赚多少: LATE, 晚上九点以后值不值得开: LATE, 晚上值不值得多开一个小时: LATE,
  中午关两个小时行不行: asked => judge(asked, asked.said.hours ?? { name: '中午十二点到两点', from: NOON, to: NOON + 2 * HOUR }),
  哪天休息划算: REST, 周一休息行不行: REST, 活动放在哪天搞好: REST, 请人帮忙放周六还是周日: '{周几收得最多}那天最值得请人。',
  周一怎么老是没人: '为什么没有记录，多半是大家的习惯。{周几收得最少}最冷清的那天适合做会员日，或者轮休。',
  过节开不开门: '看客人在不在：街坊回来过节、走亲戚要买的，除夕上午和初二以后都值得开；靠学生和上班族的，就跟着他们放。去年同一天收了多少可以问我。开不开都提前一周贴出来。',
} satisfies Record<string, Telling>
