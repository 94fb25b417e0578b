/** A resident's member cards and clubs, and the cards that they could buy. */
import { sql } from 'drizzle-orm'
import { inYuan } from '../../../billing/money/amounts'
import { searchAmong } from '../../../catalog/shops/search'
import type { Shop } from '../../../catalog/shops/tables'
import { dayAfter, startOf } from '../../../core/town-time'
import { cardBenefit, standingOf } from '../../../loyalty/cards/record'
import { type Card, cardMoves, cards, cardTemplates } from '../../../loyalty/cards/tables'
import { isOffered } from '../../../loyalty/cards/trades'
import { shopMembers } from '../../../loyalty/members/tables'
import { plansOf } from '../../../loyalty/recharge-plans'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import type { Days } from '../../../tools/hearing/period'
import type { Said } from '../../../tools/hearing/said'
import { type Question, type Rather, ratherIn } from '../abilities/ability'
import type { Answer } from '../answer'
import { type Asker, districtOf } from '../asker'
import { shopsNamed } from '../hear/names'
import { lines } from '../tell/lines'
import { myClubs } from '../tell/pages'
import { asks, opens } from '../tell/suggestions'
import type { Asked } from './asked'
import { dateWords } from './rows'
import { callShops, type Meant, type Own, shopCalled, soldWords } from './shops'

const MOST = 4
/** Asks of the club, not of the cards that it sells. */
const CLUB = /会员[吗么不没]|入的?会|加入|几家[^ ]*会员|哪些[^ ]*会员(?!卡)|是不是[^ ]*会员(?!卡)/
const myCards = opens('我的会员卡', '/pages/my/my-cards')

export const cardMatters: Rather[] = [
  [/别的?店|别家|其他店/, '我的会员卡能在别的店用吗', '不能，卡只能在办的那家店用。'],
  [/换成|换别的/, '会员卡能不能换成别的项目', '次卡只能用在卡上写的项目；能不能换别的，由店家定，打电话问一声。'],
  [/换[^ ]{0,3}手机|新手机|换号/, '换了新手机，会员卡还在不在', '还在：卡跟着账号走，用原来的手机号或者微信登录就能看到。'],
  [/退[了出掉]?[^ ]{0,6}会员?(?!卡).*(?:卡|还在|还能)/, '退了会员，卡里的钱还在不在', '还在：退会不动你的卡和券，以后也能重新加入。'],
  [/倒闭|跑路|关门了|店没了/, '办的卡店倒闭了怎么办', '店关了的，先打它的电话；找不到人就打 12315，余额和付款记录截图留好。'],
  [/转[给让]|送给|给[^ ]{1,5}用|借给|一家人|共用|一起用|能用我的|能刷我|用别人|(?:爱人|[他她]|妈|爸|姐).{0,6}能不?能?用|能不能用|退[^ ]{0,3}[钱卡]|能退|停一|停卡|合成|名字改/, '我的卡能给别人用吗', '能不能给别人用、转让、先停或退钱，由店家定，打电话问一声。'],
  [/丢了|不见|找不到|手机尾号|报手机|实体|塑料|纸/, '会员卡找不到了', 'App里的卡丢不了：打开“我的会员卡”点一下，把二维码给店家扫。店里发的实体卡丢了，找店家补。'],
  [/二维码|会员码|出示|扫/, '我的会员卡二维码在哪,前台等着扫呢', '打开“我的会员卡”点一下，二维码和卡号就出来了，给前台扫就行。'],
  [/没有?我|没看[见到]|看不到|没加上|没到|还是0|送的|送20|弄到手机|绑/, '充了200说送20,没见着那20', '下面没有的，就是店里还没记到你的账号上：带着付款记录，请店家补上。'],
  [/几折|打折|会员价|折扣/, '我这卡打几折', '会员打几折由店家定，结账前问一声。'],
  [/集点|集杯|盖章|十个章|水票|课/, '奶茶店的集杯卡还差几杯', '店里自己盖章、记次数的，这里看不到，问店家。'],
  [/过期[^ ]*(?:钱|还|算)|清零|利息/, '卡里的钱不用会不会清零', '到期以后剩下的还算不算，由店家定，快到期了先去用掉或者问一声。'],
]

const leftWords = (card: Card) => card.kind === 1 ? `余额${inYuan(card.balance)}元` : card.kind === 2 ? `剩${card.usesLeft}次` : '期限内不限次'

