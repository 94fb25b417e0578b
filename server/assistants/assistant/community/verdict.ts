/** Answers each clause of a question from what stands in a note; the first words are what was asked: "不行，三小时起". */
import { monthDayText } from '../../../../src/shared/format'
import { dayOf } from '../../../core/town-time'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { read, type Said } from '../../../tools/hearing/said'
import { replyTo, whether } from '../hear/question'
import { allows, saysYes, timeAsked } from '../tell/written'
import type { Note } from './notes'

/** Other words for the same. */
const kin: [said: RegExp, same: string][] = [[/经验|做过/g, '验'], [/便宜|讲价|还价|少点|砍价|小刀|议价/g, '刀'], [/拿到|取到|拿走|拿(?=$| )/g, '取'], [/[管包][吃饭]/g, '包饭'], [/[日天](?:一|能)?结|当天结|零[活工]|临时工/g, '日结'], [/过年|春节|过节/g, '节假日'], [/开张|开业|营业/g, '开门'], [/自己来?[搬取拿]|自[提取]/g, '不送'], [/管(?=送)/g, ''], [/夜里|半夜/g, '晚上'], [/婚|孕/g, '']]
const sameWords = (text: string) => kin.reduce((told, [said, same]) => told.replace(said, same), text)

/** Stands in any question. */
const EVERYDAY = /有没有|二手|上班|没有|什么|怎么|多少|哪里|可以|[能要行可是会]不[能要行可是会]以?|工作|时候|知道|现在|还能|[那这]个|需要|自己|东西|优惠|活动|[的了吗不没有是我你他她要能行可以这那个在去来到给和就都也还再几得着过吧呢啊一两只点些把被让请想人家您它们里上下前后说看带做班·]/g
/** Its name tells only which note is meant. */
function withoutName(about: string, title: string): string {
  const isNamed = (from: number) => from >= 0 && from + 1 < about.length && title.includes(about.slice(from, from + 2))
  return Array.from(about, (sign, at) => isNamed(at - 1) || isNamed(at) ? ' ' : sign).join('')
}
const signsOf = (about: string, title: string) => new Set(Array.from(withoutName(sameWords(about), title).replace(EVERYDAY, '')).filter(sign => sign.trim()))

/** Each thing that it says by itself: "三小时起", "菜钱另算". */
const partsOf = ({ lines, title }: Pick<Note, 'lines' | 'title'>) => lines.filter(line => line !== title).flatMap(line => line.split(/[，,；]/)).filter(Boolean)
const partWith = (note: Pick<Note, 'lines' | 'title'>, said: RegExp) => partsOf(note).find(part => said.test(part))

const ENOUGH = 2

/** What speaks of the same thing as the clause. */
function partOn(note: Pick<Note, 'lines' | 'title'>, about: string): string | undefined {
  const signs = [...signsOf(about, note.title)]
  const best = partsOf(note).map(part => ({ part, weight: signs.filter(sign => sameWords(part).includes(sign)).length })).sort((a, b) => b.weight - a.weight).at(0)
  return best && best.weight >= Math.min(ENOUGH, signs.length) && best.weight ? best.part : undefined
}

/** Who writes no more of it than that has it. */
const isSo = (part: string, isNeed?: true): boolean => saysYes(part, isNeed) ?? true

const quoted = ({ name, content }: Note['comments'][number]) => `${name}留言说“${content}”`

/** "出差三天", "一个星期五次": what it comes to where one time has a price. */
const TIMES = new RegExp(`(${NUMBER})(?:个)?(天|次|节|餐|顿|小时|趟|回)`)
function total({ price, priceText, isJob }: Note, { about, days }: Said): string {
  const [, times = '一', unit = ''] = TIMES.exec(about) ?? /近(\d+)(天)/.exec(days.at(0)?.name ?? '') ?? []
  const isBy = /\/(次|节|餐|小时|趟|天)/.exec(priceText)?.[1]
  const isSame = isBy === unit.replace('顿', '餐').replace('回', '次') || isBy === '次' && unit === '天'
  return price && !isJob && isSame && numberOf(times) > 1 ? `${Math.round(price[0] * numberOf(times) * 100) / 100}元（${priceText}，${numberOf(times)}${unit}）` : ''
}

