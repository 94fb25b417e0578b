/** Who asks how to do something wants no figures, and who asks how many no way: what kind of answer the words want weighs with what they are like. */
import type { Heard } from '../../tools/hearing/listener'
import { advice } from './advice'
import type { Name } from './hearing'
import { records } from './records'
import { talk } from './talk'
import { ways } from './ways'
import { copy } from './writing'

/** What answers: a way to do it, figures, advice, or a text. */
type Kind = 'way' | 'figures' | 'advice' | 'text'
const all: [kind: Kind, abilities: object][] = [['text', copy], ['way', ways], ['figures', records], ['figures', { profit: talk.profit }], ['advice', advice]]
export const kindOf = (name: Name): Kind | undefined => all.find(([, abilities]) => name in abilities)?.[0]

const wants: [said: RegExp, ...kinds: Kind[]][] = [
  [/^(?!.*(?:能不能|可不可以|提前)).*(?:[写编拟](?!错|了|着|好)|文案|广告语|祝福|[起取想]个?.{0,4}名)/, 'text'],
  [/要不要|该不该|值不值|值得|划得来|划算|怎么(?:回|答)|不如|对不对|(?:什么|啥|么事|没有?|有)(?:好?办法|法子)|(?:哪|谁|什么).{0,5}(?:好|稳|合适|划)|热闹|多[赚卖]|搞.{0,3}活动/, 'advice'],
  [/[么样]办|怎么样?(?:让|把|叫)|怎么(?:跟|和)/, 'advice', 'way'],
  [/(?:怎么|咋|如何)(?:才能?|能|把|去|给|让|跟)?(?:[停改设弄搞加删发退开关取做建用撤换传填写办](?!得)|找回)|[咋怎]么?[弄搞]|把.{1,14}(?:[改换]成|[停关删]掉)|能不能(?!看)|可不可以|能(?!看)[^，,]{1,10}[吗么不]$|(?:可以|行|能[设弄定改])(?:[吗么不]|不行)|在哪里?[设弄改填点]/, 'way'],
  [/怕|担心/, 'advice'],
  [/多少|几(?![天个]?[点号])|谁(?!.{0,3}能)|哪一?[个天款些位张](?!算)|一共|占/, 'figures'],
]
/** They want a way, advice or a text; "怎么没同步了" asks how it stands. */
const OTHERWISE = new RegExp([
  '也能', '必要', '了(?:[，,].*)?还能', '行不行', '写[一几两]?[个条句段]',
  '(?:怎么|如何|咋)(?!.{0,14}(?:没|断|不了|不到|不[^，,]{1,3}了)|.{0,4}停掉?了|回复?的|[写定说规][^，]{0,2}的|样|比)', '(?<!还)能不能(?!用|登|领|撑|够|卖到)', '可不可以', '可以[^，,]{0,4}吗', '(?<!还)能(?!用|登|领)[^，,]{1,12}[吗么不没]$', '(?<!还)能[发贴打开建设](?!多|几)', '要不要(?!钱)|该(?!店)|划[得不算]|值[得不]|合[适算]|(?<!最)好$|[不才]亏|几折|会不会(?!影响|自[己动]|晚|响)',
  '帮我[^查看算]|想[要让把给]|(?<!地址)在哪里?(?!多)|什么用|什么意思',
].join('|'))
/** The records know how something sells and whether it was used. */
const RECORDED = /(?:要不要|该不该|值不值得|值得|该)(?:再|继续|接着)?(?:续(?![张个])|再?发(?![点张个条])|多?进(?:一?点|货|些))/
const STANDS = /什么|啥|谁|哪|几|多少|好多|多久|多远|多大|还[能剩在有]|有没有|没有?$|[了着过]没|[吗没不吧]$|怎么|还是|是不是|会不会|要不要钱|(.)不\1/

/** Whether they want to know how something stands, and not how to change it. */
export function asksFigures(question: string): boolean {
  const plain = question.replace(/[\s?？。！!啊呀呢]+$/, '')
  return STANDS.test(plain) && !OTHERWISE.test(plain.replace(RECORDED, ''))
}

/** What they ask for, where the words show it. */
export const wanted = (question: string): Kind[] => wants.find(([said]) => said.test(question))?.slice(1) as Kind[] | undefined ?? []

/** The way that belongs to a thing which they name. */
const things: [said: RegExp, name: Name][] = [
  [/巡航/, 'howCruise'], [/营业额|流水|日报/, 'howLedger'], [/充值方案|充.{1,4}送/, 'howRecharge'], [/会员卡|储值卡|次卡/, 'howCard'], [/红包/, 'howPacket'], [/新人券/, 'howNewcomerCoupon'], [/券|打.{0,2}折|[一二三四五六七八九\d]折/, 'howCoupon'], [/站内信/, 'howLetter'], [/自媒体|帖/, 'howPost'],
  [/差评/, 'howReplyReview'], [/员工|店员/, 'howStaff'], [/预[订约]/, 'howOrders'], [/地址|店名|营业时间|客服电话|简介/, 'howShop'],
]

/** What has no kind, such as a danger, may be meant by any words. */
export const fits = (name: Name, kinds: Kind[]) => !kinds.length || [undefined, ...kinds].includes(kindOf(name))

/** So much less likely is a wish of the other kind. */
const OTHER_KIND = 0.25

/** Who asks how to end somebody's login wants no figures of them, however much of the sentence tells of those. */
export function weigh(heard: Heard<Name>, question: string): Heard<Name> {
  const kinds = wanted(question)
  if (!kinds.length) return heard
  const thing = kinds.includes('way') && things.find(([said, name]) => said.test(question) && heard.wishes.some(wish => wish.name === name))?.[1]
  const isOther = (name: Name) => !fits(name, kinds) || thing && thing !== name && things.some(([, other]) => other === name)
  const weighed = heard.wishes.map(({ name, sure }) => ({ name, sure: sure * (isOther(name) ? OTHER_KIND : thing === name ? 1 / OTHER_KIND : 1) }))
  const [before, after] = [heard.wishes, weighed].map(wishes => wishes.reduce((sum, { sure }) => sum + sure, 0))
  return { ...heard, wishes: weighed.map(({ name, sure }) => ({ name, sure: sure * before / after })).sort((a, b) => b.sure - a.sure) }
}
