/** What they want to have said, in their own words: all of their sentence but the wish for a text and how it should sound. */
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { festivalIn } from '../advice/festivals'

export interface Told {
  /** What the wish itself names: "写个[坏果包赔]的说明". */
  about?: string
  /** What they tell besides: "满128送蜡烛", "30号截止". */
  facts: string[]
  /** What is to stand out: "要突出热乎". */
  stress?: string
  /** So many characters at most. */
  longest?: number
}

const VERB = '(?:各?(?:写|编|拟)(?!着|了|好|错|得|的)(?:一[个下条句段份篇张封则]|[个下条句段份篇张封则]|几[个句条]|[两三四五\\d][句条个]|点(?!什么|啥))?|(?:想|来|整|出|弄|做|搞|给|要|发)(?:我)?(?:一?[个句条段份张则]|几[句条个]|两句)(?!月|人|小时))'
const FORM = '(?:朋友圈|小红书|文案|广告[词语]?|通知|说明|告示|启事|海报|短信|消息|信息|[帖贴]子|介绍|推文|公告|宣传[词语]?|标题|[招挂]?牌[子语]?|提[示醒]|声明|规矩|小?黑板|祝福|问候|寄语|卡片|[纸字]?条子?|横幅|标语|口号|[句段]?话|几?个?字)'
const WISH = new RegExp(`^(.*?)(?:帮忙|帮我?|给我|替我|请你?|麻烦)?${VERB}(.*)$`, 'u')
const FORMED = new RegExp(`^(?:关于|介绍)?(.*?)的?${FORM}(?:上写?的(?:话|字))?(.*)$`, 'u')
/** "一句介绍柠檬茶的话" is half a wish. */
const HALF_WISH = new RegExp(`^(?:再|要|就)?(?:(?:帮|给)(?:我|忙)|替我|(?:发|贴)(?:给|到|在|[个条]))|^${FORM}$|文案|怎么[说讲写]|写得|翻成|什么好$`, 'u')

/** How it should sound, how long it may be and where it will stand, is not said in it. */
const MANNER = /^(?:别|不要|莫|不用|短|太|语气|措辞|喜庆|热情|简单|显眼|显得|我[是想]|请|越.越|要.{0,6}[点些一]的?$)|\S字$|字(?:以内|左右)|(?<!盘|\d|[午上晨二两三四五六七八九十]|[午上晨]一)[点些]的?$|什么|怎么|哪|行不行|可以[吗不]|(?:^|[^有])用的?$|口气|押韵|^(?!要).{1,3}的$|^[给送].*的$|看的$/
const STRESS = /^(?:要|记得)?(?:突出|强调)(?:一下)?(?:是|它)?(.{2,8})$/
const BEFORE = /^(?:就?说|要?(?:写上|提到|提一下|写明|说清楚?|带上)|顺便(?:提|说)?(?:一?下)?|(?:告诉|通知)(?:大家|客人|会员|老客)|[喊叫让]大家|(?:主推|推荐|推(?![拿出迟广])|宣传|介绍|夸夸?)(?:一下)?|我?们?(?:想|打算|准备|决定)(?!要|[要让把给喝吃]))/
/** "发个告示说咖啡机坏了", "写几个字贴门口明天不开门", "写条短信叫老顾客来拿新茶". */
const SAID = /(?:就?说(?!明|一声怎)|讲|告诉(?:大家|客人|会员|老客)|贴\S{0,3}[口上]|[叫请喊](?:大家|.{0,6}?(?:客|人|会员|家长|老师))(?=[来去把别带早提先]))[，,：:]?([^，,。：:]{3,})$/

/** Why they ask, or what they aren't sure of, is for nobody else. */
const ASIDE = /怎么|什么|啥|哪|还是|(.)不\1|[吗么]$|^[你请]?帮我|帮忙|改改|老问|问我|拿这个|分不清|嘴笨|没几个|原来的|我写的|缩短|这样发|介绍我/

