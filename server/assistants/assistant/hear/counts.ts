/** How many of something a sentence wants: "五斤冰糖橙", "拿铁两杯", "两个五斤的", "一人一杯". */
import { peopleIn } from '../../../tools/hearing/conditions'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { usually } from '../../../tools/hearing/words'

/** What wares are counted and measured in. */
export const UNIT = '(?:[杯碗盘份个件趟瓶盒袋斤束条双串笼只台扇次节盆包套支把枚枝升克码寸回桶顿扎壶]|毫升|小时)'
/** A size, and no number of pieces. */
export const SIZE = /^(?:[斤升克码寸]|毫升)$/

/** "三个钟头" and "3小时" are one. */
const MEASURED = new RegExp(`${NUMBER}(?=${UNIT}|天|公斤|千克)`, 'g')
/** Shelves weigh in 克, people in 斤: 500克 is one of these. */
const inPounds = (text: string) => text.replace(/(\d+)克/g, (said, grams: string) => Number(grams) % 500 ? said : `${Number(grams) / 500}斤`).replace(/(\d+)(?:公斤|千克)/g, (_, kilos: string) => `${Number(kilos) * 2}斤`)

/** Else 2.5 would be two numbers. */
const POINT = '．'

/** Names and sentences in the same words and figures: 八寸 is 8寸, and a 婴儿 a 小孩. */
export const inFigures = (text: string): string => inPounds(usually(text.replace(/(?<=\d)\.(?=\d)/g, POINT)).replaceAll(POINT, '.')
  .replace(/婴儿|新生儿/g, '小孩')
  .replace(/个(?=小时|半?钟头)/g, '').replace(/钟头/g, '小时')
  .replace(/(?<=[洗剪理做开烫染修擦换搬通])个(?=\p{Script=Han})/gu, '')
  .replace(MEASURED, said => String(numberOf(said)))
  .replace(/(\d+)([升斤])半/g, '$1.5$2'))

export interface Count { count: number; unit?: string }

const BEFORE = new RegExp(`(\\d+(?:\\.\\d+)?)(${UNIT}|块|天)(?!人)的?[^ \\d]{0,2}$`)
const AFTER = new RegExp(`^[来要买点拿订做上洗的清呢那个 ]{0,4}(\\d+)(${UNIT})(?!人|钱|小时|月|星期)`)
/** "两个五斤的" */
const OF_SIZE = new RegExp(`(\\d+)([个份袋箱包盒只条桶瓶])\\d+${UNIT}装?的?$`)
/** "一人一杯", "面窝和豆浆各来两份" */
const OF_EVERYBODY = new RegExp(`(?:1人|一人|每人|每个人|各)[^ ]{0,2}?(\\d+)(${UNIT})`)

/** "擦玻璃一扇15", "一节课多少" tell or ask what one costs. */
const PRICE_OF_ONE = new RegExp(`1${UNIT}(?=\\d|[^ ]?多少)`, 'g')
const DAYS: Record<string, number> = { 星期: 7, 周: 7, 月: 30 }
/** "一周两次，一个月": eight of them. */
const OFTEN = new RegExp(`[1每一]个?(?:周|星期|礼拜)(\\d+)(${UNIT})`)
function inAll(text: string): string {
  const [said, often, unit] = OFTEN.exec(text) ?? []
  const [, span, of] = /(\d+|[一二两三四五六])个(月|星期)/.exec(said ? text.replace(said, ' ') : '') ?? []
  return said && span ? text.replace(said, `${Number(often) * numberOf(span) * (of === '月' ? 4 : 1)}${unit}`) : text
}
const inDays = (text: string) => text.replace(/(\d+|[一二两三四五六])个?(星期|周|月)(?!嫂)/g, (_, count: string, unit: string) => `${numberOf(count) * DAYS[unit]}天`)

/** The number before one of their words for it, or after all of them; what is paid by the hour is counted in hours, and what is done for each by heads. */
export function countOf(sentence: string, said: ReadonlySet<number>, { per, type, called }: { per?: string; type: number; called: string }): Count {
  const text = inAll(sentence).replace(PRICE_OF_ONE, one => ' '.repeat(one.length))
  // "一天一次，四天" are four.
  const by = per ? Array.from((per === '天' ? inDays(text) : text).replace(/1天1次/, '').matchAll(new RegExp(`(\\d+(?:\\.\\d+)?)${per === '次' ? '[次天]' : per}`, 'g')), ([, count]) => Number(count)) : []
  // "客厅四扇卧室两扇"
  if (by.length) return { count: by.reduce((sum, count) => sum + count), unit: per }
  const [, each, piece] = OF_EVERYBODY.exec(text) ?? []
  if (each) return { count: Number(each) * (peopleIn(text.replace(OF_EVERYBODY, ' ')) ?? 1), unit: piece }
  // "两个人都做全身", "4个人50块能喝上奶茶不"
  const isForEach = type === 2 && !/人|餐|卡/.test(called)
  const everybody = isForEach || /\d+个?人(?:都|.*能喝)/.test(text) ? peopleIn(text) : undefined
  if (everybody) return { count: everybody }
  const begins = [...said].filter(at => !said.has(at - 1)).map(at => text.slice(0, at))
  const [, packs, pack] = begins.map(before => OF_SIZE.exec(before)).find(Boolean) ?? []
  if (packs) return { count: Number(packs), unit: pack }
  const [, count, unit] = begins.map(before => BEFORE.exec(before)).find(Boolean) ?? AFTER.exec(text.slice(Math.max(...said) + 1)) ?? []
  return { count: Number(count ?? 1), unit }
}

const LAST = new RegExp(`.*?(\\d+)(${UNIT})(?!人|月|小时|星期)`, 'g')
/** Where it is known what they speak of: "一节课多少 一个月八节". */
export const lastCount = (sentence: string): Count | undefined => Array.from(inAll(inFigures(sentence)).replace(PRICE_OF_ONE, ' ').matchAll(LAST), ([, count, unit]) => ({ count: Number(count), unit })).at(-1)