/** What was last taken off a card, for who thinks that something is missing. */
function lastUse({ store }: Own, { id, kind }: Card, period?: Days): string {
  if (period) return `，${period.name}用了${store.count(cardMoves, [{ cardId: id, kind: 'use' }, sql`${cardMoves.at} >= ${startOf(period.from)} and ${cardMoves.at} < ${startOf(dayAfter(period.to, 1))}`])}次`
  const used = store.first(cardMoves, { cardId: id, kind: 'use' }, '-id')
  return used ? `，最近一次是${dateWords(used.at)}用了${kind === 1 ? `${inYuan(-used.amount as typeof used.amount)}元` : `${-used.uses || 1}次`}` : '，还没用过'
}

/** What one may ask of a card, in the order in which it is told. */
const facets: [said: RegExp, tell: (card: Card, asker: Own) => string][] = [
  [/(?:哪一?天|什么时候|几号)[^ ]*[买办充]|[买办]的|充了多少|一共充|花了多少/, ({ id }, { store }) => {
    const paid = store.all(cardMoves, { cardId: id, kind: ['sale', 'recharge'] })
    return `${dateWords(paid[0]?.at ?? new Date().toISOString())}办的，付了${inYuan(paid.reduce((sum, move) => sum + move.paid, 0) as typeof paid[0]['paid'])}元`
  }],
  [/用掉多少|用了多少|一共用/, ({ id, kind }, { store }) => {
    const used = store.all(cardMoves, { cardId: id, kind: 'use' })
    return kind === 1 ? `用掉${inYuan(-used.reduce((sum, move) => sum + move.amount, 0) as typeof used[0]['amount'])}元` : `用掉${used.length}次`
  }],
  [/[剩余]|还能|还有(?!没有)|几[次杯]|多少(?:钱|次|杯)/, card => leftWords(card)],
  [/到期|过期|期限|有效|为止|哪一?天|什么时候|多久/, ({ expiresAt }) => !expiresAt ? '没有到期的日子' : expiresAt < new Date().toISOString() ? `${dateWords(expiresAt)}已经过期了` : `到${dateWords(expiresAt)}`],
  [/用过|用了|扣了?|上[次回][^ ]{0,2}用/, (card, asker) => lastUse(asker, card).slice(1)],
  [/卡号/, ({ number }) => `卡号${number}`],
]

/** Their card there that can be used: its first words are what was asked of it. */
function tellCard(asker: Own, there: { card: Card; status: number }[], clauses: Said[]): string {
  const isOver = clauses.some(({ about }) => /过期(?:了)?的|过了期/.test(about))
  const [one, ...others] = there.filter(({ status }) => status === (isOver ? 3 : 1))
  const over = there.filter(({ status, card }) => !isOver && status === 3 && card.expiresAt)
  const told = one && !others.length ? [...new Set(clauses.flatMap(({ about }) => facets.filter(([said]) => said.test(about)).map(([, tell]) => tell(one.card, asker))))] : []
  return told.length ? `${told.join('，')}：${shopCalled(asker.store, one.card.shopId)}的${one.card.name}。${over.map(({ card }) => `另一张${dateWords(card.expiresAt!)}已经过期了，剩下的还算不算要问店家。`).join('')}` : ''
}

function noCardOf({ shop: { name, phone }, sure }: Meant): string {
  return sure ? `你在${name}没有会员卡。` : `没查到你说的那张卡，店里自己记的要问店家${phone ? `，要是${name}的，打${phone}` : ''}。`
}

