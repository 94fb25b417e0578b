/** Every table reads a question; the one that understands most of it answers. */
import { dayOf } from '../../core/town-time'
import { read, type Said } from '../../tools/hearing/said'
import { isNoun, wordsIn } from '../../tools/hearing/words'
import { plainQuestionsIn } from './clauses'
import type { Answer, Heard, Source } from './source'

export interface Answered { text: string; /** How much of it was understood, from 0 to 1, less what was passed over. */ explained: number; /** By which tables. */ names: string[]; /** Of whom it told last. */ rows: unknown[]; left: string[] }

/** So much less does a reading count for each thing that it passes over. */
const PASSED = 0.15
/** Who goes on with what was told before needs to say less. */
const [AGAIN, SAME_PEOPLE] = [0.4, 0.125]
const TOGETHER = 0.3
/** So much of a further question must be understood by itself. */
const LEAST = 0.5
const COUNTS = /多少|几|谁|哪/
/** Whose readings are so much alike. */
const NEAR = 0.15
/** What the sentence is like decides only among equals. */
const LIKELY = 0.2

/** `likely` tells how likely each table is, from 0 to 1, by what the sentence is like. */
export type Likely = (name: string) => number

interface Question { said: Said; words: string; likely?: Likely; /** They asked it earlier: it isn't told again. */ isEarlier: boolean }

/** Said of anything: "有几个人用了" names nothing new. */
const ANYTHING = /^(?:人|钱|客人|天|单子?|数|数量|时候|时间|名字|东西)$/
const namesNothing = ({ about }: Said) => !wordsIn(about).some(word => isNoun(word) && !ANYTHING.test(word))

/** "线上单多少，线下收款多少" asks of others than the first. */
const OTHERS = /线下|柜台|其他|别的/

interface Score { heard: Heard; score: number }

/** All readings of a question, the best first. */
function readings(sources: Source[], { said, words, likely = () => 0 }: Question, names: string[], before?: Answer): Score[] {
  const scored = (all: Heard[], more = 0): Score[] => all.map(heard => ({ heard, score: heard.explained - heard.passed * PASSED + likely(heard.name) * LIKELY + more }))
  // "奶茶红包领了多少，用掉了多少": whoever knows nothing of the packet can't tell how it was used.
  const whole = before?.thing && namesNothing(said) ? read(`${before.thing}${words}`, dayOf(), names) : said
  const own = sources.map(one => one.hear(whole, { when: before?.shared.when }))
  const theirs = before?.shared.people && !OTHERS.test(said.about) ? sources.map(one => one.hear(before.isOfPerson ? said : whole, before.shared)) : []
  return [...scored(own), ...scored(theirs, SAME_PEOPLE), ...scored(before ? [before.next(said)] : [], AGAIN)].sort((a, b) => b.score - a.score)
}

/** Nothing is told twice, nor who it is about. */
function joined(all: Pick<Answer, 'text' | 'name'>[]): string {
  return all.reduce((told, { text, name }) => {
    const [, list = text] = text.split('：')
    if (told.includes(text) || list !== `${name}。` && told.endsWith(list)) return told
    if (!name || !told.includes(name)) return told + text
    // After a list nobody knows of whom the rest would tell.
    if (told.includes('后面是')) return told + text
    if (!text.startsWith(name)) return told + text.replace(`：${name}。`, '。')
    const more = text.slice(name.length).replace(/。$/, '').split('，').filter(part => !told.includes(part))
    return more.length ? `${told.replace(/。$/, '，')}${more.join('，')}。` : told
  }, '')
}

const FIGURE = /\d[\d.]*\p{Script=Han}?/gu
/** "昨天支付宝几笔，一共多少": the first answer has told both. */
function isTold({ text, rows, isOfFigures }: Answer, before: Answer): boolean {
  const figures = isOfFigures ? text.match(FIGURE) : null
  return figures !== null && rows.every(row => before.rows.includes(row)) && figures.every(one => before.text.match(FIGURE)?.includes(one))
}