/** What its form tells. */
const facets: [said: RegExp, tell: (note: Note, clause: Said) => string | undefined][] = [
  [/有人.{0,3}[问认回要看]|谁.{0,3}[问认]|留言|评论|回复|问的?什么|说了什么/, ({ comments }) => comments.length ? `有，${comments.map(quoted).join('；')}` : '还没有人留言'],
  [/要不要钱|门票|[要收花]钱[吗不没]|收费[吗不没]|免费[吗不]|是不是免费|收不收/, note => partWith(note, /免费|不收钱/) ?? (note.priceText ? `要，${note.priceText}` : '收不收钱没写')],
  [/多少钱|几[块元]|怎么收费|收费多少|工[资钱]|什么价|怎么收/, (note, clause) => total(note, clause) || note.priceText || '价钱没写'],
  [/电话|联系|找谁|找哪个/, ({ whom, phone }) => phone ? `${whom && `找${whom}，`}电话${phone}` : undefined],
  [/几楼|几层/, ({ lines }) => partWith({ lines, title: '' }, /楼|层/)],
  [/在哪里?|哪里|地址|哪条[街路]|哪个小区/, note => note.place || (partWith(note, /放在|交[给到]/) ?? partWith(note, /[路街楼室村]|大道|门口/))],
  [/几点|什么时候|哪一?天|几号|星期几|到几/, note => partWith(note, /[\d一二三四五六七八九十]点/) ?? partWith(note, /[点号]|周|星期|上午|下午/)],
  [/几天|多久|多长时间/, note => partsOf(note).filter(part => new RegExp(`当天|(?:${NUMBER}|半)个?(?:天|小时|分钟|周)`).test(part)).join('，') || '要多久没写'],
  [/几[把只条张岁]/, (note, { about }) => partWith(note, new RegExp(`${NUMBER}${/几([把只条张岁])/.exec(about)![1]}`))],
  [/还在[不吗没]|卖掉了?[吗没]|还有没有|还卖/, ({ phone }) => `帖子还挂着，多半还在${phone && `，打电话问一声：${phone}`}`],
  [/什么条件|什么要求|有.{0,2}要求/, ({ lines }) => lines.filter(line => line.startsWith('要求')).join('，') || '没写要求'],
  [/几个人|几名|招几|多少人/, note => [note.title, ...partsOf(note)].find(part => new RegExp(`${NUMBER}[名个位]`).test(part))],
]

const WANTS = new RegExp(`(?:赚|挣|拿|给|到|有)(?:得?到)?(${NUMBER})(?!个|点|号|岁)`)

/** Whether it pays as much as they want. */
function paid({ isJob, price, priceText }: Note, about: string): string | undefined {
  const sum = numberOf(WANTS.exec(about)?.[1] ?? '0')
  if (!isJob || !price || sum < 10) return undefined
  return `${sum <= price[0] ? '能' : sum <= price[1] ? '有可能' : '不能'}，${priceText}`
}

/** "不要健康证的", "不上夜班的" */
const REFUSED = /(?:不用|不要|不需要|不上|不看|不限)([^ 的了吗不么有]{2,5})(?=的|$| )/
export const refusedIn = ({ about, hours }: Said): string | undefined =>
  REFUSED.exec(about.replace(/有没有|要不要|能不能|[^ ]不[吗没]?$/g, ''))?.[1] ?? (hours && /不上·*的?(?:班|$)/.test(about) ? hours.name : undefined)

/** It asks for it, or has it. */
export const speaksOf = (note: Note, thing: string): boolean => {
  // 身体健康 is no 健康证.
  const part = partsOf(note).find(part => [...signsOf(thing, '')].every(sign => sameWords(part).includes(sign)))
  return part !== undefined && signsOf(thing, '').size > 0 && isSo(part, true) || /班$|上班/.test(thing) && partsOf(note).some(line => allows(line, read(thing)))
}

/** Somebody asked the same under it, and was answered: "老粮站那边也停吗", "也停". */
function replyOn({ comments, lines, title }: Note, about: string): Note['comments'][number] | undefined {
  const rest = withoutName(about, title)
  const pairs = Array.from(rest, (_, at) => rest.slice(at, at + 2))
    .filter(pair => /^\p{Script=Han}{2}$/u.test(pair) && pair.search(EVERYDAY) < 0 && !lines.some(line => line.includes(pair)))
  const at = comments.findIndex(({ content }) => /[?？吗]$/.test(content) && pairs.some(pair => content.includes(pair)))
  return at < 0 ? undefined : comments[at + 1]
}

/** How many of their conditions it speaks of as they want it. */
export const metBy = (note: Note, clauses: Said[]): number => clauses.filter(clause => {
  const part = partOn(note, clause.about)
  return !refusedIn(clause) && (part ? isSo(part) : partsOf(note).some(line => allows(line, clause)))
}).length

/** "十二点以后能" */
function endIn(part: string, { hours }: Said): string {
  const off = read(part).hours
  return off && hours && hours.from < off.to && hours.at >= off.to ? `${off.to / 60}点以后` : ''
}

/** What is asked stands behind "要不要". */
const asked = (about: string): string => /(?:([^ 有])不\1|可不可以)([^ ]{2,})/.exec(about)?.[2] ?? about
/** "我没有健康证" */
const LACKS = /(?<!有)没有(?!经验|做过)[^ ]{2,}/
const STREET = /[\u4e00-\u9fa5]{2}(?:路|街|大道|小区|新村)/

