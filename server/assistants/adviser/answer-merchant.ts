/** From what a merchant says to the adviser's reply: each of its sentences is understood (`merchant-means.ts`) and answered (`who-answers.ts`) by itself. */
import { laidOut } from '../../core/laid-out'
import type { Danger } from '../../tools/hearing/danger'
import type { Heard } from '../../tools/hearing/listener'
import { dangerHeard } from '../assistant/hear/wishes'
import { knownAbout, WRITTEN } from '../knowledge'
import { clausesIn, isQuestion, withoutStory } from '../talk/apart'
import { dangerOf, speaksOfIt } from '../talk/danger'
import { partsIn, thingsIn } from '../talk/parts'
import { hasWords, readingsOf, toldBy } from '../talk/readings'
import { PERSON, spelledOut } from '../talk/references'
import { refusalOf } from '../talk/refused'
import { type Ears, type Reading, type Turn, wasUnderstood } from '../talk/turn'
import { COST_FIRST } from './advice/price'
import { asksFigures } from './asks-figures'
import { hear, isHelp, listener, type Name } from './hearing'
import { type Meaning, merchantMeans, wishesIn } from './merchant-means'
import { inPieces, once } from './once'
import { outside } from './outside'
import { withoutSlips } from './people-and-goods'
import type { Question } from './question'
import { records } from './records'
import { Sentence } from './sentence'
import { sumFor } from './sums'
import { tellArrived } from './tables/takings'
import { CANT } from './talk'
import { earsOf, SOURCE } from './talk-names'
import { ways } from './ways'
import { type Answer, answerSentence, nearest } from './who-answers'
import { textFor } from './writing'
import { wantsText } from './writing/clauses'

export interface Told { text: string; isAnswer: boolean; /** Which of the abilities answered. */ by: string }

/** Whose shop it is, and what they say. */
interface Asking extends Pick<Question, 'store' | 'shop'> { question: string }

/** The danger in which they are, or were a moment ago. */
export const dangerFor = (question: string, talk: Turn[]): Danger | undefined => dangerOf(question, talk, hearDanger, wantsElse)

/** Where no fixed rule hears one, it must sound so to who knows merchants, too. */
const LIKE_ONE = 0.65
function hearDanger(text: string): Danger | undefined {
  const danger = dangerHeard(text)
  return danger?.isGeneral && !listener.hear(text).wishes.some(({ name, sure }) => name === 'urgent' && sure >= LIKE_ONE) ? undefined : danger
}

/** What is looked up with this record is known as long as it takes to answer. Slips are mended before anybody hears them. */
function heard({ store, shop: own, question }: Asking, talk: Turn[]): [Asking, Turn[]] {
  const shop = { ...own }
  return [{ store, shop, question: withoutSlips(store, shop, question) }, talk.map(turn => ({ ...turn, question: withoutSlips(store, shop, turn.question) }))]
}

export const answerMerchant = (asking: Asking, talk: Turn[]): Told => tellMerchant(...heard(asking, talk))

/** Holds nobody up for long. */
export function answerInPieces(asking: Asking, talk: Turn[]): Promise<Told> {
  const asked = heard(asking, talk)
  return inPieces(() => tellMerchant(...asked))
}

