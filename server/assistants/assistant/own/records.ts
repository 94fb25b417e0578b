/** What residents' own records answer: one engine reads all their tables, and the one that explains most of the question tells. */
import type { ChatSuggestion } from '../../../../src/types/chat'
import type { Heard } from '../../../tools/hearing/listener'
import { needs } from '../../../tools/hearing/needs'
import type { Said } from '../../../tools/hearing/said'
import { answerFromRecords, type Likely, type Thread } from '../../records/answer-from-records'
import { whyOff } from '../../records/off'
import type { Question, Telling } from '../abilities/telling'
import type { Answer } from '../reply'
import { myBalance, myCards, myClubs, myCoupons, myFootprints, myOrders, myPayments, myProfile, toLogin } from '../tell/pages'
import { askButton, opens } from '../tell/suggestions'
import { isKnown, type Own } from './shops'
import { tablesOf } from './tables'
import { inCart, type Line } from './tables/cart'
import { isOfAnother, speaksOfTheirs } from './whose'

const myPosts = opens('我的帖子', '/pages/community/community?tab=mine')
const myMessages = opens('消息列表', '/pages/chat/messages')
const myInvites = opens('推广中心', '/pages/my/invite')

/** The pages that show the same. */
const pages: Record<string, ChatSuggestion[]> = {
  spending: [myPayments, myFootprints], orders: [myOrders], coupons: [myCoupons, askButton('券怎么用')], unclaimed: [myCoupons], cards: [myCards], cardUses: [myCards], plans: [myCards],
  clubs: [myClubs], wallet: [myBalance], balance: [myBalance, askButton('今天有红包吗')], reviews: [myFootprints], posts: [myPosts], remarks: [myPosts], liked: [myProfile],
  letters: [myMessages], talks: [myMessages], followed: [opens('我的互动', '/pages/my/my-interaction')], cart: [opens('购物车', '/pages/mall/cart')], points: [myProfile],
  invited: [myInvites], invitation: [myInvites], account: [myProfile, opens('手机认证', '/pages/my/bind-phone')],
}

export const pagesOf = (table: string): ChatSuggestion[] => pages[table] ?? []

/** Of which tables they speak who were heard to want this. */
const tables: Partial<Record<string, string[]>> = {
  spending: ['spending'], orders: ['orders'], cancel: ['orders'], coupons: ['coupons', 'unclaimed'], couponUse: ['coupons'], cards: ['cards', 'cardUses', 'clubs'], recharge: ['plans', 'cardUses'],
  balance: ['balance', 'wallet'], points: ['points'], reviewing: ['reviews'], posting: ['posts'], unposting: ['posts', 'remarks'], chats: ['letters', 'talks'], phone: ['account'],
  following: ['followed'], cart: ['cart'], inviting: ['invited', 'invitation'],
}

/** They want what a table of theirs may know. */
export const isOfRecords = (wish: string): boolean => wish in tables

interface Told { answer: Answer; /** How much of the question was understood. */ explained: number; /** There is none of it, or nothing was asked that chooses among it. */ isNothing?: boolean }

/** "钱我付过了没有" after one booking: all that they say is asked of it. */
export function isAskedOf({ whole, last }: Thread, said: Said): boolean {
  const heard = whole && !said.wants.last && !said.days.length && !said.isEver && !/几[张个次单条]|哪些/.test(said.about) ? last.next(said) : undefined
  return heard !== undefined && heard.explained >= LEAST && !heard.passed && !heard.isVague
}

