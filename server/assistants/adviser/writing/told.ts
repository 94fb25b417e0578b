/** What merchants want written, and what they tell for it: all of their sentence but the wish for a text and how it should sound. */

const VERB = '(?:写|编|拟|想|来|起|发|出|做|弄|搞)(?:一?[个下条句段份篇张封则点]|几[个句条]|[两三四五\\d][句条个])'
const FORM = '(?:朋友圈|小红书|抖音|文案|广告[词语]?|通知|说明(?!天)|告示|启事|海报|短信|微信|消息|信息|[帖贴]子|介绍|简介|(?:商品)?描述|公告|宣传[词语]?|标题|牌[子语]|提[示醒]|祝福|问候|卡片|横幅|标语|口号|黑板|[句段]?话)'
/** "帮我写个[年货预订]的文案", "春节放假通知"; what they want to have said may stand behind it: "写个群公告，说今晚八点发红包". */
const WISH = new RegExp(`^(?:.*?${VERB})?(.*?)的?${FORM}(?:文字|上的?话)?(.*)$`)
const SAID = /^(?:[给跟向].{1,8}?(?=说))?(?:再|要|记得|顺便)?(?:就?说|就写|讲|拍的是|提一?[句下]|写[上明]|加(?:上|一?句)|告诉(?:大家|客人|会员|老客)|(?:叫|让|请|喊)(?:[他她]们?|大家|客人)?)/

/** How a text should be: "再短点", "换一条", "语气亲切点". That stands in none. */
const MANNER = /^(?:再|太|别太?|莫太?|写|弄|搞|语气|口气)*[^，]{0,3}(?:[短长土硬软](?![期途信视])|完整|字少|简单|正式|客气|礼貌|热情|亲切|温柔|活泼|幽默|有趣|俏皮|喜庆|肉麻|官方)[点些了一的吧]*$|^(?:再)?(?:换|重[写新来]|来)(?:一?[个条句种])?$|表情|^不[好行用对]$/
export const isOfText = (clause: string) => MANNER.test(clause)
/** "好的", "算了" */
export const NOD = /^(?:好|可以|行|嗯|算了)[的吧了嘞]*$/
export const SHORTER = /(?<!太)短(?!视频|信)|简单|一句话|就一句|太长/
/** How it should sound, whom it is for, what a customer said and what they aren't sure of is for nobody else. */
const ASIDE = new RegExp(`${VERB}|^你?就写$|^(?:客人|顾客|会员|有个?人|[他她])们?(?:说|讲|嫌|骂|问|投诉|抱怨)|怎么|咋|什么|啥|[吗么]$|帮我|字(?:以内|左右)?$|语气|那种$|[好搞]笑|好玩|^(?:别|不要|给|想|写|主?推|把|发给?|行$|送[^一二两三四五六\\d]*$|要.{0,6}[点些一]的?$)|^(?:[哈呵嘿嘻]|好[嘞的]|[行嗯]|算了|晓得|我是不是)|随意|^..的$`)
const EMPTY = /^(?:给|回访|回复|新品|门口|我们?|店|群|写)|什么|么事|怎么|短|帮我|会员|[客人]$|^(?:停业|温馨|欠款|.?)$/

/** What, when or how much: "砂糖橘到货了 9块9三斤". */
export const MATTER = /\d|[一二两三四五六七八九十]+[号点天块元]|到货|新到|上新|放假|开门|营业|休息|停[水电业]|搬|涨价|降价|打折|今天|明天|后天|周[一二三四五六日末]/

/** "初八开门也写一个" */
const TOO = new RegExp(`(?:也|再|帮我)*${VERB}$`)

/** As they put it themselves. */
export function toldIn(words: string): string {
  const clauses = words.split(/[，,。：:；;！!？?\s]+/).filter(Boolean)
  const wish = clauses.find(clause => WISH.test(clause) && !/^别/.test(clause))
  const [, about = '', behind = ''] = WISH.exec(wish ?? '') ?? []
  const factsIn = (parts: string[]) => parts.map(part => MATTER.test(part) ? part.replace(TOO, '') : part).filter(part => part.length > 1 && !isOfText(part) && !NOD.test(part) && (SAID.test(part) || !ASIDE.test(part))).map(part => part.replace(SAID, '')).filter(Boolean)
  const at = wish ? clauses.indexOf(wish) : 0
  const behindIt = factsIn(clauses.slice(at).map(clause => clause !== wish ? clause : SAID.test(behind) ? behind : ''))
  // What comes before the wish led to it, unless it is all that they tell: "元旦1号到3号不开门 帮我写个通知".
  const facts = behindIt.length ? behindIt : factsIn(clauses.slice(0, at).filter(clause => MATTER.test(clause)))
  // "涨价：奶茶涨一块" says it twice.
  const isSaid = facts.length > 0 && Array.from(about.replace(/[的个]/g, '')).some(sign => facts.join('').includes(sign))
  return [EMPTY.test(about) || isSaid ? '' : about, facts.join('，').replace(/^(.{2,4})的$/, '$1')].filter(Boolean).join('：')
}

const WRITES = /回[他她]?一[个句]|想一句|写一下[，,]|发个?消息.*(?:[咋怎]么?说|写)|(?:写|编|拟)(?:一?[个条句段份篇张封则]|几[个句条]|[两三]句)|(?:想|来)(?:一?[句条段]|两句|几句).*(?:文案|广告|话|祝福|口号|标语)/
const WANTS = new RegExp(`^(?!.*(?:怎么|如何|咋)).*[写编拟想]${VERB.slice(VERB.indexOf(')') + 1)}[^，,\\s]*${FORM}`)
/** "订单能写个备注吗", "写句话在哪发" */
const NO_TEXT = /能不能|可不可以|在?哪[里儿]?[写发贴看]|怎么(?:写不|发|删)|写过|(?:[吗么]|多少|几个人)$|(?<!不好)意思/

/** Whether they plainly want something written, whatever it is about. */
export const wantsText = (words: string) => (WRITES.test(words) || WANTS.test(words)) && !NO_TEXT.test(words)

/** "写个回复，客人说我们太慢": what one answers a customer is no text like others. */
export const wantsReply = (words: string) => wantsText(words) && /差评|投诉|(?=.*[说嫌骂夸]).*回(?:复|[他她客]|一[个句])/.test(words) && !toldIn(words)

/** What is said of a customer is said to them here. */
export const toThem = (text: string) => text.replace(/[他她你](?!们)/g, '您')
