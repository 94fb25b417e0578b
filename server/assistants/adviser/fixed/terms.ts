/** On what terms somebody wants a thing: "只在周末涨两块", "只发给老会员", "元旦过后自动上架", "三公里以内的". */
import { DAY_END } from '../../../tools/hearing/hours'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import type { Question } from '../question'

/** Each as they put it, so that the answer can speak of it. */
interface Terms {
  /** 周末 */
  weekdays?: string
  /** 晚上八点以后 */
  hours?: string
  /** From a day on, or until one, without their doing anything: 元旦. */
  date?: string
  /** 老会员 */
  people?: string
  newcomers?: string
  /** 三公里 */
  near?: string
  /** So many for each customer. */
  each?: string
  /** What was there before is to stay: "以前卖出去的不动". */
  kept?: string
}

const TIMER = /定时|[就再]恢复|到时(?!间)|到点|过后|过完|先.{0,4}好|提前(?:设|建|写|排|弄|把)|那天(?:才|开始|起)|以?后(?:才|再)能/
/** Tells of somebody, and not of when. */
const AWAY = /没[来买见]/
const BY_ITSELF = /只[限用]|只[做卖办搞发]到|自动|自己(?=[上下恢停开关变])/
/** What comes of something else than the time: "卖完自动下架". */
const BY_EVENT = /[卖售用煮]\S{0,2}[完光]|没货|库存|售罄|下单|付款|入会/

const END = '(?:女?会员|女?客人|顾客|[老新熟生散常女]客人?|女士|学生|员工|人(?!民))'
const WHO = `((?:(?!的?(?:时候|券|钱)|了[一两\\d])[^，,。？?]){0,14}?${END}|[^，,。？?了]{1,6}的(?!钱))`
const ONLY_FOR = new RegExp(`(?:只|仅|光|单独|专门|限)(?:想|要|能|可以|限|准|允许)*(?:让|给|送|发给?|卖给?|对|叫)+${WHO}|(?:只|仅|限)(?:限|有)?([老新熟]?${END})|([老新熟]?${END})(?:才[能可有]|专享|专用|专属|[还仍]?按?(?:原价|老价)|[还仍]按|[^，,]{0,12}[，,](?:非会员|不是会员|别人|外人|新客|男))`)
/** "给怀德路木木一个人发，不发给别人" */
const ALONE = /给([^，,。]{2,10}?)一个人|[给跟]([^，,。]{2,10}?)(?:发|送)[^，,]*[，,](?:不|别|莫)(?:发|送)?给别人/
const NEW = /^(?:新|没来过|第一次|头一?[回次])/

const NEAR = new RegExp(`(?:${NUMBER}|几)(?:公里|里路|千米|米(?=[内以之]))|附近`)
const EACH = new RegExp(`(?:[每一]个?(?:客人|会员|顾客|人)|每位)[^，,\\d]{0,3}(?:限|[领买用拿](?!了)|最多|只)[^，,\\d]{0,3}?(${NUMBER})[张个份次杯]`)
const KEPT = /(?:以前|之前|已经|原来|先前|老的|旧的|[卖发]出去|[领充办拉带买]了?来?的).{0,14}(?:不[动变]|影响|照[旧样用常]|改[回成]|留[到着下住]|保留|还在|还[能算]|作[数废]|没了|不见|怎么[算办]|按哪个|算不算)|以后[卖发领]的|影响.{0,3}(?:销量|评价|以前|订单|会员|老卡)|(?:里面?|手[里上])还有.{0,12}(?:怎么|能不能|算)/

/** "只搞到星期天" ends once, and isn't of every Sunday. */
export const UNTIL = /(?<!(?:周|星期|礼拜)[一二三四五六日天])到(?:这个?|本)?(?:周|星期|礼拜)[一二三四五六日天末]/
const OF_WEEK = /[周拜期日末一二三四五六天]的?$/

export function termsIn({ said, words }: Pick<Question, 'said' | 'words'>): Terms {
  const { weekdays, days, sides: [side], hours = side } = said
  const isUntil = UNTIL.test(words)
  const weekly = isUntil ? undefined : weekdays ?? days.find(({ weekdays }) => weekdays)
  const day = AWAY.test(words) ? undefined : days.find(({ weekdays }) => isUntil || !weekdays)
  const isTimed = !BY_EVENT.test(words) && (TIMER.test(words) || Boolean(day) && BY_ITSELF.test(words))
  const near = NEAR.exec(words)?.[0]
  const who = near ? undefined : (ALONE.exec(words) ?? ONLY_FOR.exec(words))?.slice(1).find(Boolean)?.replace(/的$/, '的人')
  const each = EACH.exec(words)?.[1]
  const week = weekly?.name.replace(/[上这]个/, '') ?? /每(?:个?(?:周|星期|礼拜)|个?月(?:\d+|[一二三四五六七八九十]+)?[号日]?)/.exec(words)?.[0]
  return {
    // "关门提早到九点，周末还是十点半" names the hour of other days.
    weekdays: week && `${week}${hours && OF_WEEK.test(words.split(hours.name)[0]) ? hours.name.replace(new RegExp(`^${week.at(-1)!}`), '') : ''}`,
    // "明天早上八点" is one moment, and no time of every day; a day begins at midnight.
    hours: week || day && isTimed || hours && hours.from % DAY_END === 0 ? undefined : hours?.name,
    date: isTimed && !week ? day?.ahead.name.replace(/.*内$/, '那天') ?? (hours ? undefined : '那天') : undefined,
    ...who && { [NEW.test(who) ? 'newcomers' : 'people']: who },
    near, each: each && String(numberOf(each)), kept: KEPT.exec(words)?.[0],
  }
}

/**
 * What stands with an answer for each term, with their own word in place of "…". After a colon the way follows. A term that a thing doesn't name changes nothing of it.
 * "way" is where it is done, if the answer itself doesn't tell.
 */
export const terms = ['weekdays', 'hours', 'date', 'people', 'newcomers', 'near', 'each', 'kept', 'way'] as const
type Limits = Partial<Record<typeof terms[number], string>>

const LEADS = /^(?:在|打开)/
/** "想改成充500送80，以前卖的不动，行吗" wants the way, too. */
const HOW = /怎么|如何|咋|哪里?|想|把|改成/

const HOLDS_WAY = /打开“|在商户中心/

/** The answer under the terms that they name; none where the thing knows none of these. */
export function limited(asked: Question, text: string, limits: Limits): string | undefined {
  const told = (Object.entries(termsIn(asked)) as [keyof Terms, string | undefined][]).flatMap(([term, said]) => said && limits[term]?.replaceAll('…', said) || [])
  if (!told.length) return undefined
  const way = /[：，]$/.test(told.at(-1)!) || HOW.test(asked.words) && !HOLDS_WAY.test(told.at(-1)!) ? LEADS.test(text) ? text : limits.way ?? '' : ''
  return [...new Set(told)].map((term, at, all) => at < all.length - 1 ? term.replace(/：$/, '。') : term).join('') + way
}