const hasAsk = ({ about }: Said) => replyTo(about) !== undefined || facets.some(([said]) => said.test(about))

const together = (before: Said, clause: Said): Said => ({
  ...clause,
  about: `${before.about} ${clause.about}`,
  hours: clause.hours ?? before.hours,
  days: [...before.days, ...clause.days],
  weekdays: clause.weekdays ?? before.weekdays,
})

/** What is only stated belongs to what is asked next: "我今年五十八了，能做不". */
function joined(clauses: Said[]): Said[] {
  const asked: Said[] = []
  let before: Said | undefined
  for (const clause of clauses) {
    const whole = before ? together(before, clause) : clause
    before = hasAsk(clause) ? undefined : whole
    if (!before) asked.push(whole)
  }
  return asked
}

/** What it says for or against the clause; a yes comes first. */
function settledBy(note: Note, clause: Said) {
  const settled = partsOf(note).filter(part => !note.isOutage || /停|检修|号/.test(part))
    .map(part => ({ part, isFine: allows(part, clause, note.isOutage && !clause.about.includes('停')) }))
  return settled.find(({ isFine }) => isFine) ?? settled.find(({ isFine }) => isFine === false)
}

function answerClause(note: Note, said: Said): string | undefined {
  // "早班店员" is who they look for, not when.
  const clause = /·+(?:店员|阿姨|师傅)/.test(said.about) ? { ...said, hours: undefined } : said
  const { about } = clause
  const refused = refusedIn(clause)
  if (refused) return speaksOf(note, refused) ? partOn(note, refused) : `没写要${refused}`
  const sum = paid(note, about)
  if (sum) return sum
  const ask = replyTo(about)
  const street = note.isOutage ? STREET.exec(about)?.[0] : undefined
  if (street && ![...note.lines, ...note.comments.map(({ content }) => content)].some(line => line.includes(street))) return `没看到${street}的通知`
  const reply = ask && replyOn(note, about)
  if (reply) return `${isSo(reply.content, ask.isNeed) ? ask.yes : ask.no}，${quoted(reply)}`
  const settled = ask && !/[要收花]钱|免费/.test(about) && settledBy(note, clause)
  if (settled) return `${note.isOutage && settled.isFine ? endIn(settled.part, clause) : ''}${settled.isFine ? ask.yes : ask.no}，${settled.part}`
  const told = facets.filter(([said]) => said.test(about)).flatMap(([, tell]) => tell(note, clause) ?? [])
  if (told.length) return told.join('，')
  const isToday = clause.days.at(0)?.from === dayOf()
  // That it does the work says nothing of the hour, nor a job of the weekend.
  const time = note.isJob ? timeAsked(clause) : clause.hours?.name
  if (ask && time && !note.isOutage) return `${time}行不行没写${note.phone && `，问一声：${note.phone}`}`
  const part = ask && partOn(note, isToday ? about.replace(/·+/, '当天') : asked(about))
  if (part) return `${isSo(part, ask.isNeed) && !(LACKS.test(about) && /要求|需/.test(part)) ? ask.yes : ask.no}，${part}`
  // Whether there is any was told by showing it.
  const unknown = ask && ask.yes !== '有' && [...signsOf(about, note.title)].join('')
  return unknown && unknown.length > 1 ? `${whether(about.replaceAll('·', '').trim().split(' ').at(-1)!)}没写${note.phone && `，问一声：${note.phone}`}` : undefined
}

/** "陪老人看病也可以，按半天算" has another price than the errand beside it. */
function paidOtherwise({ lines, phone }: Note, told: string): string | undefined {
  const [way] = lines.filter(line => told.split('，').some(part => part.length > 2 && line.includes(part))).flatMap(line => /按[^，。]{1,3}算/.exec(line) ?? [])
  return way && `${way}，多少钱没写${phone && `，问一声：${phone}`}`
}

/** What was quoted isn't quoted again. */
function addNew(told: string[], one: string): string[] {
  const [first, ...rest] = one.split('，')
  const isQuoted = told.some(before => before.includes(rest.join('，') || first))
  if (!isQuoted) return [...told, one]
  return rest.length && !told.some(before => before.startsWith(first)) ? [...told, first] : told
}

/** Nothing where nothing is asked that can be told of this note. */
export function answerClauses(note: Note, clauses: Said[]): string {
  if (note.over) return `已经过了，那是${monthDayText(note.over)}的事`
  return joined(clauses).flatMap(clause => answerClause(note, clause) ?? [])
    .map((one, at, all) => one === note.priceText && at ? paidOtherwise(note, all[at - 1]) ?? one : one)
    .reduce<string[]>((told, one) => addNew(told, one), []).join('；')
}
