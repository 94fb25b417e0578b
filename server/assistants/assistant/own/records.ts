/** What residents' own records answer: one engine reads all their tables, and the one that explains most of the question tells. */
import { sql } from 'drizzle-orm'
import type { ChatSuggestion } from '../../../../src/types/chat'
import { members } from '../../../identity/accounts/tables'
import type { Heard } from '../../../tools/hearing/listener'
import { vocabulary } from '../../../tools/hearing/needs'
import { read } from '../../../tools/hearing/said'
import { answer, type Likely } from '../../records/answer'
import { questionsIn } from '../../records/clauses'
import type { Ability, Question, Telling } from '../abilities/ability'
import type { Answer } from '../answer'
import { myClubs, myCoupons, myFootprints, myOrders, myPayments, myProfile, toLogin } from '../tell/pages'
import { asks, opens } from '../tell/suggestions'
import { isKnown, type Own } from './shops'
import { tablesOf } from './tables'

const myCards = opens('我的会员卡', '/pages/my/my-cards')
const myPosts = opens('我的帖子', '/pages/community/community?tab=mine')
const myMessages = opens('消息列表', '/pages/chat/messages')
const myBalance = opens('余额明细', '/pages/my/balance-detail')

/** The pages that show the same. */
const pages: Record<string, ChatSuggestion[]> = {
  spending: [myPayments, myFootprints], orders: [myOrders], coupons: [myCoupons, asks('券怎么用')], cards: [myCards], cardUses: [myCards], plans: [myCards], clubs: [myClubs], wallet: [myBalance], balance: [myBalance, asks('今天有红包吗')],
  reviews: [myFootprints], posts: [myPosts], remarks: [myPosts], letters: [myMessages], talks: [myMessages], followed: [opens('我的互动', '/pages/my/my-interaction')], cart: [opens('购物车', '/pages/mall/cart')], points: [myProfile], account: [opens('手机认证', '/pages/my/bind-phone')],
}

const KIN = '爱人|妈妈?|爸爸?|[爷奶]{2}|外[公婆]|儿子|女儿|姐姐?|妹妹?|哥哥?|弟弟?|朋友|同事|婆婆|邻居|闺蜜'
const THINGS = '余额|零钱|券|卡|订单|预约|积分|消费'
/** "我妈上个月花了多少", "小满的余额" */
const ANOTHERS = new RegExp(`(?:^|[ 查看])(?:(?:我的?)?(${KIN})[^ 我的]{0,3}|([^ 我你您这那的]{2,6}))(?:最近|昨天|上[个周次]?[月周]?|这个?月|一共)?(?:的(?:会员|储值|优惠)?(?:${THINGS})|[^ 我的]{0,8}(?:买|花|订|约|领|消费)[了过])(?![^ ]*我)`)

function isOfAnother({ store, member }: Own, words: string): boolean {
  const [, kin, name] = ANOTHERS.exec(words) ?? []
  return kin !== undefined || name !== undefined && name !== member.nickname && !vocabulary().get(name) && store.has(members, sql`${members.nickname} like ${`%${name}`}`)
}

interface Told { answer: Answer; /** How much of the question was understood. */ explained: number }

function tellRecords(asker: Own, { words, earlier }: Pick<Question, 'words'> & Partial<Question>, likely: Likely, only?: string[]): Told {
  if (isOfAnother(asker, words)) return { answer: { text: '别人的记录我不能查，只能查你自己的。', suggestions: [myOrders] }, explained: 1 }
  const all = tablesOf(asker, earlier ?? words).filter(({ name }) => only?.includes(name) ?? true)
  // Who goes on stays with the same things.
  const before = earlier && answer(all, earlier, { likely }).names
  const { text, names, explained } = answer(before ? all.filter(({ name }) => before.includes(name)) : all, words.replaceAll(' ', '，'), { likely, earlier })
  return { answer: { text, suggestions: [...new Set(names.flatMap(name => pages[name]))] }, explained }
}

export const fromRecords = (...likely: string[]): Telling => (asker, question) =>
  isKnown(asker) ? tellRecords(asker, { ...question, words: question.words.replace(/[吗不没]$/, '') }, name => Number(likely.includes(name))).answer : { text: '登录以后，你的订单、券、会员卡和余额我都能帮你查。', suggestions: [toLogin] }

