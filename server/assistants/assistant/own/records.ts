/** What residents' own records answer. The taught questions tell which of them is asked (`asked.ts`), and of few things all is told. */
import type { ChatSuggestion } from '../../../../src/types/chat'
import { read } from '../../../tools/hearing/said'
import { answerFromRecords, type RecordsAnswer, type Thread } from '../../records/answer-from-records'
import { listed, withTold } from '../../records/phrases'
import type { Source } from '../../records/source'
import type { Table } from '../../records/table'
import { RECENT, type Turn } from '../../talk/turn'
import type { Telling } from '../abilities/telling'
import type { Answer } from '../reply'
import { myBalance, myCards, myCoupons, myFootprints, myOrders, myPayments, myProfile, toLogin } from '../tell/pages'
import { askButton, opens } from '../tell/suggestions'
import { type Kind, kinds, recordsAsked, tables } from './asked'
import { isKnown, type Own } from './shops'
import { tablesOf } from './tables'
import { inCart, type Line } from './tables/cart'
import { isOfAnother } from './whose'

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
/** "还有别的券没" */
const OTHERS = /别的|其[他它]|另外/

/** Of one that was told whole they ask on, unless they choose another: "过期那张呢"; days and sums go on with what was asked before. */
function chosen(all: Source[], words: string, thread?: Thread): RecordsAnswer | undefined {
  const fresh = answerFromRecords(all, words)
  if (!thread) return fresh
  if (thread.whole && (OTHERS.test(words) || !fresh.last.isOfAll && fresh.rows.length)) return fresh
  return thread.whole && !read(words).days.length ? undefined : answerFromRecords(all, words, { former: thread.last })
}

function tellRecords(asker: Own, kind: Kind, words: string, thread?: Thread): Answer {
  const own = tablesOf(asker, words).filter(({ name }) => tables[kind].includes(name))
  // "奶茶红包" is called so among those that can be claimed.
  const named = own.filter(({ table }) => kind === '我的券' && table.rows().some(row => words.includes(table.call(row))))
  // A balance tells what changed it last, too.
  const all = own[0].table.isThing ? own.slice(0, 1) : named.length === 1 ? named : own
  const answer = chosen(all, words.replaceAll(' ', '，'), thread)
  const shared = { suggestions: pages[kind], isOwn: true as const }
  if (!answer) return { ...shared, text: thread!.whole!, thread }
  const { text, names, rows, last } = answer
  const source = all.find(({ name }) => name === names.at(-1))!
  const { isSum } = source.table
  const whole = isSum && rows.length > 1 ? undefined : tellWhole(source, rows)
  // "这个礼拜花了多少" hears the sum first.
  const isOfDays = isSum && whole && read(words).days.length > 0
  return { ...shared, text: isOfDays ? `${text}\n${whole}` : whole ?? text, isMissing: !rows.length, priced: kind === '我的购物车' ? inCart(asker, rows as Line[]) : undefined, thread: { names, last, whole } }
}

const LOGIN_FIRST: Answer = { text: '登录以后，你的订单、券、会员卡和余额我都能帮你查。', suggestions: [toLogin] }
const NOT_YOURS: Answer = { text: '别人的记录我不能查，只能查你自己的。', suggestions: [myOrders] }

export const fromRecords = (kind: Kind): Telling => (asker, { words }) => isKnown(asker) ? tellRecords(asker, kind, words) : LOGIN_FIRST

const LAST_TIME = /上一?[次回]/

/** What they ask of their own; after something of theirs also what names nothing: "哪天到期". */
export function tellMine(asker: Own, words: string, turns: Turn[]): Answer | undefined {
  if (isOfAnother(asker, words)) return NOT_YOURS
  const threads = turns.slice(-RECENT).flatMap(({ thread }) => thread ?? []).map(thread => ({ thread, kind: kindOf(thread.names[0]) }))
  const last = turns.at(-1)?.isOwn && threads.at(-1)
  const kind = recordsAsked(words) ?? (last ? recordsAsked(last.kind + words) : undefined)
  // "上次去是哪天" after their card there.
  const whom = last && kind !== last.kind && LAST_TIME.test(words) ? last.thread.last.shared.whom ?? '' : ''
  return kind && tellRecords(asker, kind, whom + words, threads.findLast(one => one.kind === kind)?.thread)
}
