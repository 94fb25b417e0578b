/** From a merchant's question to its answer. */
import { dangerIn, urgent } from '../hearing/danger'
import { type Heard, Listener } from '../hearing/listener'
import { periodsIn } from '../hearing/period'
import { plainly } from '../hearing/words'
import { knownAbout } from '../knowledge'
import { laidOut } from '../laid-out'
import { shops } from '../shops/tables'
import { dayOf } from '../town-time'
import { type Ability, type Asked, says } from './ability'
import { advice } from './advice'
import { memberCards } from './cards'
import { goods } from './goods'
import { members } from './members'
import { memberNamed, partnerOf, productsNamed, STRANGER, workerNamed } from './named'
import { offers } from './offers'
import { bookings } from './orders'
import { outside } from './outside'
import { spelledOut } from './references'
import { standing } from './standing'
import { sums } from './sums'
import { takings } from './takings'
import { CANT, talk as smallTalk } from './talk'
import { unknownIn } from './wanted'
import { ways } from './ways'

/** What the shop's records answer. */
const records = { ...takings, ...members, ...memberCards, ...goods, ...offers, ...bookings, ...standing }
export const abilities = { ...records, ...sums, ...advice, ...ways, ...smallTalk, ...outside, urgent: says(urgent.advice) }
type Name = keyof typeof abilities

const SOURCE = '\n（按本店记录统计）'

/** So sure he must be, else he asks instead of guessing. */
const SURE = 0.6
/** So sure of the nearer of two that are alike. */
const NEAR = 0.4
/** Likely enough to be offered. */
const LIKELY = 0.2
/** So sure of each of two things that are said in one sentence. */
const PLAIN = 0.85
/** What the merchant wrote down for his customers gives way to what he asks for himself: the records, reasons, how to do it. */
const OWN = /多少|几|哪|什么时候|多久|怎么|如何|咋|为[什啥]|要不要|该不该|[帮给]我|写/

/** Where a customer, a member of the staff or a thing would be named. */
export const standIns = (text: string) => text.replace(STRANGER, '客人名')

export const listener = new Listener<Name>('merchants', standIns)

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
  const parts = partsOf(question)
  const last = lastOf(asked, talk)
  const heard = parts.map(part => hear(asked, part, talk, last))
  const known = knownAbout(store, shop.id, question)
  if (known && !heard.some(({ names: [name] }) => name && name !== 'askedByClients' && (name in records || isHelp(name) && OWN.test(question)))) return { text: `${known.entry.content}\n（来自本店知识库：${known.entry.title}）`, isAnswer: true }

  // Two questions at once get two answers, each once. What he says beside them needs none.
  const meant = heard.filter(({ names }) => names.length)
  const telling = meant.filter(({ names: [name] }) => isHelp(name))
  const answered = telling.length ? telling : meant.slice(0, 1)
  // Marks alone hold no sentence.
  if (!answered.length) return { text: heard.length ? askBack(heard[0]) : CANT, isAnswer: false }
  const told = new Set(answered.flatMap(({ names, ...meaning }) => names.map(name => tell(asked, name, meaning))))
  const names = answered.flatMap(({ names }) => names)
  const text = laidOut([...told].join('\n')) + (names.some(name => name in records) ? SOURCE : '')
  // Word for word the same helps nobody who asks on.
  return text === talk.answer && talk.asked.at(-1) !== question ? { text: '刚才说的就是我知道的全部。想问别的，换个说法再问我一次。', isAnswer: false } : { text, isAnswer: !names.some(name => name in outside) }
}

/** His sentences. "都是啥" after one belongs to it. */
const partsOf = (question: string) => question.split(/[?？。；;\n]/).map(part => part.trim()).filter(part => /[\p{L}\p{N}]/u.test(part))
  .reduce<string[]>((parts, part) => parts.length && part.length <= TAIL ? [...parts.slice(0, -1), `${parts.at(-1)}，${part}`] : [...parts, part], []).slice(-SENTENCES)
