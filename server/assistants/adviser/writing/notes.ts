/** What a shop tells people besides what it sells. What they tell is said in their own words; only what they leave open is a blank, or goes without saying. */
import { festivalIn } from '../advice/festivals'
import { card } from './cards'
import { apology, closing, DAYS, dealing, found, greeting, hiring, matterOf, replying, type Wanted } from './telling'

/**
 * Without an intro the merchant gets a sentence with blanks to fill in; a missing address or
 * missing hours are left out silently.
 */
function intro({ name, shop, told }: Wanted): string {
  const about = shop.intro || '在__（哪条街），做__做了__年，东西实在，人也好说话。'
  const where = `${shop.address ? `在${shop.address}` : ''}${shop.hours ? `，${shop.hours}开门` : ''}`
  return `${name}：${told ? `${told}。` : ''}${about}${where}，路过进来坐坐。`
}

/** What is replaced or given back needs to be known by when. */
const PROMISE = /包[赔退换]|[赔退]换|无理由/

function notice(wanted: Wanted): string {
  const { name, said } = wanted
  const matter = matterOf(wanted)
  // With nothing named and nothing told, only a day found in the question is kept, and the rest
  // stays blank.
  if (!matter) return `各位客人：${DAYS.exec(said)?.[0] ?? '__月__日'}起，${name}__（什么事）。有什么不清楚的，来店里或打电话问我，谢谢！`
  // This has to come before the test for trouble: "坏果包赔" holds 坏, so the next line would turn the
  // promise into an apology.
  if (PROMISE.test(matter)) return `${matter}：收到后__小时内发现不对，拍张照发给我们，补一份或者退钱，您说了算。——${name}`
  if (/完了|晚点|晚一点|坏|停|没有|不[能卖做收负]/.test(matter)) return `跟大家说一声：${matter}。给您添麻烦了，谢谢体谅！——${name}`
  return /短信|消息|会员|老客|老顾客|客人/.test(said) ? `您好，我是${name}。${matter}。有空来坐坐！` : `跟街坊说一声：${matter}。${name}等您来！`
}

/** By the questions that name them. */
export const notes: Record<string, (wanted: Wanted) => string> = {
  写句卡片上的话: card, 写个祝福: greeting, 写个道歉: apology, 写个招聘: hiring, 写个放假通知: closing, 写个活动通知: dealing, 写个店铺介绍: intro, '写个通知，说件事': notice,
  // "搬到新店" names no place, so the lookahead refuses it and the blank stays.
  写个搬家通知: ({ name, said, told }) => `${name}搬家啦${told ? `：${told}。` : `，新店在${found(/搬到(?!新)([^，,。 ]+)/, said, '__')}，`}还是原来的人、原来的味道，来认个门吧！`,
  // What they told replaces day, product and amount together, and is then signed, as the built
  // sentence already holds the name. "奶茶涨一块" gives 每份加一块.
  写个涨价通知: ({ name, said, told, product }) =>
    `各位客人：${told ?? `${DAYS.exec(said)?.[0] ?? '__月__日'}起${name}的${product ?? '__（哪几样）'}每份加${found(/涨([\d一二两三四五六七八九十]+[块元毛])/, said, '__元')}`}。材料涨了，我们不想减料，谢谢您体谅！${told ? `——${name}` : ''}`,
  写个解释: ({ name, said, told }) => `常有客人问，为什么${told ?? found(/为[什啥]么?([^，,]{4,})/, said, '__')}：因为__（原因）。谢谢您理解！——${name}`,
  帮我回客人一句: wanted => `${replying(wanted)}在商户中心的“客户消息”里发给他。`,
  // Told words that hold 谢 are dropped, or the note would give thanks twice.
  写句感谢的话: ({ name, told }) => `谢谢您一直照顾${name}。${told && !/谢/.test(told) ? `${told}，我们都记着` : '有您常来，我们才开得下去'}。有空来坐坐！`,
  '请客人写好评，怎么说': ({ name }) => `谢谢您来${name}。觉得好，请在App里给我们写一句评价；哪里不好，直接告诉我，我来改。`,
  写句话喊老客回来: ({ name }) => `好久没见您来了，${name}一直给您留着位子。这两周有空来坐坐！`,
  '提醒会员来用券，写一条': ({ name, said }) => `您手里还有${name}的${/卡/.test(said) ? '卡' : '券'}，快到期了，这几天来用掉吧！`,
  写句话叫客人续卡: ({ name }) => `您在${name}的卡快用完了，下次来续一张，还是老样子给您留着。`,
  写个失物招领: ({ name, told }) => `${told ?? '有位客人的__落在店里了'}。是您的，请到${name}来拿，说说它是什么样的。`,
  // A ban or warning is taken up to the next 的 or comma, so "禁止吸烟的牌子" gives 禁止吸烟. Failing that,
  // what follows 提醒客人 or 提醒大家 is used.
  写个禁止吸烟的牌子: ({ name, said }) => `温馨提示：${found(/((?:禁止|请勿|小心|不要)[^，,。的]+)/, said, found(/提醒(?:客人|大家)([^，,。的]+)/, said, '__'))}，谢谢您！——${name}`,
  '请客人扫码入会，写一句': ({ name }) => `扫一下这个码，就是${name}的会员：上新和优惠先告诉您。`,
  写个照常营业的通知: ({ name, said, shop }) => `${festivalIn(said) ?? '这几天'}${name}照常开门${shop.hours && `，${shop.hours}`}，欢迎来坐坐！`,
  写句欢迎的话: ({ name }) => `欢迎来${name}！随便看看，有什么想要的跟我说。`,
}
