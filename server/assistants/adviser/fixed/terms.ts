/** On what terms somebody wants a thing: "只在周末涨两块", "只发给老会员", "元旦过后自动上架", "三公里以内的". */
import { DAY_END } from '../../../tools/hearing/hours'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import type { Question } from '../question'

/**
 * What may stand with an answer: what the app says to each term, with their own word in place of "…". After a colon the way follows.
 * "way" is where it is done, if the answer itself doesn't tell.
 */
export const terms = ['weekdays', 'hours', 'date', 'people', 'newcomers', 'near', 'each', 'kept', 'way'] as const

/** Each as they put it, so that the answer can speak of it. */
type Terms = Partial<Record<typeof terms[number], string>>

/** From a day on, or until one, without their doing anything. */
const TIMER = /定时|[就再]恢复|到时(?!间)|到点|过后|过完/
const WHO = '([^，,。？?了]{0,10}?(?:会员|客人?|顾客|学生|员工|人(?!民))|[^，,。？?了]{1,6}的(?![钱券]))'
const ONLY_FOR = new RegExp(`(?:只|仅|单独|专门)(?:想|要|能|可以|限|准)*(?:让|给|送|发给?|卖给?|对|限|有)+${WHO}|给([^，,。]{2,10}?)一个人|给${WHO}[^，,]*[，,][^，,]*(?:别人|其他|新客|非会员)`)
const NEW = /^(?:新|没来过|第一次|头一?[回次])/

const NEAR = new RegExp(`(?:${NUMBER}|几)(?:公里|里路|千米|米(?=[内以之]))|附近`)
const EACH = new RegExp(`(?:[每一]个?(?:客人|会员|顾客|人)|每位)[^，,\\d]{0,3}(?:限|[领买用拿](?!了)|最多|只)[^，,\\d]{0,3}?(${NUMBER})[张个份次杯]`)
const KEPT = /(?:以前|之前|已经|原来|[卖发]出去|[领充办拉带买]了?来?的).{0,14}(?:不[动变]|影响|照[旧样用常]|留[到着下住]|保留|还在|还[能算]|怎么[算办])|影响.{0,3}(?:以前|订单|会员|老卡)/
function termsIn({ said, words }: Pick<Question, 'said' | 'words'>): Terms {
  const { weekdays = said.days.find(({ weekdays }) => weekdays), sides: [side], hours = side } = said
  const week = weekdays?.name.replace(/[上这]个/, '')
  const isTimed = !week && (TIMER.test(words) || /自动/.test(words) && said.days.length > 0)
  const near = NEAR.exec(words)?.[0]
  const who = near ? undefined : ONLY_FOR.exec(words)?.slice(1).find(Boolean)?.replace(/的$/, '的人')
  const each = EACH.exec(words)?.[1]
  return {
    weekdays: week, date: isTimed ? said.days[0]?.ahead.name ?? '那天' : undefined,
    // A day begins at midnight.
    hours: week || isTimed || hours && hours.from % DAY_END === 0 ? undefined : hours?.name,
    [who && NEW.test(who) ? 'newcomers' : 'people']: who,
    near, each: each && String(numberOf(each)), kept: KEPT.exec(words)?.[0],
  }
}

const LEADS = /^(?:在|打开)/
/** "想改成充500送80，以前卖的不动，行吗" wants the way, too. */
const HOW = /怎么|如何|咋|哪里?|想|把|改成/

/** The answer under the terms that they name; none where the thing knows none of these. */
export function limited(asked: Question, text: string, notes: Terms): string | undefined {
  const own = termsIn(asked)
  const told = [...new Set(terms.flatMap(term => own[term] && notes[term]?.replaceAll('…', own[term]) || []))]
  if (!told.length) return undefined
  const whole = told.map((term, at) => at < told.length - 1 ? term.replace(/：$/, '。') : term).join('')
  const isWhole = !/[：，]$/.test(whole) && (!HOW.test(asked.words) || /打开“|在商户中心/.test(whole))
  return isWhole ? whole : whole + (LEADS.test(text) ? text : notes.way ?? '')
}