const TAIL = 4
/** Others wait while each is heard, and nobody asks more at once: whoever tells a long story asks at its end. */
const SENTENCES = 4
const CLAUSES = 8

/** More than small talk. */
const isHelp = (name: Name) => !(name in smallTalk || name in outside || name === 'urgent')

const calledBy = (name: Name) => listener.offer(name).replace('客人名', '某位客人').replace('商品名', '某个商品')

/** "就说一句" wants no more. */
const BRIEFLY = /说一句|一句话|别.{0,4}(?:一大堆|啰嗦|废话)|简单[点说]|长话短说/

const NEXT_DOOR = /^(?:隔壁|对面|旁边|别人?家|同行)(?!.{0,4}来)[^，,。我本]*(?:营业额|流水|收[了入]|卖了|会员|多少单|几单)/

/** This shop's figures are no answer to what another one earns. */
const isOfOther = ({ store, shop }: Asked, question: string) => NEXT_DOOR.test(question) || store.kept(shops).some(({ id, name }) => id !== shop.id && question.includes(name))

function tell(asked: Asked, name: Name, { question, before }: Pick<Meaning, 'question' | 'before'>): string {
  const isOfFigures = name in takings || name in members
  const isElsewhere = isOfFigures && isOfOther(asked, question)
  const ability = abilities[isElsewhere ? 'rank' : name] as Ability
  const told = (isOfFigures && !isElsewhere ? unknownIn(question) : undefined) ?? ability.answer({ ...asked, question, before })
  const [period] = ability.isNow ? periodsIn(question) : []
  const held = period && period.to < dayOf() ? `${period.name}的单独数字没有，只有到现在为止的：${told}` : told
  const whole = held.replace('帮你入驻的合伙人', () => partnerOf(asked.store, asked.shop))
  return BRIEFLY.test(question) && !ability.again ? `${whole.split(/[。\n]/)[0].replace(/：\d.*/, '')}。` : whole
}

interface Meaning extends Pick<Heard<Name>, 'wishes'> {
  /** None where he isn't sure, several where the sentence asks for several. */
  names: Name[]
  /** With what it goes on with, which may name whom or what he means. */
  question: string
  /** What he had asked before. */
  before?: string
}

const SHORTER = /^(?:太长|说短|再?短|太多字|就一句|简单[点说]|一句话)/
/** So far back a talk is remembered. */
const REMEMBERED = 4

/** What he meant before, with which all his sentences go on. */
function lastOf(asked: Asked, talk: Talk): Meaning | undefined {
  const earlier = talk.asked.slice(-REMEMBERED)
  const before = { ...talk, asked: earlier.slice(0, -1) }
  return earlier.length ? hear(asked, earlier.at(-1)!, before, lastOf(asked, before)) : undefined
}

function hear(asked: Asked, said: string, talk: Talk, last?: Meaning): Meaning {
  const question = spelledOut(asked, said, talk)
  const subject = subjectOf(question)
  // "那昨天呢" names only a time: it asks the same as before.
  if (!subject) return last ? { ...last, question: `${question} ${subjectOf(last.question)}` } : { names: ['takings'], wishes: [], question }
  if (last?.names.length && isShort(question) && (abilities[last.names[0]] as Ability).again?.test(question)) return { ...last, question, before: [last.before, last.question].filter(Boolean).join('\n') }

  // "太长了，就一句" wants the same, shorter.
  if (last?.names.length && SHORTER.test(question)) return { ...last, question: `${last.question} 就说一句` }

  const alone = listener.hear(withPlaces(asked, question))
  const before = last?.question
  const own = { wishes: alone.wishes, names: namesIn(asked, question, sureOf(alone)), question, before }
  if (!before) return own
  const together = listener.hear(withPlaces(asked, `${/最[差少低]/.test(question) ? before.replace(/最?好|最[多高]/g, '') : before} ${question}`))
  const whole = `${question} ${before}`
  // "在哪设" asks for the way to what he spoke of.
  if (WHERE.test(subject)) return { ...together, names: together.wishes.filter(({ name }) => name in ways).slice(0, 1).map(({ name }) => name), question: whole }
  if (!isShort(question) || own.names.length && alone.wishes[0].sure >= PLAIN && !OTHER_END.test(question)) return own
  return { ...together, names: sureOf(together), question: whole, before }
}

