/** From a merchant's question to its answer. */
import { dangerIn } from '../hearing/danger'
import type { Concept } from '../hearing/lexicon'
import { examplesOf, type Heard, Listener } from '../hearing/listener'
import { periodsIn } from '../hearing/period'
import { plainly } from '../hearing/words'
import { knownAbout } from '../knowledge'
import type { Ability, Asked } from './ability'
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
const abilities = { ...records, ...advice, ...ways, ...talk, ...outside }
type Name = keyof typeof abilities

const SOURCE = '（按本店记录统计）'

/** Below it he doesn't guess, but asks. */
const SURE = 0.3
const HALF = 0.5
/** What the merchant wrote down himself gives way only to a plain question of figures. */
const CERTAIN = 0.6
/** Likely enough to be offered. */
const LIKELY = 0.08

const listener = new Listener<Name>(abilities)

export interface Told { text: string; isAnswer: boolean }

export function answerFor(asked: Asked, before: string[]): Told {
  const danger = dangerIn(asked.question)
  if (danger) return { text: danger.advice, isAnswer: false }
  const { store, shop, question } = asked
  const parts = question.split(/[?？。；;\n]/).filter(part => part.trim())
  const heard = parts.map(part => ({ part, ...hear(asked, part, before) }))
  const known = knownAbout(store, shop.id, question)
  if (known && !heard.some(({ name, wishes: [best] }) => name && name in records && best.sure >= CERTAIN)) return { text: `${known.entry.content}（来自本店知识库：${known.entry.title}）`, isAnswer: true }

  // Two questions at once get two answers, each once.
  const told = new Set(heard.flatMap(({ part, name }) => name && !(name in outside) ? (abilities[name] as Ability).answer({ ...asked, question: part }) : []))
  if (!told.size) return { text: askBack(heard[0]), isAnswer: false }
  return { text: [...told].join('\n') + (heard.some(({ name }) => name && name in records) ? SOURCE : ''), isAnswer: true }
}

interface Meaning { name?: Name; wishes: Heard<Name>['wishes'] }

function hear(asked: Asked, question: string, before: string[]): Meaning {
  const last = before.findLast(text => subjectOf(text))
  // "那昨天呢" names only a time: it asks the same as before.
  if (!subjectOf(question)) return last ? hear(asked, last, []) : { name: 'takings', wishes: [] }
  const alone = listener.hear(withPlaces(asked, question))
  const best = sureOf(alone)
  if (!last || alone.concepts.some(concept => !goesOn.has(concept)) && (best || !isShort(question))) return { name: best, wishes: alone.wishes }
  const together = listener.hear(withPlaces(asked, question), withPlaces(asked, last))
  return { name: sureOf(together), wishes: together.wishes }
}

const sureOf = ({ wishes: [best], understood }: Heard<Name>): Name | undefined => best.sure >= SURE && understood >= HALF ? best.name : undefined

/** Who says nothing else goes on with what he asked before: "为什么这么低", "最差的呢". */
const goesOn = new Set<string>(['why', 'state', 'howmany', 'howmuch', 'which', 'who', 'when', 'long', 'good', 'bad', 'dear', 'each', 'day', 'span', 'weekday', 'any', 'low'] satisfies Concept[])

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
  const likely = name ? [] : wishes.filter(({ name, sure }) => sure >= LIKELY && !(name in outside) && !(name in talk)).slice(0, 2)
  const offered = likely.map(({ name }) => `“${examplesOf(abilities[name])[0].replace('客人名', '某位客人').replace('商品名', '某个商品')}”`)
  return offered.length ? `没太听明白。你是想问${offered.join('，还是')}？换个说法再问我一次。` : CANT
}
