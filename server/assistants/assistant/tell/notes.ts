/** What people ask of a neighbour's service or a post that was just told, by what stands in it. */
import type { Fact } from '../../../tools/hearing/conditions'
import { wordsIn } from '../../../tools/hearing/words'
import type { Note } from '../community/notes'
import { lineThatAnswers } from '../find/line-that-answers'
import type { Line } from '../find/lines'
import { questionOf } from '../hear/question'
import { factIn } from '../hear/sentence'
import type { Answer } from '../reply'
import { calls } from './suggestions'

/** Few write when they come. */
const HOW_LONG = /[多好]久/

/** Of the title they know. */
const lineWith = ({ title, lines }: Note, words: RegExp) => lines.find(line => line !== title && words.test(line)) ?? ''

const WHEN = /\d日|点|[上中下]午|晚上|[当两几]天|小时|分钟|周[一二三四五六日末]|每天/

const plain: Partial<Record<Fact, (note: Note) => string>> = {
  price: note => note.priceText || lineWith(note, /免费|不[收要]钱|\d元/),
  hours: ({ title, lines }) => lines.filter(line => line !== title && WHEN.test(line)).join('，'),
  phone: ({ phone }) => phone && `电话${phone}`,
  address: note => note.place || lineWith(note, /[路街室院馆楼店]/),
  offers: () => '没有券',
  booking: ({ phone, whom }) => phone && `打电话和${whom || '对方'}约，${phone}`,
}

/** How one asks whoever wrote it. */
const ask = ({ phone, whom }: Note) => phone ? `打电话问${whom}：${phone}` : '可以在下面留言问'

/** What names it asks nothing: "奶茶店那个要健康证不". */
const written = ({ title, lines }: Note, text: string): string | undefined => {
  const question = questionOf(wordsIn(text).filter(word => !title.includes(word)).join(''))
  // "有什么要求": some lines begin with what they are.
  const called = lines.filter(line => line !== title && question.words.some(word => word.length > 1 && line.startsWith(word)))
  if (called.length) return called.join('，')
  const told = lines.map((line): Line => ({ text: line, from: 'intro' }))
  return lineThatAnswers(told, question)?.text
}

/** What their words name comes before the `fact` that these are like; `isSure` wants only what stands there. */
export function tellOfNote(note: Note, text: string, fact?: Fact, isSure = false): Answer | undefined {
  const asked = isSure || HOW_LONG.test(text) ? undefined : factIn(wordsIn(text)) ?? fact
  const told = asked && plain[asked]?.(note) || written(note, text)
  if (!told && isSure) return undefined
  return { isMissing: !told, text: told ? `${note.title}：${told}。` : `这一点“${note.title}”没写明，${ask(note)}。`, suggestions: note.phone ? [calls(note.whom, note.phone)] : [] }
}
