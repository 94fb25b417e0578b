/** Who is first among the rows: "花得最多的五个", "最近一笔". */
import { NUMBER, numberOf } from '../../tools/hearing/numbers'
import type { Reading } from '../../tools/hearing/reading'
import type { Said } from '../../tools/hearing/said'
import { amountIn, nearest } from './measure'
import type { Table } from './table'
import type { Rank } from './understood'
import type { When } from './when'

const HOW = '便宜|受欢迎|冷清|[多少好差久早晚勤高低大小贵惨淡火忙闲空旺]'
/**
 * rankOf reads the groups by number: the count after 前, the word after 最, the count behind that,
 * and the word after 谁 or 哪个. Another capturing group anywhere in here, HOW included, would shift
 * them.
 */
const RANK = new RegExp([
  `前(${NUMBER})[名位个款样张天种]?`,
  `最(?!卖不|近(?!的?$)|后|新消息|好[是能有在别不]|多[能可只让给])(${HOW}|\\p{Script=Han})(?:没来|没露面)?(?:的?是?[那这前哪]?(${NUMBER})[个位名款样张种天笔])?`,
  // "哪个花得多些"
  `(?<=(?:谁|什么|啥|哪[一几]?[个款位张种样天边])[^，最]{0,12})(${HOW})(?=[些点一]|$|[，呢啊]|但|可是|却)`,
  '涨得快',
].join('|'), 'u')
/** Only of what is sold. */
const SOLD = /卖了?(?:些|点)?(?:什么|啥)|(?<=(?:哪|什么|啥)[^，]{0,8})(?:卖不[动出]去?|滞销)/
const LEAST = /[没不少低差惨淡小近晚新闲空冷慢]|便宜/

const LATEST = new RegExp([
  '最近\\p{Script=Han}?的(?=\\p{Script=Han}{1,4}(?:是|说|谁|写))', '(?:最近|最后|最新|刚才?|上)(?:的?[那这])?(?:[一1][个位]|([\\d一两二三四五六七八九十]+)[笔单张条次回封])',
  '上[次回]', '最新的?', '新的?(?=评|留言)', '最后来?的?是?(?=谁|哪)', '刚才|刚刚',
].join('|'), 'u')
const EARLIEST = /第一[个笔单位张条次]|最早的?|头一[个笔单位]/

/** "上次", "第一笔", "最近三笔" */
function timesIn<Row>({ about, wants }: Said, reading: Reading): Rank<Row>[] {
  const found = [LATEST, EARLIEST].flatMap((said): Rank<Row>[] => {
    const match = reading.take(said)
    // "最近三笔" captures 三 and counts 3; "上次" and everything in EARLIEST capture no number and count
    // 1.
    return match ? [{ at: match.index, isLeast: said === EARLIEST, count: numberOf(match[1] ?? '一') || 1, isOfTime: true }] : []
  })
  // Where LATEST matches the sentence, this rank would only double the one found above.
  return wants.last && !LATEST.test(about) ? [{ at: 0, isLeast: false, count: 1, isOfTime: true }, ...found] : found
}

/** "花得最多的", "前三名", "哪个便宜些" */
function rankOf<Row>({ values = [], traits = [] }: Table<Row>, about: string, match: RegExpExecArray, reading: Reading): Rank<Row> | undefined {
  const { 0: words, 1: top, 2: how, 3: several, 4: which, index: at } = match
  const value = values.find(({ said }) => said.test(words)) ?? nearest(values, about, at, at + words.length)
  // "最不划算" says of nothing that they have how much.
  if (!value && how && !new RegExp(HOW).test(how)) return undefined
  // "卖不动" and "滞销" fill no group and count as 少; "前三名" leaves the word empty, which ranks from the
  // top.
  const word = how ?? which ?? (/不|滞/.test(words) ? '少' : '')
  // The value's own words outrank LEAST: one in its `most` means the top even if LEAST has it, and
  // LEAST settles only what the value lists in neither.
  const isLeast = value?.least.includes(word) && !value.most.includes(word) || LEAST.test(word) && !value?.most.includes(word)
  // "花得最多" says more than that they did it; "充值最多" is of those who did.
  if (value && !traits.some(({ said }) => said.test(about.slice(0, at)))) for (const said of about.slice(0, at).matchAll(new RegExp(`(?:${value.said.source})[^，]{0,2}$`, 'g'))) reading.mark(said.index, at)
  return { at, isLeast: word !== '' && isLeast, count: numberOf(top ?? several ?? '一') || 1, value }
}

export function ranksIn<Row>(table: Table<Row>, said: Said, reading: Reading): Rank<Row>[] {
  const ranks: Rank<Row>[] = table.at ? timesIn(said, reading) : []
  const isSold = table.values?.some(({ said }) => said.test('卖'))
  // SOLD gets its turn once RANK finds nothing more. The loop ends because what is taken can't
  // match again, even where rankOf rejects it.
  const next = () => reading.take(RANK) ?? (isSold ? reading.take(SOLD) : undefined)
  for (let match = next(); match; match = next()) {
    const rank = rankOf(table, said.about, match, reading)
    if (rank) ranks.push(rank)
  }
  return ranks
}

/** Those that have most of it, or least. */
export function first<Row>(rows: Row[], { isLeast, count, value, isOfTime }: Rank<Row>, when?: When): Row[] {
  // Rows have to come newest first, as "第一笔" is cut from the end. A count of 0 would make
  // slice(-count) return all rows, hence the `|| 1` where counts are read.
  if (isOfTime || !value) return isLeast ? rows.slice(-count) : rows.slice(0, count)
  const of = amountIn(value, when)
  // NaN has no place in an order, so such rows drop out before sorting.
  const sorted = rows.map(row => ({ row, has: of(row) })).filter(({ has }) => !Number.isNaN(has)).sort((a, b) => (b.has - a.has) * (isLeast ? -1 : 1))
  // Amounts 5, 3, 3, 1 with a count of 2 give 3 here, so three rows return; with fewer rows than
  // the count it is undefined and all stay.
  const last = sorted.at(count - 1)
  // Who has as much as the last of them belongs to them.
  return sorted.filter(({ has }, index) => index < count || has === last?.has).map(({ row }) => row)
}
