/** A text that was just written for them, otherwise: shorter, with what they add, with another day or price; and how it is sent. */
import { firstSentence } from '../../../core/text'
import { NUMBER } from '../../../tools/hearing/numbers'
import { isQuestion } from '../../talk/apart'
import { type Names, partsIn, replaced } from '../../talk/parts'
import type { Turn } from '../../talk/turn'
import { nexts } from '../next'
import type { Question } from '../question'
import { namesIn } from '../talk-names'
import { MATTER, SHORTER, wantsText } from './told'

const SENDING = '长按这段话复制。发给一位客人：在商户中心点“客户消息”，点开他，粘贴就能发；发给会员：打开“生意Marrowind”→“标签”→“精准营销”；发朋友圈和微信群，直接粘贴。'
const CHANGING = '语气我改不了，只能写短些，或者加上你说的话：比如“加上第二杯半价”。别的照着改一改就能发。'

/** One that can be sent ends with the shop's name; what one may say stands in quotes. */
const TEXTS = [/^()([^]*?)(——.*)/, /^([^]*?“)([^”]{8,}[。！？])(”.*)/]

/** "加上第二杯半价", "太官方了 说周末加了人手", "价钱没写啊，39一斤" */
const ADDS = /(?:^|[，,。 ])(?:再)?(?:(?:加|写|带)(?:上|[个一]?句)(?:说)?|说|.{0,4}没[写说提][啊呀呢]*)[，, ]?(.{2,})$/
/** "改成九点半" */
const CHANGES = /[改换]成(.+)$/
/** "你就写：新米到了" */
const DICTATES = /就[写说][：:，, ]*(.{4,})$/

const cut = (text: string, unwanted: string) => text.includes(unwanted) ? text.replaceAll(unwanted, '').replace('：：', '：') : undefined
/** Whatever names a part of the text means that. */
const ofParts: [said: RegExp, change: (text: string, part: string, other?: string) => string | undefined][] = [
  // "把39改成35"
  [/^把?(.+?)[改换]成(.+)$/, (text, said, other = '') => {
    const former = said.replace(/^(?:(?:前面|后面|里面)的?|[那这]一?句)+/, '')
    return former && text.includes(former) ? text.replaceAll(former, other) : undefined
  }],
  // "去掉“涨价”两个字", "把涨价删掉", "那个涨价两个字去掉"
  [/(?:去掉|删掉|删了|不要)[“"]?([^“”"，,]{1,12}?)[”"]?(?:[一两三四五]?个字|这?个词|这?一?句)?$/, cut],
  [/(?:把[“"]?([^“”"，,]{1,12}?)[”"]?)(?:去掉|删掉|删了)/, cut], [/(?:那个)?[“"]?([^“”"，,个]{1,6}?)[”"]?[一两三四]个字(?:去掉|删掉|删了)/, cut],
  // "把桂花红茶暖手这些写进去"
  [/^(?:你|请)?把?(.{2,}?)(?:这些话?|这句话?)?也?[写加]进去$/, (text, more) => text.replace(ENDING, `${more}。$&`)],
  // "前面加一句亲爱的邻居们"
  [/(?:前面|开头)再?加(?:上|一?句)?[：:，, ]*(.{2,})$/, (text, first) => `${first}，${text}`],
]

const GAP = /__（[^）]*）/
/** How it ends, whatever is added to it. */
const ENDING = /(?:有空过来坐坐，)?(?:等您来！)?$/
const HOUR = new RegExp(`${NUMBER}点(?:半|${NUMBER}分?)?`)
const PRICE = /(?<!\d)\d+(?:\.\d+)?(?=[元块]|一?[斤个份杯盒袋只])/g
const GREETING = /^[^。！]{0,20}(?:您好|各位客人)[！：，]/

export function written(asked: Pick<Question, 'store' | 'shop'>, said: string, talk: Turn[]): string | undefined {
  const last = talk.findLast(({ answer }) => answer !== SENDING && answer !== CHANGING)
  const [, before, text, after] = TEXTS.map(one => one.exec(last?.answer ?? '')).find(Boolean) ?? []
  if (!text) return undefined
  const [next] = nexts.hear(said).wishes
  if (next?.name === 'send') return SENDING
  const changed = otherwise(asked, said, text, next?.name === 'text' && !wantsText(said))
  return changed && (changed === CHANGING ? changed : `${before}${changed}${after}`)
}

/** What is said of a customer is said to them here. */
const toThem = (text: string) => text.replace(/[他她你](?!们)/g, '您')

function otherwise(asked: Pick<Question, 'store' | 'shop'>, said: string, text: string, isOfText: boolean): string | undefined {
  for (const [part, change] of ofParts) {
    const [, what, other] = part.exec(said) ?? []
    const changed = what && change(text, what, other)
    if (changed) return changed
  }
  const isMatter = MATTER.test(said) && !isQuestion(said) && !wantsText(said) && ![DICTATES, CHANGES, ADDS, SHORTER].some(way => way.test(said))
  if (GAP.test(text) && isMatter) return text.replace(GAP, said.replace(/^就是/, ''))
  if (!isOfText && !/^(?:那|你)*就[写说]/.test(said)) return undefined
  const [dictated, other, more] = [DICTATES, CHANGES, ADDS].map(way => way.exec(said)?.[1])
  if (dictated) return `${GREETING.exec(text)?.[0] ?? ''}${toThem(dictated.trim().replaceAll(' ', '，'))}。`
  if (other) return replacedIn(text, other, namesIn(asked))
  if (more) return text.replace(ENDING, `${toThem(more)}。$&`)
  return SHORTER.test(said) ? `${firstSentence(text.replace(GREETING, ''))}。` : CHANGING
}

/** In place of what is like it: an hour, a name, a price. What has no like in it takes the place of what was said last. */
function replacedIn(text: string, other: string, names: Names): string {
  // "今天晚上六点" stays this evening.
  if (HOUR.test(text) && HOUR.exec(other)?.[0] === other) return text.replace(HOUR, other)
  const parts = partsIn(other, names)
  if (parts.length) return replaced(text, parts, names)
  return /^\d/.test(other) && text.match(PRICE)?.length === 1 ? text.replace(PRICE, parseFloat(other).toString()) : text.replace(/[^，：。]+。$/, `${other}。`)
}