/** What shows the same page is of one kind: a balance and what went through it. */
const isKin = (one: string, other: string) => pages[one][0] === pages[other][0]
function tellRecords(asker: Own, words: string, likely: Likely, { thread, only }: { thread?: Thread; only?: string[] } = {}): Told {
  if (isOfAnother(asker, words)) return { answer: { text: '别人的记录我不能查，只能查你自己的。', suggestions: [myOrders] }, explained: 1 }
  // "上次去是哪天" after their card asks of a visit, all else of the same.
  const isOn = !/上一?[次回]|最近一次/.test(words)
  const all = tablesOf(asker, words).filter(({ name }) => (only?.includes(name) ?? true) && !(thread && isOn && !words.includes('那张') && !thread.names.some(other => isKin(name, other))))
  const tell = (former?: Thread['last']) => answerFromRecords(all, words.replaceAll(' ', '，'), { likely, former })
  const next = thread && !/别的|其[他它]/.test(words) && tell(isOn ? thread.last : { ...thread.last, next: said => ({ ...thread.last.next(said), explained: 0 }) })
  // "给修空调的也写过" is none of those that were told.
  const { text, names, explained, rows, isVague, last } = next && next.rows.length ? next : tell()
  // What was told before may come from a table that this question alone wouldn't open.
  const table = all.find(({ name }) => name === names.at(-1))?.table
  const whole = rows.length === 1 && table?.whole ? `${table.call(rows[0] as never).replace(/（[^（）]*了）$/, '')}：${table.whole(rows[0] as never)}` : undefined
  return { answer: { text, suggestions: [...new Set(names.flatMap(name => pages[name]))], isOwn: true, isMissing: !rows.length, priced: names.at(-1) === 'cart' ? inCart(asker, rows as Line[]) : undefined, thread: { names, last, whole } }, explained, isNothing: isVague || !rows.length }
}

const LOGIN_FIRST: Answer = { text: '登录以后，你的订单、券、会员卡和余额我都能帮你查。', suggestions: [toLogin] }

export const fromRecords = (...likely: string[]): Telling => (asker, question) =>
  isKnown(asker) ? tellRecords(asker, question.words.replace(/[吗不没]$/, ''), () => name => Number(likely.includes(name))).answer : LOGIN_FIRST

/** So much of it they must understand. */
const LEAST = 0.7
/** Who asks on about them has said already what they speak of. */
const ASKED_ON = 0.5
/** What shops offer to all is asked of them: "烤串那个优惠". */
const OFFERS = /优惠(?!券)|招|[能可]领的|^(?:附近|周边|本地)(?!.*我)/
/** How pocket money is spent stands in no record, nor what is still to be done: "零钱在哪里用", "红包只能在一家店用吗", "取消我的保洁预约". */
const HOW = /^我?(?:要|想)?写评价|^(?:帮?我|想|要不?|干脆|那|就|还是)*取消(?!了|的|过)|(?:零钱|余额)在?哪[里儿]?[能可以]*用|红包[^，。]*[一那哪][^，。]*用/
/** So sure it must be that they speak of their own things, where their words don't say so. */
const SURE = 0.5
/** So sure that they look for something in the town. */
const SURELY = 0.97

type Wishes = Heard<string>['wishes']

/** Whatever else it sounds like: "我给哪家店打的分最低" looks for no shop. `only` names the tables that may tell. */
export function tellMine(asker: Own, { words, said, thread }: Pick<Question, 'words' | 'said'> & { thread?: Thread }, wishes: Wishes, only?: string[]): Answer | undefined {
  const own = wishes.filter(({ name }) => tables[name])
  const isTheirs = speaksOfTheirs(said.about)
  const isMine = thread !== undefined || own.reduce((all, { sure }) => all + sure, 0) >= SURE || isTheirs || isOfAnother(asker, words)
  // "现在还有吃的没" looks for food, and for no record of it.
  const [{ name, sure }] = wishes
  const isOfTown = needs.has(name) && sure >= SURELY && !/我|券|卡|那[张笔次单]|上[次回]/.test(words) && !thread
  if (!isMine || isOfTown || OFFERS.test(words) || HOW.test(words)) return undefined
  // "那张咖啡卡怎么不能用了"
  const why = whyOff(tablesOf(asker, words), words.replaceAll(' ', '，'))
  if (why) return { text: why, suggestions: [], isOwn: true }
  const likely: Likely = () => name => own.reduce((all, wish) => tables[wish.name]!.includes(name) ? all + wish.sure / 4 : all, 0)
  const { answer, explained, isNothing } = tellRecords(asker, words, likely, { thread, only })
  // Who has none of it, and doesn't speak of themselves, asks the town.
  return explained >= (thread ? ASKED_ON : LEAST) && !(isNothing && !isTheirs && !thread) ? answer : undefined
}