function tellMerchant(asked: Asking, talk: Turn[]): Told {
  const { question } = asked
  if (!hasWords(question)) return { text: CANT, isAnswer: false, by: 'nothing' }
  const danger = dangerFor(question, talk)
  const refusal = danger && !danger.isGeneral ? undefined : refusalOf(question)
  if (refusal) return { text: refusal, isAnswer: true, by: 'refusal' }
  if (danger) return { text: [danger.advice, (danger.isGeneral || !hearDanger(question)) && besideDanger(asked)].filter(Boolean).join('\n'), isAnswer: false, by: 'danger' }

  const arrived = tellArrived(asked, question)
  if (arrived) return { text: `${arrived}${SOURCE}`, isAnswer: true, by: 'paid' }
  const text = textFor(asked, question, talk)
  if (text) return { text, isAnswer: true, by: 'copy' }
  if (WHY.test(question) && talk.at(-1)?.answer.endsWith(SOURCE)) return { text: '为什么，记录里看不出来。是客人少了，还是每单少了，可以接着问我。', isAnswer: true, by: 'why' }
  if (asked.question === question && talk.at(-1)?.answer.includes(COST_FIRST) && COST.test(question)) return tellMerchant({ ...asked, question: `${talk.at(-1)!.question}，${question}` }, [])
  const { answers, other, near } = answerInTalk(asked, talk)
  const known = knownTo(asked, answers)
  if (known) return { text: known, isAnswer: true, by: 'knowledge' }

  const sum = sumFor(asked, question)
  if (sum) return { text: sum, isAnswer: true, by: 'sums' }

  const told = together(answers)
  // Who hears again how something is done has asked for something else.
  const isAgain = told && !told.text.endsWith(SOURCE) && talk.at(-1)?.answer.includes(told.text.replace(/^可以，/, '')) && question !== talk.at(-1)?.question
  return told && !isAgain && !answers.every(({ isNear }) => isNear) ? both(told, other && together(other)) : offered(answers[0], near)
}

/** So surely what they say in a talk must be understood to be told alone: half a sentence may mean two things, and then both are told. */
const PLAINLY = 0.76
const both = (told: Told, other?: Told): Told =>
  other?.text.endsWith(SOURCE) && !told.text.includes(other.text.replace(SOURCE, '')) ? { ...told, text: `${told.text.replace(SOURCE, '')}\n${other.text}`, by: `${told.by} or ${other.by}` } : told

/** Who was in danger a moment ago may ask for something else. */
function besideDanger(asked: Asking): string | undefined {
  const { answers } = answerInTalk(asked, [])
  const [{ meaning: { name, wishes } }] = answers
  const told = together(answers)
  // "她要是写差评能删不" speaks of her, and of the shop.
  return (!speaksOfIt(asked.question) || wantsText(asked.question) || name && (name in ways || name === 'complaint')) && wishes[0].sure >= LIKELY && !told?.text.includes('__') ? told?.text : undefined
}

/** So sure it must be that somebody in danger speaks of something else. */
const SURELY = 0.93
function wantsElse(said: string): boolean {
  const [{ name, sure }] = listener.hear(said).wishes
  return sure >= SURELY && isHelp(name)
}

interface SentenceAnswer extends Answer { meaning: Meaning }

/** One sentence, as it may be meant. */
const answerReading = once((store, shop, reading: Reading): SentenceAnswer => {
  const meaning = merchantMeans({ store, shop }, reading)
  return { ...answerSentence(new Sentence(store, shop, meaning)), meaning }
})

/** What people say, in words that the records know. */
const recorded: [said: RegExp, known: string][] = [
  [/(?<![说问]过)最近(?=生意|收入)/, '近30天'], [/快没货?了?(?=的?$)/, '快断货了'], [/收到(?=[\d.]+[元块])/g, '收了一笔'],
  // "哪个最赚钱" asks for no takings.
  [/(?:哪[个款样种]|什么|啥)(?=最不?[赚挣])/g, '哪个商品'],
  // "肩颈做了几个"
  [/(?<=.{2})做了(?=(?:几|多少)[个次份单](?!人|客))/, '卖了'],
]
const recordedWords = (text: string) => recorded.reduce((told, [said, known]) => told.replace(said, known), text)

/** Who asks several things in one breath is answered as if they asked one after the other. */
function answerParts(asked: Asking, { text, ...before }: Reading): SentenceAnswer[] {
  const { store, shop } = asked
  const ears = earsOf(asked)
  return wishesIn(text).reduce<SentenceAnswer[]>((told, part, at, parts) => {
    const turns = told.map(({ meaning: { said }, text }) => ({ question: said, answer: text }))
    // "员工有几个，怎么加一个新的" speaks of the same.
    const subject = at && !thingsIn(part) && !PERSON.test(part) && !asksFigures(part) ? toldBy(parts[at - 1]) : ''
    const spelled = at ? spelledOut(part, turns, ears.names) : part
    const first = answerReading(store, shop, at ? { text: `${subject}${spelled}` } : { text: part, ...before })
    return [...told, first.text || !subject ? first : answerReading(store, shop, { text: spelled })]
  }, [])
}

