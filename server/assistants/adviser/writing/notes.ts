/** What a shop tells people besides what it sells. What they tell is said in their own words; only what they leave open is a blank, or goes without saying. */
import { festivalIn } from '../advice/festivals'
import { apology, closing, DAYS, dealing, found, greeting, hiring, replying, type Wanted } from './telling'

const intro = ({ name, shop, told }: Wanted) => `${name}：${told ? `${told}。` : shop.intro || '在__（哪条街），做__做了__年，东西实在，人也好说话。'}${shop.address ? `在${shop.address}` : ''}${shop.hours ? `，${shop.hours}开门` : ''}，路过进来坐坐。`

function notice({ name, said, told }: Wanted): string {
  if (!told) return `各位客人：${DAYS.exec(said)?.[0] ?? '__月__日'}起，${name}__（什么事）。有什么不清楚的，来店里或打电话问我，谢谢！`
  if (/完了|晚点|晚一点|坏|停|没有|不[能卖做收]/.test(told)) return `跟大家说一声：${told}。给您添麻烦了，谢谢体谅！——${name}`
  return /短信|消息|会员|老客|老顾客|客人/.test(said) ? `您好，我是${name}。${told}。有空来坐坐！` : `跟街坊说一声：${told}。${name}等您来！`
}

/** By the questions that name them. */
export const notes: Record<string, (wanted: Wanted) => string> = {
  写个祝福: greeting, 写个道歉: apology, 写个招聘: hiring, 写个放假通知: closing, 写个活动通知: dealing, 写个店铺介绍: intro, '写个通知，说件事': notice,
  写个搬家通知: ({ name, said, told }) => `${name}搬家啦${told ? `：${told}。` : `，新店在${found(/搬到(?!新)([^，,。 ]+)/, said, '__')}，`}还是原来的人、原来的味道，来认个门吧！`,
  写个涨价通知: ({ name, said, told, product }) =>
    `各位客人：${told ?? `${DAYS.exec(said)?.[0] ?? '__月__日'}起${name}的${product ?? '__（哪几样）'}每份加${found(/涨([\d一二两三四五六七八九十]+[块元毛])/, said, '__元')}`}。材料涨了，我们不想减料，谢谢您体谅！${told ? `——${name}` : ''}`,
  帮我回客人一句: wanted => `${replying(wanted)}在商户中心的“客户消息”里发给他。`,
  写句感谢的话: ({ name }) => `谢谢您一直照顾${name}。有您常来，我们才开得下去。有空来坐坐！`,
  '请客人写好评，怎么说': ({ name }) => `谢谢您来${name}。觉得好，请在App里给我们写一句评价；哪里不好，直接告诉我，我来改。`,
  写句话喊老客回来: ({ name }) => `好久没见您来了，${name}一直给您留着位子。这两周有空来坐坐！`,
  '提醒会员来用券，写一条': ({ name, said }) => `您手里还有${name}的${/卡/.test(said) ? '卡' : '券'}，快到期了，这几天来用掉吧！`,
  写句话叫客人续卡: ({ name }) => `您在${name}的卡快用完了，下次来续一张，还是老样子给您留着。`,
  写个失物招领: ({ name, told }) => `${told ?? '有位客人的__落在店里了'}。是您的，请到${name}来拿，说说它是什么样的。`,
  写个禁止吸烟的牌子: ({ name, said }) => `温馨提示：${found(/((?:禁止|请勿|小心|不要)[^，,。的]+)/, said, found(/提醒(?:客人|大家)([^，,。的]+)/, said, '__'))}，谢谢您！——${name}`,
  '请客人扫码入会，写一句': ({ name }) => `扫一下这个码，就是${name}的会员：上新和优惠先告诉您。`,
  写个照常营业的通知: ({ name, said, shop }) => `${festivalIn(said) ?? '这几天'}${name}照常开门${shop.hours && `，${shop.hours}`}，欢迎来坐坐！`,
  写句欢迎的话: ({ name }) => `欢迎来${name}！随便看看，有什么想要的跟我说。`,
}

/** What they want to have said: all of their sentence but the wish itself, and how it should sound. */
const WISH = /写|编|拟|[想来]\S?[个句条段]|帮|发[个条给]|文案|朋友圈|怎么(?:说|讲)/
const MANNER = /^(?:介绍(?:一下)?我|别|不要|莫|短|太|语气|措辞|喜庆|热情|简单|显眼|显得|我[是想]|请|要.{0,6}[点些一]的?$)|\S字$|字以内|(?<!盘|\d|[午上晨二两三四五六七八九十]|[午上晨]一)[点些]的?$|什么|怎么|哪|行不行|可以[吗不]|用的?$|口气/
const LEAST = 4
/** "发个告示说咖啡机坏了", "写几个字贴门口明天不开门". */
const SAID = /(?:就?说(?!明|一声怎)|讲|告诉(?:大家|客人|会员|老客)|贴\S{0,3}[口上])[，,：:]?([^，,。：:]{4,})$/

const BEFORE = /^(?:就?说|顺便(?:提|说)?(?:一?下)?|(?:告诉|通知)(?:大家|客人|会员)|[喊叫让]大家)/

export function toldIn(said: string): string | undefined {
  const parts = said.split(/[，,。：:；;！!\s]+/).flatMap(part => WISH.test(part) ? SAID.exec(part)?.[1] ?? [] : part.length > 2 && !MANNER.test(part) ? part.replace(BEFORE, '') : [])
  const told = parts.filter(part => !/^.{1,3}的$/.test(part)).join('，')
  return told.length < LEAST ? undefined : told
}
