/** What residents' own records answer. The taught questions tell which of them is asked (`asked.ts`), and of few things all is told. */
import type { ChatSuggestion } from '../../../../src/types/chat'
import { read } from '../../../tools/hearing/said'
import { answerFromRecords, type RecordsAnswer, type Thread } from '../../records/answer-from-records'
import { listed, withTold } from '../../records/phrases'
import type { Source } from '../../records/source'
import type { Table } from '../../records/table'
import { RECENT } from '../../talk/turn'
import type { Telling } from '../abilities/telling'
import type { Answer } from '../reply'
import { myBalance, myCards, myCoupons, myFootprints, myOrders, myPayments, myProfile, toLogin } from '../tell/pages'
import { askButton, opens } from '../tell/suggestions'
import { type Kind, kinds, tables } from './asked'
import { isKnown, type Own } from './shops'
import { tablesOf } from './tables'
import { inCart, type Line } from './tables/cart'

/** The pages that show the same. */
const pages: Record<Kind, ChatSuggestion[]> = {
  我的订单: [myOrders], 我的券: [myCoupons, askButton('券怎么用')], 我的卡: [myCards], 我的零钱: [myBalance, askButton('今天有红包吗')], 我的积分: [myProfile], 我的消费: [myPayments, myFootprints],
  我的评价: [myFootprints], 我的帖子: [opens('我的帖子', '/pages/community/community?tab=mine')], 我的消息: [opens('消息列表', '/pages/chat/messages')], 我关注的店: [opens('我的互动', '/pages/my/my-interaction')],
  我的购物车: [opens('购物车', '/pages/mall/cart')], 我推荐的人: [opens('推广中心', '/pages/my/invite')], 我的账号: [myProfile, opens('手机认证', '/pages/my/bind-phone')],
}

export const kindOf = (table: string) => kinds.find(kind => tables[kind].includes(table)) ?? '我的卡'
export const pagesOf = (table: string): ChatSuggestion[] => pages[kindOf(table)]

/** So few are told whole, whatever was asked of them; of the rest the names. */
const FEW = 4

function tellWhole({ table }: Source, rows: unknown[]): string | undefined {
  const { whole, call, called, unit } = table as unknown as Table<unknown>
  if (!whole || !rows.length) return undefined
  const [first, ...others] = rows.slice(0, FEW).map(row => `${withTold(call(row), `：${whole(row)}`)}。`)
  const rest = rows.length > FEW ? `还有${listed(rows.slice(FEW).map(call))}。` : ''
  return others.length ? [`${called}有${rows.length}${unit[0]}：`, ...[first, ...others].map(line => `· ${line}`), ...rest ? [rest] : []].join('\n') : first
}

/** Who hears that there is none hears what there is. */
function withOthers(source: Source, text: string): string {
  const { rows, stands } = source.table as unknown as Table<unknown>
  const others = stands ? rows().filter(stands) : rows()
  return others.length && !text.includes('，') ? `没有你说的。${tellWhole(source, others) ?? ''}` : text
}

/** Those that hold what is named, else something of the shop that is: "奶茶红包", "推拿店给我发的". */
function holding(own: Source[], words: string): Source[] {
  const all = own.map(source => ({ source, table: source.table as unknown as Table<unknown> }))
  const named = all.filter(({ table: { rows, call } }) => rows().some(row => words.includes(call(row))))
  const ofShop = all.filter(({ table: { rows, who, people } }) => {
    const shops = people?.(words).flatMap(({ rows }) => rows) ?? []
    return shops.length > 0 && rows().some(row => shops.includes(who!(row)))
  })
  return (named.length ? named : ofShop).map(({ source }) => source)
}

const LAST_TIME = /上一?[次回]/
/** "还有别的券没" */
const OTHERS = /别的|其[他它]|另外/

/** Of one that was told whole they ask on, unless they choose another: "过期那张呢"; days and sums go on with what was asked before. */
function chosen(all: Source[], words: string, thread?: Thread): RecordsAnswer | undefined {
  const fresh = answerFromRecords(all, thread?.whole ? words.replace(LAST_TIME, '') : words)
  if (!thread) return fresh
  if (thread.whole && (OTHERS.test(words) || !fresh.last.isOfAll && fresh.rows.length)) return fresh
  return thread.whole && !read(words).days.length ? undefined : answerFromRecords(all, words, { former: thread.last })
}

function tellRecords(asker: Own, kind: Kind, words: string, thread?: Thread): Answer {
  const known = tablesOf(asker, words)
  const own = tables[kind].flatMap(name => known.find(one => one.name === name) ?? [])
  const named = holding(own, words)
  const { isThing } = own[0].table
  // A balance tells what changed it last, too, and what they could still claim there comes after it: "奶茶店是不是给我发了个红包".
  const all = isThing ? own.slice(0, 1) : named.length ? named : own
  const besides = isThing ? named.flatMap(source => source === own[0] ? [] : tellWhole(source, answerFromRecords([source], words).rows) ?? []) : []
  const answer = chosen(all, words.replaceAll(' ', '，'), thread)
  const shared = { suggestions: pages[kind], about: kind, isOwn: true as const }
  if (!answer) return { ...shared, text: thread!.whole!, thread }
  const { text, names, rows, last } = answer
  const source = all.find(({ name }) => name === names.at(-1))!
  const { isSum } = source.table
  const whole = isSum && rows.length > 1 ? undefined : tellWhole(source, rows)
  // "这个礼拜花了多少" hears the sum first.
  const isOfDays = isSum && whole && read(words).days.length > 0
  const told = isOfDays ? `${text}\n${whole}` : whole ?? (rows.length ? text : withOthers(source, text))
  return { ...shared, text: [told, ...besides].join('\n'), isMissing: !rows.length, priced: kind === '我的购物车' ? inCart(asker, rows as Line[]) : undefined, thread: { names, last, whole } }
}

const LOGIN_FIRST: Answer = { text: '登录以后，你的订单、券、会员卡和余额我都能帮你查。', suggestions: [toLogin] }
export const NOT_YOURS: Answer = { text: '别人的记录我不能查，只能查你自己的。', suggestions: [myOrders] }

/** After something of theirs they may name nothing: "哪天到期". */
export const fromRecords = (kind: Kind): Telling => (asker, { words, shop, turns = [] }) => {
  if (!isKnown(asker)) return LOGIN_FIRST
  const threads = turns.slice(-RECENT).flatMap(({ thread }) => thread ?? []).map(thread => ({ thread, kind: kindOf(thread.names[0]) }))
  const last = turns.at(-1)?.isOwn && threads.at(-1)
  // "上次去是哪天" after their card there, "我领了没" after what can be claimed.
  const whom = last ? kind !== last.kind && LAST_TIME.test(words) && last.thread.last.shared.whom : turns.at(-1)?.about === kind && shop?.name
  return tellRecords(asker, kind, `${whom || ''}${words}`, threads.findLast(one => one.kind === kind)?.thread)
}