/** Names no matter of its own: where a text appears, for whom, how it sounds. */
const EMPTY = /^(?:.{0,3}(?:新品|新款|新菜|活动|促销|宣传|广告|优惠|商品|招牌菜?|店铺?|朋友圈|抖音|短信|微信|门口|黑板|[搞好]笑|幽默|有趣|好听|顺口|吸引人|招聘|招人|祝福|问候|感谢|道歉|放假|涨价|搬家|开业|清仓|团购|上新|温馨)|给.*|我们?.*|今天|让人.*|.*(?:什么|啥|怎么|能直接|顺口溜|段子|贺卡|选择题|视频).*|.{0,4}[点些一下]|[^，]{1,2})$/

function aboutIn(text: string): Pick<Told, 'about' | 'facts'> | undefined {
  const found = WISH.exec(text.replace(PLACE, ''))
  if (!found) return undefined
  if (ASIDE.test(text)) return { facts: [] }
  const [, before, after] = found
  const [, named = after, rest = ''] = FORMED.exec(after) ?? []
  const said = SAID.exec(rest || after)?.[1]
  const about = said ? '' : named.replace(/^(?:关于|介绍|推荐|说|卖)|的$/g, '')
  // "初六开门写条消息" tells it before the wish.
  const told = before.replace(/[给对跟向为].*$/, '')
  const early = told.length >= LEAST && !/^(?:帮|我|你|请|能|替|在|再|想|把|用|叫)/.test(told) ? [told] : []
  return { about: about && !EMPTY.test(about) ? about : undefined, facts: [...early, ...said ? [said] : []] }
}
const LEAST = 4

/** "洗剪吹的说明", "停业装修通知": the matter stands before the form. */
const MATTER = new RegExp(`^(.{2,}?)的?${FORM}(?:上(?:写?的)?)?$`, 'u')
/** Where it goes. */
const PLACE = /(?:发给?|贴[在到]?)(?:会员|大家|老客|门口|墙上|桌上|朋友圈|.{0,4}门上的?)$/

/** "元旦" alone is for what the text is, and no fact. */
const isFestival = (part: string) => part.length < 4 && Boolean(festivalIn(part))

const isFact = (part: string) => part.length > 1 && !isFestival(part) && ![MANNER, HALF_WISH, ASIDE].some(other => other.test(part))

const LONGEST = new RegExp(`(${NUMBER})个?字`)

export function toldIn(said: string): Told {
  const told: Told = { facts: [] }
  for (const part of said.split(/[，,。：:；;！!？?\s]+/)) {
    const wish = told.about ? undefined : aboutIn(part)
    const stress = STRESS.exec(part)?.[1]
    if (wish) {
      told.about = wish.about
      told.facts.push(...wish.facts)
    } else if (stress) told.stress = stress
    else if (isFact(part)) told.facts.push(part.replace(BEFORE, ''))
  }
  const matter = told.facts.map(fact => MATTER.exec(fact)?.[1])
  told.about ??= matter.find(named => named && !EMPTY.test(named))
  told.facts = told.facts.filter((fact, at) => !matter[at] && fact.length > 1)
    .map(fact => fact.replace(PLACE, '').replace(/(?<=^[卖修做洗教配].{3,})的$/, '').replace(/^我(?:屋里|家|们家?|们店)?的/, '我们家的'))
    .filter(Boolean)
  const longest = numberOf(LONGEST.exec(said)?.[1] ?? '零')
  return { ...told, longest: longest > 3 ? longest : undefined }
}

const WRITES = /(?:写|编|拟)(?:一?[个条句段份篇张封则]|几[个句条]|[两三]句)|(?:想|来)(?:一?[句条段]|两句|几句).*(?:文案|广告|话|祝福|口号|标语)/
/** "订单能写个备注吗", "写句话在哪发" */
const NO_TEXT = /能不能|可不可以|在?哪[里儿]?[写发贴看]|怎么(?:写不|发|删)|写过|(?:[吗么]|多少|几个人)$/

/** Whether they plainly want something written, whatever it is about. */
export const wantsText = (words: string) => WRITES.test(words) && !NO_TEXT.test(words)
