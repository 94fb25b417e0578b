/** What a shop tells people besides what it sells: each kind has its own form. */
import type { Shop } from '../../shops/tables'
import { firstSentence } from '../../text'
import { festivalIn } from '../advice/festivals'
import { apology, closing, DAYS, DEAL, dealing, found, greeting, hiring, rising, type Wanted } from './telling'
import { isThing } from './thing'

/**
 * Without an introduction of its own the shop gets one with blanks to fill in; a missing address
 * or missing hours are simply left out.
 */
const intro = ({ name, shop }: Wanted) => `${name}${shop.intro ? `：${shop.intro}` : '，在__（哪条街），做__做了__年，东西实在，人也好说话。'}${shop.address ? `在${shop.address}` : ''}${shop.hours ? `，${shop.hours}开门` : ''}，路过进来坐坐。`

/**
 * `||` also replaces an empty first sentence, so the first slogan never ends in nothing.
 */
const slogan = ({ name, shop }: Wanted) => `三句你挑：\n1. ${name}，${firstSentence(shop.intro) || '街坊都认的老味道'}。\n2. 来过的都说好，${name}。\n3. 不着急，进来坐坐。`

/**
 * Pairs of a pattern and its writer. The first pattern that fits decides, so the order within a
 * list is part of its meaning.
 */
type Forms = [said: RegExp, write: (wanted: Wanted) => string][]

/**
 * Special cases stand before the wider ones they would fall into. 不关门 contains 关门, so staying open
 * has to be tested before closing, or the note would say the opposite. The lookaheads do the same
 * within a pattern: 招牌 is no hiring. A blank `__` marks what the merchant must fill in himself.
 */
const notes: Forms = [
  [/邀请|赏光|请.{0,8}(?:来坐坐|来参加)/, ({ name, when }) => `诚心请您来${name}坐坐：${when || '__月__日'}，__（什么事）。给您留好位子，带上家里人一起来！`],
  [DEAL, dealing],
  [/不打烊|不关门|照常(?:开|营业)|不放假/, ({ name, when, said }) => `${when || festivalIn(said) || '过节'}不打烊！${name}照常开门，想来随时来。`],
  [/搬家|搬到|换地方|搬了|搬新/, ({ name, said }) => `${name}搬家啦，新店在${found(/搬到(?!新)([^，,。 ]+)/, said, '__')}，还是原来的人、原来的味道，来认个门吧！`],
  [/道歉|抱歉|对不起|赔礼|赔不是|道个歉/, apology],
  [/招(?!牌|呼|待|领|揽|生)|学徒/, hiring],
  [/涨价|加价|涨到|调价/, rising],
  [/放假|休息|歇业|停业|停营业|暂停营业|关[店门](?!大)|不营业|不开门|停[水电]|营业安排|吃喜酒/, closing],
  [/招领|捡到|忘了伞|落[在下]/, ({ name, when }) => `${when || '__月__日'}有位客人把东西落在${name}了。是您的，来店里说说是什么样子、里面有什么，对上了就拿走。`],
  [/没[取拿]|来[取拿](?!货价)|到货.{0,4}[取拿]/, ({ name }) => `您放在${name}的东西已经好了，有空过来拿一下。忙的话说一声，我给您留着。`],
  [/催.{0,3}[款账债费]|欠[款账钱]|还钱|把账收/, ({ name }) => `您好，我是${name}。上回那笔还差__元，最近在对账，您方便的时候扫一下就行，谢谢您一直照顾。`],
  [/续费|续卡|到期/, ({ name, when }) => `您在${name}的卡${when || '__月__日'}到期，还剩__次没用。别浪费了，这几天过来；想接着办，给您照老价。`],
  [/转让/, ({ name }) => `${name}转让：位置在__，__平方，月租__元，做了__年，老客稳定，设备都留下。电话__，先看店再谈。`],
  [/谢绝还价|不议价|还价/, () => '小本生意，价钱已经是最实在的，您就别让我为难啦，谢谢！'],
  [/禁烟|抽烟/, () => '店里不抽烟，想抽的朋友请到门外，谢谢您体谅！'],
  [/厕所/, () => '店里的厕所只有一个，先让坐着的客人用，实在对不住！'],
  [/外带|自带/, () => '店小利薄，酒水吃食请在店里点，谢谢您体谅！'],
  [/赊账/, () => '小本生意，概不赊账。您手机一扫，我接着给您忙，谢谢！'],
  [/插队|排队/, () => '人多请排个队，先来先做，一个都不会漏，谢谢！'],
  [/不负责|入住须知|规矩/, () => '各位客人，请记得：__。给您添麻烦了，谢谢体谅！'],
  [/求?好评|写.{0,3}评价/, ({ name }) => `觉得好，就在App里给${name}写一句；觉得哪里不好，直接跟我说，我马上改。`],
  [/没来过|没消费|入会后|从没/, ({ name }) => `您入会后还没来坐过，${name}给您留了一份小心意，路过就进来歇歇脚。`],
  [/好久没来|没来(?!过)|回来|想念|久不来/, ({ name }) => `好久没见您来了，${name}一直给您留着位子。这两周来坐坐，给您备了一份小心意。`],
  [/祝福|祝.{0,4}客人|拜个?年|新年好|生日|问候|过?寿/, greeting],
  [/(?:员工|店员|师傅|徒弟).{0,8}(?:表扬|夸|谢)|表扬/, () => '这阵子辛苦你了！忙的时候你最稳，客人都夸你，我都看在眼里。有你在，店里才转得动，谢谢！'],
  [/感谢|谢谢|答谢/, ({ name }) => `谢谢您一直照顾${name}。有您常来，我们才开得下去。天凉天热都记得来坐坐，给您留着位子。`],
  [/买一送一|半价|打折|\d折|[一二三四五六七八九]折|清仓|促销|充值|开业|店庆|周年|特价|甩卖|优惠通知|活动\S{0,4}通知/, dealing],
]

