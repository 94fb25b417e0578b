/** What people ask of a neighbour's service or a post that was just told: it is short, so all of it is told where no line of it surely answers. */
import type { Fact } from '../../../tools/hearing/conditions'
import { wordsIn } from '../../../tools/hearing/words'
import { type Note, threadsOf } from '../community/notes'
import { linesThatAnswer, nearest } from '../find/line-that-answers'
import type { Line } from '../find/lines'
import { questionOf } from '../hear/question'
import { factIn } from '../hear/sentence'
import type { Answer } from '../reply'
import { calls } from './suggestions'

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

/** What their words name comes before the `fact` that these are like; `isSure` wants only what stands there. */
export function tellOfNote(note: Note, text: string, fact?: Fact, isSure = false): Answer | undefined {
  const { title, whom, phone } = note
  const named = isSure ? undefined : factIn(wordsIn(text))
  // What names it asks nothing: "奶茶店那个要健康证不".
  const question = questionOf(wordsIn(text).filter(word => !title.includes(word)).join(''))
  const lines = [...note.lines.filter(line => line !== title), ...threadsOf(note)].map((text): Line => ({ text, from: 'intro' }))
  const told = named && plain[named]?.(note) || linesThatAnswer(lines, question).at(0)?.text || !isSure && fact && plain[fact]?.(note)
  const suggestions = phone ? [calls(whom, phone)] : []
  if (told) return { text: `${title}：${told}。`, suggestions }
  if (isSure) return undefined
  const whole = nearest(lines, question, lines.length).map(({ text }) => text).join('，')
  return { isMissing: true, text: `“${title}”没直接说到这一点，只写着：${whole}。${phone ? `打电话问${whom}：${phone}` : '可以在下面留言问'}。`, suggestions }
}