interface Talk {
  likely?: Likely
  /** Of things that are called by a time: "平安夜红包" names no day. */
  names?: string[]
  /** What they asked before, where this goes on with it, and how likely each table was then. */
  earlier?: string
  formerly?: Likely
  /** They asked both at once: where there was none, nothing more is told of it. */
  isAtOnce?: boolean
}

function answerWhole(sources: Source[], sentence: string, { likely, formerly = likely, names = [], earlier = '', isAtOnce }: Talk = {}): Answered {
  const asked = (words: string, isEarlier: boolean) => plainQuestionsIn(words).map((question): Question => ({
    words: question,
    said: read(question, dayOf(), names),
    likely: isEarlier ? formerly : likely,
    isEarlier,
  }))
  const questions = [...asked(earlier, true), ...asked(sentence, false)]
  const told: { heard: Heard; answer: Answer; isEarlier: boolean }[] = []
  for (const [at, question] of questions.entries()) {
    const last = told.at(-1)
    // Who can go on with the next question, too, is more likely meant.
    const next = questions.at(at + 1)?.said
    const together = ({ heard: { name }, score }: Score) => score + (next ? (sources.find(one => one.name === name)?.hear(next).explained ?? 0) * TOGETHER : 0)
    const all = readings(sources, question, names, last?.answer)
    const [{ heard }] = all.filter(({ score }) => score > all[0].score - NEAR).sort((a, b) => together(b) - together(a))
    const isSame = last?.heard.name === heard.name && !question.isEarlier
    const goesOn = isSame && (isAtOnce === true || !last.isEarlier)
    // "明天上午有没有单，地址在哪": of none nothing more is told, nor of anything else that they don't name.
    const isOfNone = last?.answer.isNone && !question.said.days.length && !/^还有?[几多]/.test(question.said.about)
    if (isOfNone && (goesOn || !last.isEarlier && !heard.isNamed)) continue
    if (heard.isWhole && last && !last.isEarlier) told.pop()
    const isMore = last !== undefined && !last.isEarlier
    if (isMore && isSame && question.said.wants.why) continue
    // "红包花了多少，带来几个新客": what the table can't tell is said, and no other figure told instead.
    const own = isMore ? sources.find(({ name }) => name === heard.name)?.hear(question.said) : undefined
    if (own && (own.passed > 1 || own.left.length && own.explained < LEAST)) {
      if (COUNTS.test(question.words)) told.push({ heard, isEarlier: false, answer: { ...last!.answer, text: `${question.words}，App里没有记。` } })
      continue
    }
    const answer = heard.tell()
    if (isSame && !last.isEarlier && isTold(answer, last.answer)) continue
    told.push({ heard, answer, isEarlier: question.isEarlier })
  }
  const own = told.filter(({ isEarlier }) => !isEarlier)
  return {
    text: [joined(own.map(({ answer }) => answer)), ...new Set(own.map(({ answer }) => answer.note))].join(''),
    explained: own.reduce((sum, { heard: { explained, passed } }) => sum + explained - passed * PASSED, 0) / (own.length || 1),
    names: own.map(({ heard }) => heard.name), rows: own.at(-1)?.answer.rows ?? [], left: own.flatMap(({ heard }) => heard.left),
  }
}

const AMONG = /^(.{2,}?的(?:人|客人|会员|顾客))(?:里[面头]?|中间?|当中)[，,]?(?=有|谁|哪|几)/

/** "预订的人里有没有新客" speaks of some whom one table knows, and asks what another does. */
export function answer(sources: Source[], sentence: string, talk: Talk = {}): Answered {
  const whole = answerWhole(sources, sentence, talk)
  const [among, whose] = AMONG.exec(sentence) ?? []
  if (!among || whole.explained >= 1) return whole
  const earlier = `${whose}有哪些`
  const [those, apart] = [answerWhole(sources, earlier, talk), answerWhole(sources, sentence.slice(among.length), { ...talk, earlier })]
  return Math.min(those.explained, apart.explained) > whole.explained ? { ...apart, text: `${whose}里，${apart.text}` } : whole
}
