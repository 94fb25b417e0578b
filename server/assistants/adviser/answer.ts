/** From a merchant's question to its answer. */
import { shops } from '../../catalog/shops/tables'
import { laidOut } from '../../core/laid-out'
import { dangerIn } from '../../tools/hearing/danger'
import { plainly } from '../../tools/hearing/words'
import { knownAbout } from '../knowledge'
import type { Ability } from './ability'
import { adviseHeeding } from './advice/heeding'
import { whyOf } from './advice/reasons'
import { abilities, isHelp, listener, type Name } from './hearing'
import { partnerOf } from './named'
import { outside } from './outside'
import { onlyDays, onlyNow, Question } from './question'
import { records } from './records'
import { members } from './records/members'
import { person } from './records/person'
import { tellCrossed } from './records/subjects'
import { tellSum } from './sums'
import { takings } from './takings'
import { CANT } from './talk'
import { type Meaning, type Talk, understand } from './understand'
import { unknownIn } from './unknown'

const SOURCE = '\n（按本店记录统计）'

/** Likely enough to be offered. */
const LIKELY = 0.2

export interface Told { text: string; isAnswer: boolean }

const YES = /^(是|对|嗯|没错|就是)+(的|这个)?$/
/** What they were offered alone, they may just agree to. */
const OFFERED = /^没太听明白。你是想问“([^”]+)”？/

/** Whose shop it is, and what they say. */
export interface Asking extends Pick<Question, 'store' | 'shop'> { question: string }

export function answerFor(asked: Asking, talk: Talk): Told {
  const offered = YES.test(plainly(asked.question)) ? OFFERED.exec(talk.answer)?.[1] : undefined
  if (offered) return answerFor({ ...asked, question: offered }, { asked: [], answer: '' })
  const danger = dangerIn(asked.question)
  if (danger) return { text: danger.advice, isAnswer: false }
  const heard = understand(asked, asked.question, talk)
  const known = tellKnown(asked, heard)
  if (known) return { text: known, isAnswer: true }

  // Two questions at once get two answers, each once. What they say beside them needs none.
  const meant = heard.filter(({ names }) => names.length)
  const telling = meant.filter(({ names: [name] }) => isHelp(name))
  const answered = telling.length ? telling : meant.slice(0, 1)
  // Marks alone hold no sentence.
  if (!answered.length) {
    // Some plans are plain by their form, whatever they are about.
    const whole = new Question(asked.store, asked.shop, asked.question)
    const advised = adviseHeeding(whole) ?? (heard.length ? whyOf(heard[0].wishes[0].name, whole) ?? wholeOf(asked, [], heard[0]) : undefined)
    // Who names one of their customers wants to know something of them.
    const about = advised ?? (whole.member && !/怎么|如何|咋/.test(whole.words) ? person.person.answer(whole) : undefined)
    return about ? { text: about + SOURCE, isAnswer: true } : { text: heard.length ? askBack(heard[0]) : CANT, isAnswer: false }
  }
  const told = new Set(answered.flatMap(({ names, ...meaning }) => wholeOf(asked, names, meaning) ?? names.map(name => tell(asked, name, meaning))))
  const names = answered.flatMap(({ names }) => names)
  const text = laidOut([...told].join('\n')) + (names.some(name => name in records) ? SOURCE : '')
  // Word for word the same helps nobody who asks on.
  return text === talk.answer && talk.asked.at(-1) !== asked.question ? { text: '刚才说的就是我知道的全部。想问别的，换个说法再问我一次。', isAnswer: false } : { text, isAnswer: !names.some(name => name in outside) }
}

/** What they ask for themselves: reasons, how to do it. */
const OWN = /多少|几|哪|什么时候|多久|怎么|如何|咋|为[什啥]|要不要|该不该|[帮给]我|写/

/** What the merchant wrote down for their customers gives way to the records, and to what they ask for themselves. */
function tellKnown({ store, shop, question }: Asking, heard: Meaning[]): string | undefined {
  const isHisOwn = heard.some(({ names: [name] }) => name && name !== 'askedByClients' && (name in records || isHelp(name) && OWN.test(question)))
  const known = isHisOwn ? undefined : knownAbout(store, shop.id, question)
  return known && `${known.entry.content}\n（来自本店知识库：${known.entry.title}）`
}

const calledBy = (name: Name) => listener.offer(name).replace('客人名', '某位客人').replace('商品名', '某个商品')

/** "就说一句" wants no more. */
const BRIEFLY = /说一句|一句话|别.{0,4}(?:一大堆|啰嗦|废话)|简单[点说]|长话短说/

const NEXT_DOOR = /^(?:隔壁|对面|旁边|别人?家|同行)(?!.{0,4}来)[^，,。我本]*(?:营业额|流水|收[了入]|卖了|会员|多少单|几单)/

/** This shop's figures are no answer to what another one earns. */
const isOfOther = ({ store, shop, words }: Question) => NEXT_DOOR.test(words) || store.kept(shops).some(({ id, name }) => id !== shop.id && words.includes(name))

/** What was asked and can't be told apart is said before what is told instead. */
const openings = { time: (asked: Question) => onlyNow(asked) || onlyDays(asked), hours: onlyDays }

/** "用了券的单子有几笔，一共少收了多少" is one question, though it sounds like two. */
function wholeOf({ store, shop }: Pick<Asking, 'store' | 'shop'>, names: Name[], { question, wishes }: Pick<Meaning, 'question' | 'wishes'>): string | undefined {
  const asked = names.length > 1 || !names.length ? new Question(store, shop, question) : undefined
  return asked && (tellSum(asked) ?? (names.length ? names : [wishes[0].name]).filter(name => name in records).map(name => tellCrossed(name, asked)).find(Boolean))
}

/** What one ability says to a question, with what it can't tell apart. */
export function tell({ store, shop }: Pick<Asking, 'store' | 'shop'>, name: Name, { question, before }: Pick<Meaning, 'question' | 'before'>): string {
  const asked = new Question(store, shop, question, before === undefined ? undefined : new Question(store, shop, before))
  const isOfFigures = name in takings || name in members
  const isElsewhere = isOfFigures && isOfOther(asked)
  const ability = abilities[isElsewhere ? 'rank' : name] as Ability
  const unknown = isOfFigures && !isElsewhere ? unknownIn(asked) : undefined
  const answer = name === 'states' ? ability.answer(asked) : unknown
    ?? whyOf(name, asked) ?? adviseHeeding(asked, name in records && name !== 'asleep')
    ?? tellSum(asked) ?? (name in records ? tellCrossed(name, asked) : undefined) ?? ability.answer(asked)
  const told = ability.never && /\d/.test(answer) ? openings[ability.never](asked) + answer : answer
  const whole = told.replace('帮你入驻的合伙人', () => partnerOf(store, shop))
  return BRIEFLY.test(question) && !ability.again ? `${whole.split(/[。\n]/)[0].replace(/：\d.*/, '')}。` : whole
}

/** Only what is truly near is offered. */
function askBack({ wishes }: Meaning): string {
  const near = wishes.slice(0, 2).filter(({ name, sure }) => sure >= LIKELY && isHelp(name)).map(({ name }) => `“${calledBy(name)}”`)
  return near.length ? `没太听明白。你是想问${near.join('，还是')}？${near.length > 1 ? '' : '是就回个“是”，不是就'}换个说法再问我一次。` : CANT
}
