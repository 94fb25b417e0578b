/** A text that was just written for them, otherwise: shorter, with what they add, with another day or price; and how it is sent. */
import { firstSentence } from '../../../core/text'
import { NUMBER } from '../../../tools/hearing/numbers'
import { isQuestion } from '../../talk/apart'
import { partsIn, replaced } from '../../talk/parts'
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
/** "把39改成35", "改成九点半" */
const CHANGES = /^(?:把)?(.*?)[改换]成(.+)$/
/** "去掉“涨价”两个字", "前面加一句亲爱的邻居们" */
const WITHOUT = /(?:去掉|删掉|删了|不要)[“"]?([^“”"，,]{1,12}?)[”"]?(?:[一两三四五]?个字|这?个词|这?一?句)?$|把[“"]?([^“”"，,]{1,12}?)[”"]?(?:去掉|删掉|删了)|(?:那个)?[“"]?([^“”"，,个]{1,6}?)[”"]?[一两三四]个字(?:去掉|删掉|删了)/
const DICTATES = /就[写说][：:，, ]*(.{4,})$/
const BEFORE = /(?:前面|开头)(?:再)?加(?:上|一?句)?[：:，, ]*(.{2,})$/
const GAP = /__（[^）]*）/
/** How it ends, whatever is added to it. */
const ENDING = /(?:有空过来坐坐，)?(?:等您来！)?$/
const HOUR = new RegExp(`${NUMBER}点(?:半|${NUMBER}分?)?`)
const PRICE = /(?<!\d)\d+(?:\.\d+)?(?=[元块]|一?[斤个份杯盒袋只])/g
const GREETING = /^[^。！]{0,20}(?:您好|各位客人)[！：，]/

export function written(asked: Pick<Question, 'store' | 'shop'>, said: string, last?: Turn): string | undefined {
  const [, before, text, after] = TEXTS.map(one => one.exec(last?.answer ?? '')).find(Boolean) ?? []
  if (!text) return undefined
  const [next] = nexts.hear(said).wishes
  if (next?.name === 'send') return SENDING
  const changed = otherwise(asked, said, text, next?.name === 'text' && !wantsText(said))
  return changed && (changed === CHANGING ? changed : `${before}${changed}${after}`)
}

function otherwise(asked: Pick<Question, 'store' | 'shop'>, said: string, text: string, isOfText: boolean): string | undefined {
  const [, former = '', other] = CHANGES.exec(said) ?? []
  if (former && text.includes(former)) return text.replaceAll(former, other)
  const unwanted = WITHOUT.exec(said)?.slice(1).find(Boolean)
  if (unwanted && text.includes(unwanted)) return text.replaceAll(unwanted, '').replace('：：', '：')
  const [, dictated] = DICTATES.exec(said) ?? []
  if (dictated) return `${GREETING.exec(text)?.[0] ?? ''}${dictated.trim().replaceAll(' ', '，')}。`
  const [, first] = BEFORE.exec(said) ?? []
  if (first) return `${first}，${text}`
  if (GAP.test(text) && !isOfText && MATTER.test(said) && !isQuestion(said)) return text.replace(GAP, said)
  if (!isOfText) return undefined
  if (other) {
    const names = namesIn(asked)
    const parts = partsIn(other, names)
    // "今天晚上六点" stays this evening.
    if (HOUR.test(text) && HOUR.exec(other)?.[0] === other) return text.replace(HOUR, other)
    if (parts.length) return replaced(text, parts, names)
    // What has no like in it takes the place of what was said last.
    return /^\d/.test(other) && text.match(PRICE)?.length === 1 ? text.replace(PRICE, parseFloat(other).toString()) : text.replace(/[^，：。]+。$/, `${other}。`)
  }
  const [, more] = ADDS.exec(said) ?? []
  // What is said of a customer is said to them here.
  if (more) return text.replace(ENDING, `${more.replace(/[他她](?!们)/g, '您')}。$&`)
  return SHORTER.test(said) ? `${firstSentence(text.replace(GREETING, ''))}。` : CHANGING
}