export function tellCards(asker: Own, { said, clauses, shop, rather }: Asked): Answer {
  const { about, days: [period] } = said
  const { store, member } = asker
  const all = store.all(cards, { memberId: member.id }, { order: '-id' }).map(card => ({ card, ...standingOf(card) }))
  const meant = shop(all.map(({ card }) => card.shopId))
  const there = all.filter(({ card }) => card.shopId === meant?.shop.id)
  // "哪张储值卡余额最多" asks of no other cards.
  const kind = /次卡|[剩还].{0,2}几次/.test(about) ? 2 : /储值|余额/.test(about) ? 1 : undefined
  const own = there.length ? there : all
  const isOfKind = own.some(({ card }) => card.kind === kind)
  const held = isOfKind ? own.filter(({ card }) => card.kind === kind) : own
  const called = !isOfKind ? '会员卡' : kind === 2 ? '次卡' : '储值卡'
  const memberships = store.all(shopMembers, { memberId: member.id, leftAt: null })
  const joined = memberships.map(({ shopId }) => shopCalled(store, shopId))
  const clubs = joined.length ? `你是${joined.slice(0, 5).join('、')}${joined.length > 5 ? `等${joined.length}家店` : ''}的会员。` : '你还没有加入店铺的会员。'
  const membership = meant?.sure && /会员[吗么不没]/.test(about) ? `${joined.includes(meant.shop.name) ? '是的，你是' : '你还不是'}${meant.shop.name}的会员。` : ''
  const advice = rather(cardMatters)?.text
  const missing = membership || (meant && !there.length && !advice ? noCardOf(meant) : '')
  if (CLUB.test(about)) {
    const own = memberships.find(({ shopId }) => shopId === meant?.shop.id)
    const text = meant?.sure ? own ? `是的，你是${meant.shop.name}的会员，${dateWords(own.joinedAt)}加入的。` : `你还不是${meant.shop.name}的会员。` : `${joined.length}家：${clubs}`
    return { text, suggestions: [myClubs] }
  }
  if (!held.length) return { text: `${missing || '你在App里还没有会员卡。'}${advice ?? clubs}`, suggestions: [myClubs, myCards] }
  // "哪张快到期了", "几张还能用"
  const usable = all.filter(({ status }) => status === 1)
  if (!there.length && /哪张[^ ]*(?:到期|过期)|快到期/.test(about)) {
    const next = usable.filter(({ card }) => card.expiresAt).sort((a, b) => a.card.expiresAt! < b.card.expiresAt! ? -1 : 1).at(0)
    return { text: next ? `${shopCalled(store, next.card.shopId)}的${next.card.name}最先到期，${dateWords(next.card.expiresAt!)}。` : '能用的卡都没有到期的日子。', suggestions: [myCards] }
  }
  const count = /几张/.test(about) ? `${usable.length}张能用。` : ''
  const asked = period ? '' : tellCard(asker, there, clauses)
  if (asked) return { text: `${advice ?? ''}${asked}`, suggestions: [myCards, ...callShops([meant?.shop])] }
  const asksForUse = /少了|不对|对不上|被别人|记得|用了几|用过几|扣/.test(about)
  const told = lines(held.slice(0, MOST), ({ card, status, text: state }) => {
    const left = status === 1 ? `${leftWords(card)}，${card.expiresAt ? `${dateWords(card.expiresAt)}到期` : '不会过期'}` : state
    return `${shopCalled(store, card.shopId)}的${card.name}：${left}${/卡号/.test(about) ? `，卡号${card.number}` : ''}${asksForUse ? lastUse(asker, card, period) : ''}`
  })
  const unknown = there.length && !advice && said.wants.yesNo ? `这一点卡上没写，打电话问店家${meant?.shop.phone ? `：${meant.shop.phone}` : ''}。` : ''
  return { text: `${missing}${advice ?? ''}${unknown}${count}你${there.length ? '在那里' : ''}有${held.length}张${called}：${told}${advice || there.length ? '' : `\n${clubs}`}`, suggestions: [myCards, ...there.length ? callShops([meant?.shop]) : [], myClubs] }
}

export const joining: Rather[] = [
  [/一个东西|区别|什么意思|是什么|怎么个意思|么意思|搞糊涂/, '会员和不是会员有什么区别', '会员是免费加入的，能收到那家店的券和通知；会员卡要花钱买：储值卡存钱、次卡算次数、期限卡在日子里不限次。'],
  [/好处|有什么用|有用|打折|几折|折扣|便宜|值不值/, '会员有什么好处', '加入会员不要钱，能收到那家店的券、红包和通知；结账打不打折，由店家定。'],
  [/给.{0,4}(?:妈|爸|外婆|奶奶|爷爷|老人|他|她|爱人)|送她|送他|没有?智能手机/, '想给爸爸也开个会员,他没有智能手机', '卡办在谁的账号上就归谁：让他自己登录来开，或者到店请店家办在他名下。'],
  [/身份证|本地/, '办会员要身份证吗', '不要身份证，登录就能加入，也能买卡。'],
]
const JOIN = '加入会员不要钱：点下面的按钮就行。'
const joins = ({ id, name }: Shop) => opens(`加入${name}`, `/pages/member/join-preview?business_id=${id}`)