/** So sure the one clause that asks must be of what it wants, to be heard without the rest. */
const ALONE = 0.9

/** "充两千送多少来着" */
const RECALLED = /(?<=(?:多少|几).{0,3})来着(?=$|[\s，,。！!？?])/g

/** "谁花得最多，电话给我" */
const THEIR_NUMBER = /(?<=谁[^，,\s]*[，,\s]+)把?[他她]?的?(?:电话|手机|号码)号?码?(?:给我|发我|是?(?:多少|几多))?$/

/** What they say beside it may hide what they ask: "收工了 明天有预约没". */
function askedIn({ question, ...whose }: Asking, { names }: Ears): string {
  const said = withoutStory(question).replace(RECALLED, '').replace(THEIR_NUMBER, '他电话多少')
  const clauses = clausesIn(said)
  const asking = clauses.filter(isQuestion)
  if (asking.length !== 1 || wantsText(said)) return said
  const [{ name: wanted, sure }] = hear(whose, asking[0]).wishes
  const isOther = ({ name, sure }: Heard<Name>['wishes'][number]) => sure >= LIKELY && name !== wanted && (name in records || name in ways && wanted in ways)
  const isBeside = (clause: string) => clause === asking[0] || wanted in records && /^[他她](?!们)/.test(clause) || !LIMITS.test(clause) && !partsIn(clause, names).length && !hear(whose, clause).wishes.some(isOther)
  return sure >= ALONE && (wanted in records || wanted in ways) && clauses.every(isBeside) ? asking[0] : said
}

/** "不算充值的", "刚付了42块" */
const LIMITS = /的$|\d[元块]|[不没莫别][算要含]|除|[比按它]/

/** So far back a sentence may go on with a talk. */
const REMEMBERED = 5

interface Understood { reading: Reading; answers: SentenceAnswer[]; score: number; /** As it may be meant, too. */ other?: SentenceAnswer[]; near?: string }

/** Each question of a talk is answered again, so it is known what it was about. */
function answerInTalk(asked: Asking, talk: Turn[]): Understood {
  const ears = earsOf(asked)
  const turns = talk.slice(-REMEMBERED).filter(turn => hasWords(turn.question) && wasUnderstood(turn)).map(turn => ({ ...turn, question: recordedWords(turn.question) }))
  const before: Reading[] = []
  const told: Turn[] = []
  for (const turn of turns) {
    const { reading, answers } = understand({ ...asked, question: turn.question }, before, told, ears)
    const isRecorded = turn.answer.endsWith(SOURCE)
    before.push(reading.isBeside ? before.at(-1)! : { ...reading, isRecorded, when: isRecorded && answers.at(-1)?.when || reading.when })
    told.push({ ...turn, question: reading.text })
  }
  return understand(asked, before, told, ears)
}

function understand(asked: Asking, before: Reading[], turns: Turn[], ears: Ears): Understood {
  const all = readingsOf(recordedWords(askedIn(asked, ears)), before, turns, ears).sort((a, b) => b.likely - a.likely)
  const heard: (Understood & { sure: number })[] = []
  let best: Understood | undefined
  let alone: Understood & { table?: string; sure: number } | undefined
  for (const { likely, isAlone, ...reading } of all) {
    // None that comes is understood better.
    if (best && best.score >= likely + (best === alone && !best.answers[0].isNamed ? UNSAID : 1)) break
    const answers = answerParts(asked, reading)
    const sure = meanSureness(answers)
    // Who asks again wants another answer.
    const isSame = turns.at(-1)?.answer.startsWith(answers.map(({ text }) => text).join('\n'))
    const [{ goesOn, table }] = answers
    // "谁剩得最多" after the cards is asked of no wares, and "哪天最多" after last month of that.
    const isUnsaid = goesOn && alone && !alone.answers[0].isNamed && (alone.table === table || alone.sure < sure)
    const score = (sure || -1) + likely - (isSame ? AGAIN : 0)
    const one = { reading, answers, score, table, sure }
    heard.push(one)
    if (isAlone) alone = one
    if (!best || score > best.score || isUnsaid && best === alone) best = one
  }
  const [other] = heard.filter(one => one !== best && one.sure >= LEAST && textOf(one) !== textOf(best!)).sort((a, b) => b.score - a.score)
  return { ...best!, near: nearest(heard.flatMap(({ answers }) => answers.flatMap(({ near }) => near))), other: turns.length && meanSureness(best!.answers) < PLAINLY ? other?.answers : undefined }
}

