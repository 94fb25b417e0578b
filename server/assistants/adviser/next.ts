/** What merchants say next: of what they were just told, or to have the text that was written for them otherwise. */
import { firstSentence } from '../../core/text'
import { Listener } from '../../tools/hearing/listener'
import type { Turn } from '../talk/turn'
import type { Question } from './question'
import { SHORTER, wantsText } from './writing/told'

/** They ask on ("几时过期"), ask the same of another ("那昨天呢"), want the text changed or sent, or something else. */
type Next = 'of' | 'otherwise' | 'text' | 'send' | 'anew'

/** Learned from what merchants say next. */
export const nexts = new Listener<Next>('merchants-next')

/** So sure it must be: whoever names something may ask anew. */
const SURELY = 0.9

export const asksOn = (text: string): boolean => nexts.hear(text).wishes.some(({ name, sure }) => name === 'of' && sure >= SURELY)

const SENDING = '长按这段话复制。发给一位客人：在商户中心点“客户消息”，点开他，粘贴就能发；发给会员：打开“生意Marrowind”→“标签”→“精准营销”；发朋友圈和微信群，直接粘贴。'
const CHANGING = '语气我改不了，只能写短些，或者加上你说的话：比如“加上第二杯半价”。别的照着改一改就能发。'

/** "加上第二杯半价", "把价钱写上" */
const ADDS = /^(?:再)?(?:加|写|带)(?:上|[个一]?句)(?:说)?(.{2,})$/
const GREETING = /^[^。！]{0,20}(?:您好|各位客人)[！：，]/

/** The text that was just written, shorter or with what they add, or how it is sent. */
export function written({ shop }: Pick<Question, 'shop'>, said: string, last?: Turn): string | undefined {
  const [text, ...signed] = last?.answer.split(`——${shop.name}`) ?? []
  if (!signed.length) return undefined
  const next = nexts.hear(said).wishes.at(0)?.name
  if (next === 'send') return SENDING
  if (next !== 'text' || wantsText(last!.question)) return undefined
  const [, more] = ADDS.exec(said) ?? []
  if (more) return `${text}${more}。——${shop.name}`
  return SHORTER.test(said) ? `${firstSentence(text.replace(GREETING, ''))}。——${shop.name}` : CHANGING
}