/** What he wants to have said: all of his sentence but the wish itself, and how it should sound. */
const WISH = /写|编|拟|[想来]\S?[个句条段]|帮|发[个条给]|文案|朋友圈|怎么(?:说|讲)/
/**
 * Parts of the request that describe the text and don't belong in it, such as 短一点 or a number of
 * characters.
 */
const MANNER = /^(?:别|不要|莫|要|短|太|语气|措辞|喜庆|热情|简单|显眼|我[是想]|请)|\S字$|字以内|[点些]的?$|什么|怎么|哪|行不行|可以[吗不]|用的?$|[的种]$/
/**
 * In characters; anything shorter is too little to be passed on as a message.
 */
const LEAST = 4
/** "发个告示说咖啡机坏了". */
const SAID = /(?:说|讲)(?!明)([^，,。一]{4,})$/

/**
 * Turns the merchant's own words into a note when no ready form fits. Undefined sends noteFor on
 * to the texts about the shop.
 */
function messageIn({ name, said }: Wanted): string | undefined {
  const parts = said.split(/[，,。：:；;！!\s]+/)
  // Without a word such as 写 or 帮 nobody asked for a text.
  if (!parts.some(part => WISH.test(part))) return undefined
  // Prefers what follows 说 or 讲 at the end of the sentence. Otherwise it joins the parts that are
  // neither wish nor manner and have more than two characters: 帮我写个通知，明天停气一天，短一点 leaves 明天停气一天. An
  // opening such as 告诉大家 is cut off only in this second way.
  const told = SAID.exec(said)?.[1] ?? parts.filter(part => part.length > 2 && !WISH.test(part) && !MANNER.test(part)).join('，').replace(/^(?:就?说|告诉(?:大家|客人)|[喊叫让]大家)/, '')
  if (told.length < LEAST || isThing(told)) return undefined
  if (/介绍|[简间]介|故事|招牌/.test(said)) return `${name}：${told}。路过进来坐坐。`
  // Words such as 短信 or 会员 mean a message to one customer, with a greeting; anything else is a
  // notice to the neighbourhood.
  return /短信|消息|会员|老客|老顾客|客人/.test(said) ? `您好，我是${name}。${told}。有空来坐坐！` : `跟街坊说一声：${told}。${name}等您来！`
}

/** About the shop as a whole: whoever names a product wants a text about that. */
const ownTexts: Forms = [
  [/欢迎/, ({ name }) => `欢迎来${name}！随便看、随便坐，想要什么跟我说一声。`],
  [/(?:店铺?|我们店|我家店|本店|我店).{0,4}(?:介绍|简介|间介|故事)|简介|介绍.{0,4}(?:我们?|我家|本)店/, intro],
  [/(?<!喊)口号|招牌(?!菜)|宣传语|广告[语词]|标语|名片|横幅/, slogan],
  [/^(?!.*(?:到货|上新|新鲜)).*(?:通知|公告|告示)/, ({ name, when }) => `各位客人：${when || '__月__日'}起，${name}__（什么事）。有什么不清楚的，来店里或打电话问我，谢谢！`],
  [/老客|老顾客/, ({ name }) => `有阵子没跟您说话了，${name}一切照旧，还是您喜欢的那个味道。有空来坐坐，给您留着位子。`],
  [/对联|对子|横批/, () => '上联：生意兴隆通四海\n下联：财源茂盛达三江\n横批：开门大吉'],
]

/**
 * Tries the ready forms, then his own words, then the texts about the shop as a whole. Undefined
 * means that none fits.
 */
export function noteFor(shop: Shop, said: string, product?: string): string | undefined {
  // `when` is empty if no day is named, so the forms can put a blank or another word there with
  // `||`.
  const wanted = { shop, name: shop.name, said, when: DAYS.exec(said)?.[0] ?? '', product }
  const writtenAs = (forms: Forms) => forms.find(([kind]) => kind.test(said))?.[1](wanted)
  // The order matters: 通知 alone also fits the general notice in ownTexts, which would leave blanks
  // where messageIn can use what he said.
  const note = writtenAs(notes) ?? messageIn(wanted) ?? (product ? undefined : writtenAs(ownTexts))
  // The hint to fill in the blanks is added only if the finished note still has one.
  return note && `${note}${note.includes('__') ? '\n空着的填上就能发。' : ''}`
}
