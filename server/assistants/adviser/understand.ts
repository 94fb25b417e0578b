/** What a merchant's sentences mean, from their words and from the talk before them. */
import type { Heard } from '../../tools/hearing/listener'
import { TAKEN } from '../../tools/hearing/period'
import { read } from '../../tools/hearing/said'
import { isNoun, plainly, wordsIn } from '../../tools/hearing/words'
import type { Ability } from './ability'
import { abilities, hear, type Name } from './hearing'
import { asksFigures } from './kinds'
import { spelledOut } from './references'
import { ways } from './ways'
import { hearWish, namesIn, PLAIN, sureOf, type Whose } from './wish'

/** What was said so far: their questions, and the last answer. */
export interface Talk { asked: string[]; answer: string }

export interface Meaning extends Pick<Heard<Name>, 'wishes'> {
  /** None where they aren't sure. */
  names: Name[]
  /** As they put it, and what they asked before that, if it goes on with it. */
  said: string
  earlier?: Pick<Heard<Name>, 'wishes'> & { words: string; isAtOnce?: boolean }
  /** With what it goes on with, which may name whom or what they mean. */
  question: string
  /** What they had asked before. */
  before?: string
}

/** What each of their sentences means. */
export function understand(asked: Whose, question: string, talk: Talk): Meaning[] {
  const last = lastOf(asked, talk)
  const before = last && { words: talk.asked.at(-1)!, wishes: last.wishes }
  return sentencesIn(question).map((sentence, at, all) => ({
    ...meaningOf(asked, at && !thingsIn(sentence).length ? `${thingsIn(all[at - 1]).join('')}${sentence}` : sentence, talk, last),
    said: spelledOut(asked, sentence, talk), earlier: at ? { words: all[at - 1], wishes: hear(asked, all[at - 1]).wishes, isAtOnce: true } : goesOn(sentence) ? before : undefined,
  }))
}

const AGAIN = /^(?:那|是|比|跟|和|还|最|里面|其中|也)|呢$|[他她它]|里面|其中/
/** It needs what was said before to be understood. */
const goesOn = (sentence: string) => isShort(sentence) && (AGAIN.test(sentence) || !thingsIn(sentence).length)

/** "见面券哪天到期？能不能延到春节": the second speaks of the same thing. */
const thingsIn = (sentence: string) => wordsIn(read(sentence).about.replaceAll(TAKEN, ' ')).filter(isNoun)

/** "几点最忙，晚上要不要多排个人" wants a figure, and then advice. */
const ADVICE = /(?<=(?:几|多少|谁|哪)[^，,]*)[，,](?=[^，,]*(?:要不要(?!钱)|该不该)[^，,]*$)/
function apart(sentence: string): string[] {
  const [first, then = ''] = sentence.split(ADVICE)
  return asksFigures(first) && thingsIn(then).length ? [first, then] : [sentence]
}

/** "都是啥" after a sentence belongs to it. */
const sentencesIn = (question: string) => question.split(/[?？。；;\n]/).map(part => part.trim()).filter(part => /[\p{L}\p{N}]/u.test(part)).flatMap(apart)
  .reduce<string[]>((parts, part) => parts.length && (part.length <= TAIL || /^[比跟]/.test(part)) ? [...parts.slice(0, -1), `${parts.at(-1)}，${part}`] : [...parts, part], []).slice(-SENTENCES)
const TAIL = 4
/** Others wait while each is heard, and nobody asks more at once: whoever tells a long story asks at its end. */
const SENTENCES = 4

const SHORTER = /^(?:太长|说短|再?短|太多字|就一句|简单[点说]|一句话)/
/** So far back a talk is remembered. */
const REMEMBERED = 4

type Wished = Omit<Meaning, 'said' | 'earlier'>

/** What they meant before, with which all their sentences go on. */
function lastOf(asked: Whose, talk: Talk): Wished | undefined {
  const earlier = talk.asked.slice(-REMEMBERED)
  const before = { ...talk, asked: earlier.slice(0, -1) }
  return earlier.length ? meaningOf(asked, earlier.at(-1)!, before, lastOf(asked, before)) : undefined
}

function meaningOf(asked: Whose, said: string, talk: Talk, last?: Wished): Wished {
  const question = spelledOut(asked, said, talk)
  const subject = subjectOf(question)
  // "那昨天呢" names only a time: it asks the same as before.
  if (!subject) return last ? { ...last, question: `${question} ${subjectOf(last.question)}` } : { names: ['takings'], wishes: [], question }
  if (last?.names.length && isShort(question) && (abilities[last.names[0]] as Ability).again?.test(question)) return { ...last, question, before: [last.before, last.question].filter(Boolean).join('\n') }

  // "太长了，就一句" wants the same, shorter.
  if (last?.names.length && SHORTER.test(question)) return { ...last, question: `${last.question} 就说一句` }

  const alone = hearWish(asked, question)
  const before = last?.question
  const own = { wishes: alone.wishes, names: namesIn(asked, question, sureOf(alone)), question, before }
  if (!before) return own
  const together = hear(asked, `${/最[差少低]/.test(question) ? before.replace(/最?好|最[多高]/g, '') : before} ${question}`)
  const whole = `${question} ${before}`
  // "在哪设" asks for the way to what they spoke of.
  if (WHERE.test(subject)) return { ...together, names: together.wishes.filter(({ name }) => name in ways).slice(0, 1).map(({ name }) => name), question: whole }
  if (!isShort(question) || own.names.length && alone.wishes[0].sure >= PLAIN && !OTHER_END.test(question)) return own
  return { ...together, names: sureOf(together), question: whole, before }
}

const WHERE = /^[那这好嗯行就]*(?:具体)?(?:要|该|应该)?[在去从到]?(?:哪里?|什么地方|哪个页面|怎么|如何)(?:可以|能|去)?(?:看|查|找|弄|搞|设置?|点|进|操作|打开|发|改|办|做)?(?:进去|到|一下|的|它)?$/

/** "最差的呢" after "哪天最好" speaks of days, and "谁付的" after the largest bill of that one, whatever they mean alone. */
const OTHER_END = /^那?(?:(?:卖得|收得|来得)?最.的?(?:那个|那天)?呢?|是?谁[买付点订用领]的)$/

const SHORT = 12
const isShort = (text: string) => text.length <= SHORT || /^那|呢$/.test(text)

/** Says nothing beside a time: "那昨天呢", "晚上怎么样". */
const FILLERS = new RegExp(`[那呢的吧啊呀嘛 ${TAKEN}]|怎么样|一共|总共`, 'g')

/** What is left when the time is taken away. */
function subjectOf(question: string): string {
  const { days, hours, about } = read(question)
  return days.length || hours ? plainly(about).replace(FILLERS, '') : plainly(question)
}