const textOf = ({ answers }: Understood) => answers.map(({ text }) => text).join('\n')
/** So surely the other must be understood. */
const LEAST = 0.6

const AGAIN = 0.5
/** What by itself speaks of nothing may go on with a talk, however it sounds. */
const UNSAID = 2.1

const sureOf = ({ name, text, explained, isOfAll, meaning: { wishes } }: SentenceAnswer): number => name && text && !isOfAll ? explained ?? wishes[0].sure : 0

const meanSureness = (answers: SentenceAnswer[]) => answers.reduce((sum, one) => sum + sureOf(one), 0) / answers.length

const COST = /进价|成本|^[\d一二两三四五六七八九十百.]+[块元]/
/** "为什么呢", after a figure. */
const WHY = /^(?:那|这)?(?:是)?(?:为[什啥何]么?|怎么回事|咋回事|什么原因)(?:[少多差好][了这]?(?:么多)?)?[呢啊呀？?]*$/

/** "规则有哪些，怎么配置": where one does that stands with them. */
const HOW = /^(?:怎么|如何|在哪里?)/
const WAY = /[在点]“/

/** What they say beside a question needs no answer; of what they ask, it is said what isn't known. */
function together(all: SentenceAnswer[]): Told | undefined {
  const isToldBefore = ({ name, meaning: { said } }: SentenceAnswer, at: number) => (!name || name in outside) && HOW.test(said) && WAY.test(all[at - 1]?.text ?? '')
  const answers = all.filter((one, at) => !isToldBefore(one, at))
  const known = answers.flatMap(({ name, text }) => name && text ? { name, text } : [])
  const helping = known.filter(({ name }) => isHelp(name))
  const told = helping.length ? known.filter(({ name }) => isHelp(name) || name in outside) : known.slice(0, 1)
  if (!told.length) return undefined
  const unknown = answers.filter(({ name }) => !name).map(({ meaning: { said } }) => `“${said}”这一点我答不上来。`)
  const text = laidOut([...new Set([...told.map(({ text }) => text), ...unknown])].join('\n'))
  return { text: `${text}${told.some(({ name }) => name in records) ? SOURCE : ''}`, isAnswer: told.some(({ name }) => !(name in outside)), by: told.map(({ name }) => name).join(' and ') }
}

/** What they ask for themselves, not for a customer: reasons, how to do it. */
const OWN = /^(?!.{0,4}(?:客人|客户|顾客)[^，,]{0,4}问)(?=.*(?:多少|几|哪|什么时候|多久|怎么|如何|咋|为[什啥]|要不要|该不该|[帮给]我|写))/

/** What the merchant wrote down for their customers. It gives way to the records, and to what they ask for themselves. */
function knownTo({ store, shop, question }: Asking, answers: SentenceAnswer[]): string | undefined {
  const isForOthers = (name?: Name) => !name || name === 'askedByClients'
  const isRecorded = answers.some(({ name }) => !isForOthers(name) && name! in records)
  const isHisOwn = OWN.test(question) && answers.some(({ meaning: { name } }) => !isForOthers(name) && isHelp(name))
  const known = (isRecorded || isHisOwn) && !WRITTEN.test(question) ? undefined : knownAbout(store, shop.id, question)
  return known && `${known.content}\n（来自本店知识库：${known.title}）`
}

/** Likely enough to be meant. */
const LIKELY = 0.2

const OFFERED = '这句我没听懂。可以这样问：\n· 昨天收了多少\n· 什么卖得最好\n· 怎么发优惠券'

/** Who isn't understood is asked back, or hears what comes nearest, or else what can be asked. */
function offered({ meaning: { wishes: [wish] } }: SentenceAnswer, near?: string): Told {
  const whom = wish.name === 'person' && wish.sure >= LIKELY && '您问的是哪位客人？说出名字或手机尾号，我就能查。'
  return { text: whom || near || OFFERED, isAnswer: !whom && !!near, by: 'offered' }
}
