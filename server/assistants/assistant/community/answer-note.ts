/** Answers what somebody asks of a note: by what its form holds, or by the line that speaks of it under their own conditions. */
import { monthDayText } from '../../../../src/shared/format'
import { plainly } from '../../../tools/hearing/words'
import { answering } from '../find/answering'
import type { Line } from '../find/lines'
import { type Question, questionOf, questionsIn } from '../hear/question'
import { verdictOn } from '../tell/verdict'
import type { Note } from './notes'

/** What its form tells. */
const facets: [said: RegExp, tell: (note: Note) => string | undefined][] = [
  [/有人.{0,3}[问认回看]|谁.{0,3}[问认]|留言|评论|回复|说了什么/, ({ comments }) => comments.length ? `有，${comments.map(({ name, content }) => `${name}留言说“${content}”`).join('；')}` : '还没有人留言'],
  [/多少钱|几[块元]|收费|工[资钱]|什么价|怎么收|[要收花]钱|门票|免费|能[拿赚挣]/, ({ priceText, lines }) => priceText || (lines.find(line => /免费|不收钱/.test(line)) ?? '价钱没写')],
  [/电话|联系|找谁|找哪个/, ({ whom, phone }) => phone ? `${whom && `找${whom}，`}电话${phone}` : undefined],
]

/** A tag tells no more than the title. */
const SENTENCE = 6

function tellLine({ lines, title, isOutage, comments }: Note, question: Question): string | undefined {
  const line = answering(lines.filter(line => line !== title && line.length >= SENTENCE).map((text): Line => ({ text, from: 'intro' })), question)
  // Whether the water is off in their own house, they see.
  // "我住78号": the neighbours know whether that is among them.
  const known = isOutage && /\d号/.test(question.text) ? comments.find(({ content }) => /停/.test(content) && !/[？?吗]/.test(content)) : undefined
  if (!line || !question.reply || isOutage) return isOutage && line ? `${line.text}${known ? `；街坊留言说“${known.content}”` : ''}` : undefined
  return [verdictOn(question, line, new Date()), line.text].filter(Boolean).join('，')
}

/** Nothing where nothing is asked that can be told of this note. */
export function answerNote(note: Note, text: string): string {
  if (note.over) return `已经过了，那是${monthDayText(note.over)}的事`
  const told = questionsIn(plainly(text)).flatMap(part => {
    const ofForm = facets.filter(([said]) => said.test(part)).flatMap(([, tell]) => tell(note) ?? [])
    return ofForm.length ? ofForm : tellLine(note, questionOf(part)) ?? []
  })
  return [...new Set(told)].join('；')
}
