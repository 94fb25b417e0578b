/** From a merchant's question to its answer. */
import { wordsFor } from '../assistant/needs'
import { dangerIn, urgent } from '../hearing/danger'
import type { Concept } from '../hearing/lexicon'
import { examplesOf, type Heard, Listener } from '../hearing/listener'
import { periodsIn } from '../hearing/period'
import { plainly } from '../hearing/words'
import { knownAbout } from '../knowledge'
import { type Ability, type Asked, says } from './ability'
import { advice } from './advice'
import { memberCards } from './cards'
import { goods } from './goods'
import { members } from './members'
import { memberNamed, productsNamed, STRANGER } from './named'
import { offers } from './offers'
import { bookings } from './orders'
import { standing } from './standing'
import { takings } from './takings'
import { CANT, outside, talk } from './talk'
import { ways } from './ways'

/** What the shop's records answer. */
const records = { ...takings, ...members, ...memberCards, ...goods, ...offers, ...bookings, ...standing }
const abilities = { ...records, ...advice, ...ways, ...talk, ...outside, urgent: says(urgent.asked, urgent.advice) }
type Name = keyof typeof abilities

const SOURCE = '（按本店记录统计）'

/** So far what he takes a question for must stand out from the next best: else he doesn't guess, but asks. */
const CLEAR = 0.25
const HALF = 0.5
/** What the merchant wrote down himself gives way only to a question of figures. */
const figures = new Set<string>(['howmany', 'howmuch', 'which', 'who', 'when', 'long', 'each', 'average', 'compare', 'good', 'bad', 'time', 'state'] satisfies Concept[])
/** Likely enough to be offered. */
const LIKELY = 0.08

const listener = new Listener<Name>(abilities, [['goods', wordsFor('thing')]])

export interface Told { text: string; isAnswer: boolean }

/** What was said so far: his questions, and the last answer. */
export interface Talk { asked: string[]; answer: string }

const YES = /^(是|对|嗯|没错|就是)+(的|这个)?$/
/** What he was offered alone, he may just agree to. */
const OFFERED = /^没太听明白。你是想问“([^”]+)”？/

export function answerFor(asked: Asked, talk: Talk): Told {
  const offered = YES.test(plainly(asked.question)) ? OFFERED.exec(talk.answer)?.[1] : undefined
  if (offered) return answerFor({ ...asked, question: offered }, { asked: [], answer: '' })
  const danger = dangerIn(asked.question)
  if (danger) return { text: danger.advice, isAnswer: false }
  const { store, shop, question } = asked
  const parts = question.split(/[?？。；;\n]/).filter(part => part.trim())
  const heard = parts.map(part => hear(asked, part, talk))
  const known = knownAbout(store, shop.id, question)
  if (known && !heard.some(({ name, concepts }) => name && name in records && concepts.some(concept => figures.has(concept)))) return { text: `${known.entry.content}（来自本店知识库：${known.entry.title}）`, isAnswer: true }

  // Two questions at once get two answers, each once.
  const told = new Set(heard.flatMap(({ question, name }) => name && !(name in outside) ? (abilities[name] as Ability).answer({ ...asked, question }) : []))
  if (!told.size) return { text: askBack(heard[0]), isAnswer: false }
  return { text: [...told].join('\n') + (heard.some(({ name }) => name && name in records) ? SOURCE : ''), isAnswer: true }
}

interface Meaning extends Pick<Heard<Name>, 'wishes' | 'concepts'> {
  name?: Name
  /** With what it goes on with, which may name whom or what he means. */
  question: string
}

function hear(asked: Asked, question: string, talk: Talk): Meaning {
  const last = talk.asked.findLast(text => subjectOf(text))
  // "那昨天呢" names only a time: it asks the same as before.
  const whole = withPerson(asked, `${question} ${last ?? ''}`.trim(), talk)
  if (!subjectOf(question)) return last ? { ...hear(asked, last, { ...talk, asked: [] }), question: whole } : { name: 'takings', wishes: [], concepts: [], question }
  const alone = listener.hear(withPlaces(asked, question))
  const best = sureOf(alone)
  if (!last || alone.concepts.some(concept => !goesOn.has(concept)) && (best || !isShort(question))) return { ...alone, name: best, question: withPerson(asked, question, talk) }
  const together = listener.hear(withPlaces(asked, question), withPlaces(asked, last))
  return { ...together, name: sureOf(together), question: whole }
}

const sureOf = ({ wishes: [best, next], understood }: Heard<Name>): Name | undefined => best.sure - next.sure >= CLEAR && understood >= HALF ? best.name : undefined

/** Who says nothing else goes on with what he asked before: "为什么这么低", "最差的呢". */
const goesOn = new Set<string>(['why', 'state', 'howmany', 'howmuch', 'which', 'who', 'when', 'long', 'good', 'bad', 'dear', 'each', 'time', 'weekday', 'any', 'low'] satisfies Concept[])

/** Stands for somebody who was named before. */
const PRONOUN = /(?<!其)[他她](?!们)/

/** Also the first whom the last answer named may be meant. */
function withPerson({ store, shop }: Asked, question: string, { asked, answer }: Talk): string {
  const named = PRONOUN.test(question) ? [...asked, answer.split(/[（：，、]/)[0]].findLast(text => memberNamed(store, shop, text)) : undefined
  return named ? `${question} ${named}` : question
}

const SHORT = 8
const isShort = (text: string) => text.length <= SHORT || /^那|呢$/.test(text)

/** What is left when the time is taken away. */
const subjectOf = (question: string): string =>
  periodsIn(question).length ? plainly(question).replace(/[那呢的吧啊呀嘛 ]|[今昨前明后]天|[昨今]晚|[上这本下近]*个?(周|月|星期|年|季度)[一二三四五六日天末]?|去年|前年|最?近?[\d一二两三四五六七八九十半]*[天月日号周年]份?|怎么样|一共|总共/g, '') : plainly(question)

/** With 客人名 and 商品名 where names stand, as the examples have them. */
function withPlaces({ store, shop }: Asked, question: string): string {
  const product = productsNamed(store, shop, question)
  if (product) return question.replace(product.called, '商品名')
  const member = memberNamed(store, shop, question)
  return question.replace(member?.called ?? STRANGER, '客人名')
}

function askBack({ wishes, name }: Meaning): string {
  const likely = name ? [] : wishes.filter(({ name, sure }) => sure >= LIKELY && (name in records || name in advice || name in ways)).slice(0, 2)
  const offered = likely.map(({ name }) => `“${examplesOf(abilities[name])[0].replace('客人名', '某位客人').replace('商品名', '某个商品')}”`)
  return offered.length ? `没太听明白。你是想问${offered.join('，还是')}？${offered.length > 1 ? '' : '是就回个“是”，不是就'}换个说法再问我一次。` : CANT
}