/** The cards on sale of the shop that they name, of those that sell what they name, or else some of the district. */
export function tellCardsOnSale(asker: Asker, question: Question): Answer {
  const { store, town, district } = asker
  const [named] = shopsNamed(town, question.text)
  const sold = store.all(cardTemplates, { listed: true }, { order: 'price' }).filter(template => isOffered(store, template))
  const sellers = town.shops.filter(shop => shop.open && sold.some(({ shopId }) => shopId === shop.id) && (named ? shop === named.shop : districtOf(shop) === district))
  const words = named ? [] : soldWords(question.text.replace(/办(?:一?张|个)?|会员/g, ' '))
  const fitting = words.length ? searchAmong(store, 'shop', sellers, [words]).map(({ row }) => row) : []
  const list = (fitting.length ? fitting : sellers).slice(0, MOST)
  const told = list.map(shop => lines(sold.filter(({ shopId }) => shopId === shop.id).slice(0, list.length > 1 ? 1 : MOST), card => `${shop.name}的${card.name}：${inYuan(card.price)}元，${cardBenefit(card)}`)).join('')
  return {
    text: `${ratherIn(question, joining)?.text ?? JOIN}${told ? `能买的卡有：${told}\n在店铺页面的“会员卡”里开通，去得勤才划算。` : named ? `${named.shop.name}没有在App里卖卡。` : ''}`,
    suggestions: [...(named ? [named.shop] : (list.length ? list : town.shops).slice(0, 2)).map(joins), ...named && told ? [opens(`看${named.shop.name}`, `/pages/mall/business-detail?id=${named.shop.id}`)] : [], myClubs],
  }
}

/** How a card is filled, and what its shop gives on top. */
export function tellRecharge(asker: Own, { said: { about }, shop }: Asked): Answer {
  const { store, member } = asker
  const own = store.all(cards, { memberId: member.id, kind: 1 }).filter(card => standingOf(card).status === 1)
  if (/没到|到账|还是0|没有钱|扣了|断网/.test(about)) {
    return { text: `${own.length ? `${own.map(card => `${shopCalled(store, card.shopId)}的${card.name}现在有${inYuan(card.balance)}元`).join('，')}。` : '没查到你有储值卡。'}刚付的等一分钟再看；还是没有，带着微信的付款记录找那家店补上。`, suggestions: [myCards] }
  }
  if (/零钱|余额[^ ]*充/.test(about)) return { text: '不能：零钱只能在店里付款时抵扣，充卡用微信付。', suggestions: [myCards] }
  if (!own.length) return { text: '能充值的是店里的储值卡，你现在还没有；零钱余额不能充，只有领到的红包会进去。', suggestions: [asks('哪些店可以办会员卡'), myCards] }
  // "再充两千送多少", "充一千卡里一共有多少"
  const sum = numberOf(new RegExp(`充[^ ]{0,2}?(${NUMBER})`).exec(about)?.[1] ?? '0') * 100
  const meant = own.find(({ shopId }) => shopId === shop(own.map(card => card.shopId))?.shop.id) ?? own[0]
  const plan = sum ? plansOf(store, meant.shopId, { enabled: true }).filter(({ paid }) => paid <= sum).sort((a, b) => b.paid - a.paid).at(0) : undefined
  const filled = !sum ? '' : `${plan?.gift ? `送${inYuan(plan.gift)}元` : '没有送的'}，充${sum / 100}元以后${meant.name}里一共有${(meant.balance + sum + (plan?.gift ?? 0)) / 100}元。`
  const gifts = [...new Set(own.map(({ shopId }) => shopId))].map(shopId => lines(plansOf(store, shopId, { enabled: true }), ({ paid, gift }) => `${shopCalled(store, shopId)}充${inYuan(paid)}元${gift ? `送${inYuan(gift)}元` : '，没有赠送'}`)).join('')
  return { text: `${filled}在“我的会员卡”里点开${own.map(({ name }) => name).join('、')}，点“充值”，充多少都行。${gifts ? `现在的优惠：${gifts}` : '现在没有充值送钱的活动。'}`, suggestions: [myCards] }
}
