/** A text that was just written for them, otherwise: shorter, with what they add, with another day or hour; and how it is sent. */
import { firstSentence } from '../../../core/text'
import { partsIn, replaced } from '../../talk/parts'
import type { Turn } from '../../talk/turn'
import { nexts } from '../next'
import type { Question } from '../question'
import { namesIn } from '../talk-names'
import { SHORTER, wantsText } from './told'

const SENDING = '长按这段话复制。发给一位客人：在商户中心点“客户消息”，点开他，粘贴就能发；发给会员：打开“生意Marrowind”→“标签”→“精准营销”；发朋友圈和微信群，直接粘贴。'
const CHANGING = '语气我改不了，只能写短些，或者加上你说的话：比如“加上第二杯半价”。别的照着改一改就能发。'

/** "加上第二杯半价", "太官方了 说周末加了人手" */
const ADDS = /(?:^|[，,。 ])(?:再)?(?:(?:加|写|带)(?:上|[个一]?句)(?:说)?|说)[，, ]?(.{2,})$/
/** "改成九点半" */
const CHANGES = /[改换]成(.{2,})$/
const GREETING = /^[^。！]{0,20}(?:您好|各位客人)[！：，]/

export function written(asked: Pick<Question, 'store' | 'shop'>, said: string, last?: Turn): string | undefined {
  const sign = `——${asked.shop.name}`
  const [text, ...signed] = last?.answer.split(sign) ?? []
  if (!signed.length) return undefined
  const [, other] = CHANGES.exec(said) ?? []
  if (other) {
    const names = namesIn(asked)
    const parts = partsIn(other, names)
    // What has no like in it takes the place of what was said last.
    return `${parts.length ? replaced(text, parts, names) : text.replace(/[^，：。]+。$/, `${other}。`)}${sign}`
  }
  const next = nexts.hear(said).wishes.at(0)?.name
  if (next === 'send') return SENDING
  if (next !== 'text' || wantsText(said) || wantsText(last!.question)) return undefined
  const [, more] = ADDS.exec(said) ?? []
  if (more) return `${text}${more}。${sign}`
  return SHORTER.test(said) ? `${firstSentence(text.replace(GREETING, ''))}。${sign}` : CHANGING
}