/** They speak of what they did or have, not of what they want. */
const MINE = /[那这]张[^ ]*券|[那这哪]条[^ ]*(?:帖|评价)|[预接][约下][的来]|(?:阿姨|师傅)[^ ]{0,4}(?:哪一?天|几点|什么时候)(?:来|到)|那[次回笔]|[^ 的张个些领用优惠代金有把和多少几张]{2}券(?!.*(?:有没有|哪[里家个]))|我(?:的|有|那|这张|上[次回]|[^ ]{0,6}(?:帖|券|卡|预约|订单|评价|积分|余额)|[^ ]{0,10}(?<![能以想要])[花买付吃喝去做约订写发领用充打评论价夸关剪洗说聊][了过的得钱]|[^ ]{0,6}(?:加入|入会|关注|绑|注册))|上一?[次回]|最近一[次回笔]|·[^ ]{0,12}[花买付吃喝去做约订用充刷](?:[了过得]|的(?! |$|店|地方))|[填留]的|卡[^ ]*[买办]的|[回找][^ ]{0,2}我|有[^ ]*(?:通知|消息)|消息[^ ]*说|[花付充][了过](?:多少|几)|还[要差][^ ]{0,3}(?:多少|几)分|[给跟和]我[^ ]{0,4}[发回送说聊讲][了过的]/
/** How something is done, or whether it may be; not how things stand. */
const POLICY = /要付|到哪[了里]|送到|到了[吗没]|还没[到送来好]|没[到收][账到]|有[什啥]么?用|能抵|钱[^ ]*还能[^ ]几|够[^ ]*[买做吃喝换付洗剪]|[退丢坏]|怎么(?!没|只|才|来的|回的|[^ ]*(?:看不|没|不见))|如何|能不能|可不可以|可以|会不会|要不要|为什么|哪里?[看找点]|[能会要得][^ ]*[吗不没](?= |$)|[想让]/
/** One of theirs that they point to stands one way or another: "那张券还能用吗". */
const POINTED = /[那这][张个笔条次]|[^ 的张个些领用优惠代金有把和多少几张]{2}券/
/** So much of it they must understand. */
const LEAST = 0.7

/** Of which tables they speak who were heard to want this. */
const tables: Partial<Record<string, string[]>> = {
  spending: ['spending'], orders: ['orders'], cancel: ['orders'], coupons: ['coupons'], couponUse: ['coupons'], cards: ['cards', 'cardUses', 'clubs'], recharge: ['plans', 'cardUses'], balance: ['balance', 'wallet'], points: ['points'],
  reviewing: ['reviews'], posting: ['posts'], unposting: ['posts', 'remarks'], chats: ['letters', 'talks'], phone: ['account'], following: ['followed'], cart: ['cart'],
}
/** What shops offer to all is asked of them: "烤串那个优惠". */
const OFFERS = /优惠(?!券)|招|[能可]领的/
/** So sure it must be that they speak of their own things, where their words don't say so. */
const SURE = 0.5

type Wishes = Heard<string>['wishes']

/** Whatever else it sounds like: "我给哪家店打的分最低" looks for no shop. `only` names the tables that may tell. */
export function tellMine(asker: Own, question: Pick<Question, 'words' | 'said' | 'earlier'>, wishes: Wishes, only?: string[]): Answer | undefined {
  const { words, said, earlier } = question
  const own = wishes.filter(({ name }) => tables[name])
  const isMine = earlier !== undefined || own.reduce((all, { sure }) => all + sure, 0) >= SURE || MINE.test(said.about) || isOfAnother(asker, words)
  if (!isMine || OFFERS.test(words) || POLICY.test(words) && !POINTED.test(words)) return undefined
  const { answer, explained } = tellRecords(asker, question, name => own.reduce((all, wish) => tables[wish.name]!.includes(name) ? all + wish.sure / 2 : all, 0), only)
  return explained >= LEAST ? answer : undefined
}

/** What their records hold is told before how something is done: "我约的是哪天，能改到下午吗" asks for both. */
export const withRecords = (name: string, ability: Ability): Ability => ({
  answer(asker, question) {
    const parts = isKnown(asker) ? questionsIn(question.words) : []
    const [state, policy] = [false, true].map(is => parts.filter(part => POLICY.test(part) === is).join(' '))
    const told = state && policy && isKnown(asker) ? tellMine(asker, { words: state, said: read(state) }, [{ name, sure: 1 }], tables[name]) : undefined
    const rest = ability.answer(asker, told ? { ...question, text: policy, words: policy } : question)
    return told ? { ...rest, text: `${told.text}\n${rest.text}`, suggestions: [...rest.suggestions, ...told.suggestions] } : rest
  },
})
