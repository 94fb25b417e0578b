/** What merchants say of a text, clause by clause: what stands in it, and how it should be. */
import { Listener } from '../../../tools/hearing/listener'

/** What isn't `said` stands in no text; `aside` only goes beside it: whom it is for, what somebody complained of. With `other` they are done with it. */
export type Role = 'said' | 'short' | 'long' | 'again' | 'festive' | 'warm' | 'polite' | 'tone' | 'aside' | 'other'

export const clauses = new Listener<Role>('merchants-texts')

/** What follows belongs to it: "改成 九点", "加一句：送葱". */
const JOINED = /(?<=[改换]成|就[写说]|(?:^|[，,。\s])(?:那|再|也|还|前面|开头|后面|最后)*(?:加|写|带)(?:上|个?一?句))[：:，,\s]+/g
export const joined = (said: string): string => said.replace(JOINED, '')
export const clausesIn = (said: string): string[] => joined(said).split(/[，,。；;：:！!？?\s]+/).filter(Boolean)

/** So sure it must be; how a text should be is said in few words. */
const [SURE, FEW] = [0.55, 10]
export function roleOf(clause: string): Role | undefined {
  const [{ name, sure }] = clauses.hear(clause).wishes
  return sure === 1 || sure >= SURE && (name === 'said' || clause.length < FEW) ? name : undefined
}

/** How a text should be, or nothing of it: "太干巴了，写长点". */
export const isManner = (clause: string): boolean => !['said', undefined].includes(roleOf(clause))

const VERB = '(?:写|编|拟|想|来|起|发|出|做|弄|搞)(?:一?[个下条句段份篇张封则点]|[几两三四五\\d][个句条])'
const FORM = '(?:朋友圈|小红书|抖音|文案|广告[词语]?|通知|说明(?!天)|告示|启事|海报|短信|微信|消息|信息|[帖贴]子|(?:介绍|推荐)(?:一?下)?|简介|关键词|(?:商品)?描述|公告|宣传[词语]?|标题|牌[子语]|提[示醒]|祝福|问候|卡片|横幅|标语|口号|黑板|回复|[句段]?话|(?<=想个)词)'
const ORDER = new RegExp(`(?:请|麻烦|再|也|就|帮|给|替|我|你|说)*(?:${VERB}|[帮代]我?写$)说?|的?${FORM}+(?:文字|上的?话)?`)

/** The clause that orders a text, and what else it says: "帮我写个[年货预订]的文案". */
export const isOrder = (clause: string): boolean => new RegExp(`${VERB}|${FORM}$|[帮代]我?写$`).test(clause)
export const withoutOrder = (clause: string): string[] => clause.split(ORDER).filter(Boolean)

const WRITES = new RegExp(`[写编拟想](?:一?[个条句段份篇张封则]|[几两三四五\\d][个句条])|写一下(?=$|[，,\\s])|[帮代]我?写$|发(?:一?[个条下])?(?:信息|消息|短信|通知)?[，,\\s]+(?:就?说|告诉|提醒)|^(?:通知|告诉)(?:一下)?(?:大家|客人|会员|老客)|发个?消息.*(?:[咋怎]么?说|写)|(?:来)(?:一?[句条段]|两句|几句).*${FORM}`)
/** "那个伞的帮我回一下", "怎么回她" */
const ANSWERS = /^回(?!头|来|访|购)|回[他她]$|那条帮我写|(?:帮|替|给)我?.{0,12}回(?!头|来|访|购)|[帮给写编].{0,6}回复|回[他她]?一?[个句条下声](?!头)|[怎咋]么?回(?:[他她]|人家)/
export const wantsAnswer = (words: string): boolean => ANSWERS.test(words)

/** "订单能写个备注吗", "写句话在哪发" */
const NO_TEXT = /写(?:什么|啥)|能不能|可不可以|在?哪[里儿]?[写发贴看]|怎么(?:写不|发|删|叫人|让)|写过|(?:[吗么]|多少|几个人)$|(?<!不好)意思|备注|印象/

/** Whether they plainly want something written, whatever it is about. */
export const wantsText = (words: string): boolean => (WRITES.test(words) || /回[他她]?一[个句]/.test(words)) && !NO_TEXT.test(words)

const COMPLAINED = /(?:客人|顾客|客户|有人|[他她])们?(?:说|嫌|讲|反映)(?!.*(?:想|要|能不能|好[吃喝看]|谢))([^，,\s]{2,})/
/** "有个客人说鸡蛋碎了两个，怎么回他" */
export const complaintIn = (words: string): string | undefined => COMPLAINED.exec(words)?.[1]

/** "写个回复，客人说我们太慢": for what most complain of an answer is written. */
export const wantsReply = (words: string): boolean => wantsText(words) && /差评|投诉|(?=.*[说嫌骂夸]).*回(?:复|[他她客]|一[个句])/.test(words)

/** What is said of a customer is said to them here. */
export const toThem = (text: string) => text.replace(/[他她你](?!们)/g, '您').replace(/\d(?=的券)/, '$&元')
