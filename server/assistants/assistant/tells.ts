/** How sure we are of an answer: it has the form that the question wants, and speaks of each size and number that it names. What doesn't answers something else. */
import { plainly } from '../../tools/hearing/words'
import { inFigures, UNIT } from './hear/counts'
import type { Answer } from './reply'

type Form = [asked: RegExp, told: RegExp]
/** What an answer must hold to whoever asks for it. */
const forms: Form[] = [
  [/(?<!走.{0,3})[多几]久(?!.?[来到])|多长时间|几分钟/, /分钟|小时|[\d两三半当]个?[天年月]/],
  [/几点/, /\d:\d\d|点|全天/],
  [/哪天|什么时候|几号|几时|过期/, /\d[日天]|[昨今明前后]天|周[一二三四五六日]|\d:\d\d/],
  [/电话(?:是?多少|几多|号码?|呢|给|发|$)/, /\d{7}|留电话/],
  [/多少钱|几块|几元|什么价|怎么[卖收](?!的)|(?:^| |要|收)多少(?= |$)/, /\d元|免费|免收|不(?:要|用|收|加)钱|就免|不收/],
  [/一共|总共|加起来/, /一共|合计|共/],
]

/** One of something needs no saying. */
const FIGURE = new RegExp(`(?<![\\d.])(?!1\\D)\\d+(?:\\.\\d+)?${UNIT}(?!人|月|以)`, 'g')

export function tells(question: string, { text }: Answer): boolean {
  const [asked, told] = [plainly(question), inFigures(text).replaceAll('枚', '个')]
  return forms.every(([form, shown]) => !form.test(asked) || shown.test(text)) && (inFigures(question).match(FIGURE) ?? []).every(figure => told.includes(figure))
}
