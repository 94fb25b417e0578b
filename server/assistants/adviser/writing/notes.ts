/** What a shop tells people besides what it sells: each kind has its own form. */
import type { Shop } from '../../../catalog/shops/tables'
import { festivalIn, weatherIn } from '../advice/festivals'
import { apology, closing, DAYS, DEAL, dealing, found, greeting, hiring, type Wanted } from './telling'
import { isThing, NEW } from './thing'

const intro = ({ name, shop }: Wanted) => `${name}${shop.intro ? `：${shop.intro}` : '，在__（哪条街），做__做了__年，东西实在，人也好说话。'}${shop.address ? `在${shop.address}` : ''}${shop.hours ? `，${shop.hours}开门` : ''}，路过进来坐坐。`

type Forms = [said: RegExp, write: (wanted: Wanted) => string][]

const notes: Forms = [
  [/(?:请|让|邀请|求|叫).{0,8}(?:评价|好评)/, ({ name }) => `谢谢您来${name}。觉得好，请在App里给我们写一句评价；哪里不好，直接告诉我，我来改。`],
  [/祝福/, greeting],
  [DEAL, dealing],
  [/搬家|搬到|换地方|搬了|搬新/, ({ name, said }) => `${name}搬家啦，新店在${found(/搬到(?!新)([^，,。 ]+)/, said, '__')}，还是原来的人、原来的味道，来认个门吧！`],
  [/道歉|抱歉|对不起|赔礼|赔不是|道个歉/, apology],
  [/招(?!牌|呼|待|领|揽|生)|学徒/, hiring],
  [/不打烊|不休息|照常|不放假/, ({ name, said, shop }) => `${festivalIn(said) ?? '这几天'}${name}照常开门${shop.hours && `，${shop.hours}`}，欢迎来坐坐！`],
  [/(?<!不)放假|休息|歇业|停业|停营业|暂停营业|(?<!不)关[店门](?!大)|不营业|不开门|停[水电]|营业安排|吃喜酒/, closing],
  [/好久没来|没来(?!过)|回来|想念|久不来/, ({ name }) => `好久没见您来了，${name}一直给您留着位子。这两周有空来坐坐！`],
  [/祝福|祝.{0,4}客人|拜个?年|新年好|生日|问候|过?寿/, greeting],
  [/禁止|请勿|提醒(?:客人|大家)/, ({ name, said }) => `温馨提示：${found(/((?:禁止|请勿)[^，,。的]+)/, said, found(/提醒(?:客人|大家)([^，,。的]+)/, said, '__'))}，谢谢您！——${name}`],
  [/券.{0,6}[过到]期|[催用]\S{0,4}券/, ({ name }) => `您手里还有${name}的券，快到期了，这几天来用掉吧！`],
  [/欢迎/, ({ name }) => `欢迎来${name}！随便看看，有什么想要的跟我说。`],
  [/入会|扫码|成为会员/, ({ name }) => `扫一下这个码，就是${name}的会员：上新和优惠先告诉您。`],
  [/涨价|涨\S{1,3}[块元毛]/, ({ name, said, when, product }) => `各位客人：材料涨了，我们不想减料，${when || '__月__日'}起${name}的${product ?? '__（哪几样）'}每份加${found(/涨([\d一二两三四五六七八九十]+[块元毛])/, said, '__元')}。谢谢您体谅！`],
  [/感谢|谢谢|答谢|小?卡片/, ({ name }) => `谢谢您一直照顾${name}。有您常来，我们才开得下去。有空来坐坐！`],
  [/买一送一|半价|打折|\d折|[一二三四五六七八九]折|清仓|促销|充值|开业|店庆|周年|特价|会员日|甩卖|优惠通知|活动\S{0,4}通知/, dealing],
]

/** What they want to have said: all of their sentence but the wish itself, and how it should sound. */
const WISH = /写|编|拟|[想来]\S?[个句条段]|帮|发[个条给]|文案|朋友圈|怎么(?:说|讲)/
const MANNER = /^(?:别|不要|莫|要|短|太|语气|措辞|喜庆|热情|简单|显眼|我[是想]|请)|\S字$|字以内|[点些]的?$|什么|怎么|哪|行不行|可以[吗不]|用的?$|[的种]$/
const LEAST = 4
/** "发个告示说咖啡机坏了". */
const SAID = /(?:说|讲)(?!明)([^，,。一]{4,})$/

function messageIn({ name, said }: Wanted): string | undefined {
  const parts = said.split(/[，,。：:；;！!\s]+/)
  if (NEW.test(said) || !parts.some(part => WISH.test(part))) return undefined
  const told = SAID.exec(said)?.[1] ?? parts.filter(part => part.length > 2 && !WISH.test(part) && !MANNER.test(part)).join('，').replace(/^(?:就?说|(?:告诉|通知)(?:大家|客人|会员)|[喊叫让]大家)/, '')
  if (told.length < LEAST || isThing(told) || told.length < 7 && weatherIn(told)) return undefined
  if (/介绍|[简间]介|故事|招牌/.test(said)) return `${name}：${told}。路过进来坐坐。`
  if (/完了|晚点|晚一点|坏|停|没有|不[能卖做收]/.test(told)) return `跟大家说一声：${told}。给您添麻烦了，谢谢体谅！——${name}`
  return /短信|消息|会员|老客|老顾客|客人/.test(said) ? `您好，我是${name}。${told}。有空来坐坐！` : `跟街坊说一声：${told}。${name}等您来！`
}

/** About the shop as a whole: whoever names a product wants a text about that. */
const ownTexts: Forms = [
  [/(?:店铺?|我们店|我家店|本店|我店).{0,4}(?:介绍|简介|间介|故事)|简介|介绍.{0,4}(?:我们?|我家|本)店/, intro],
  // Whatever else is to be made known.
  [/^(?!.*(?:到货|上新|新鲜)).*(?:通知|公告|告示|提示|牌子|纸条|字条|转让|邀请)/, ({ name, when }) => `各位客人：${when || '__月__日'}起，${name}__（什么事）。有什么不清楚的，来店里或打电话问我，谢谢！`],
]

export function noteFor(shop: Shop, said: string, product?: string): string | undefined {
  const wanted = { shop, name: shop.name, said, when: DAYS.exec(said)?.[0] ?? '', product }
  const writtenAs = (forms: Forms) => forms.find(([kind]) => kind.test(said))?.[1](wanted)
  const note = writtenAs(notes) ?? messageIn(wanted) ?? (product ? undefined : writtenAs(ownTexts))
  return note && `${note}${note.includes('__') ? '\n空着的填上就能发。' : ''}`
}