/** The rules have heard every danger that they know: who is sent to hospital without them must have been plain. */
const sureOf = ({ wishes: [{ name, sure }, next] }: Heard<Name>): Name[] => sure >= (name === 'urgent' ? PLAIN : SURE) || next && isNear(name, next.name) && sure >= NEAR && sure + next.sure >= PLAIN ? [name] : []

/** Both would be answered from the records, or both by a way: then the nearer serves better than asking back. */
const isNear = (name: Name, next: Name) => [records, ways].some(kind => name in kind && next in kind)

/** "十一月卖了多少，最差那天是几号" asks the records twice; of a long story a plain part tells more than the whole. */
function namesIn(asked: Asked, question: string, whole: Name[]): Name[] {
  const parts = question.split(/[，,]/).filter(part => !/^[比跟]/.test(part))
  if (parts.length < 2 || parts.length > CLAUSES) return whole
  const plain = new Set(parts.map(part => listener.hear(withPlaces(asked, part)).wishes[0]).filter(({ name, sure }) => sure >= PLAIN && isHelp(name)).map(({ name }) => name))
  const isTwice = plain.size === 2 && [...plain].every(name => name in records)
  return isTwice || !whole.length ? [...plain].slice(0, 2) : whole
}

const WHERE = /^[那这好嗯行就]*(?:具体)?(?:要|该|应该)?[在去从到]?(?:哪里?|什么地方|哪个页面|怎么|如何)(?:可以|能|去)?(?:看|查|找|弄|搞|设置?|点|进|操作|打开|发|改|办|做)?(?:进去|到|一下|的|它)?$/

/** "最差的呢" after "哪天最好" speaks of days, and "谁付的" after the largest bill of that one, whatever they mean alone. */
const OTHER_END = /^那?(?:(?:卖得|收得|来得)?最.的?(?:那个|那天)?呢?|是?谁[买付点订用领]的)$/

const SHORT = 12
const isShort = (text: string) => text.length <= SHORT || /^那|呢$/.test(text)

const PART_OF_DAY = /早上|上午|中午|下午|晚上|夜里/

/** What is left when the time is taken away. */
const subjectOf = (question: string): string =>
  periodsIn(question).length || PART_OF_DAY.test(question) ? plainly(question).replace(/[那呢的吧啊呀嘛 ]|早上|[上中下]午|晚上|夜里|[今昨前明后]天|[昨今]晚|[上这本下近]*个?(周|月|星期|年|季度)[一二三四五六日天末]?|去年|前年|最?近?[\d一二两三四五六七八九十半]*[天月日号周年]份?|怎么样|一共|总共/g, '') : plainly(question)

/** With 客人名, 员工名 and 商品名 where names stand, as the examples have them. */
function withPlaces({ store, shop }: Asked, question: string): string {
  const worker = workerNamed(store, shop, question)
  if (worker) return question.replace(worker, '员工名')
  const product = productsNamed(store, shop, question)
  if (product) return question.replace(product.called, '商品名').replace('小商品名', '商品名')
  const member = memberNamed(store, shop, question)
  return question.replace(member?.called ?? STRANGER, '客人名')
}

/** Only what is truly near is offered. */
function askBack({ wishes }: Meaning): string {
  const near = wishes.slice(0, 2).filter(({ name, sure }) => sure >= LIKELY && isHelp(name)).map(({ name }) => `“${calledBy(name)}”`)
  return near.length ? `没太听明白。你是想问${near.join('，还是')}？${near.length > 1 ? '' : '是就回个“是”，不是就'}换个说法再问我一次。` : CANT
}
