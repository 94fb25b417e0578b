/** Every table reads a question; the one that understands most of it answers. */
import { dayOf } from '../../core/town-time'
import { Reading } from '../../tools/hearing/reading'
import { read, type Said } from '../../tools/hearing/said'
import { plainQuestionsIn } from './clauses'
import { TOTAL } from './phrases'
import type { Answer, Heard, Shared, Source } from './source'
import { EVER, type When, whenText } from './when'

export interface RecordsAnswer {
  text: string
  /** How much of it was understood, from 0 to 1, less what was passed over. */
  explained: number
  /** By which tables. */
  names: string[]
  /** Of whom it told last. */
  rows: unknown[]
  /** By which the next question goes on. */
  last: Answer
  left: string[]
  isVague: boolean
  isNamed: boolean
  isOfAll: boolean
  /** It is asked of the rows that were told, or of the people that they were. */
  goesOn: boolean
}

/** What was told last: the next question goes on with it. */
export interface Thread extends Pick<RecordsAnswer, 'names' | 'last'> {
  /** All of it, where it was a single one. */
  whole?: string
}

/** How likely each table is, from 0 to 1, by what a question is like. */
export type Likely = (question: string) => (name: string) => number

interface Talk {
  likely?: Likely
  /** Of things that are called by a time: "平安夜红包" names no day. */
  names?: string[]
  /** What they asked before, the first one first, where this goes on with it. */
  earlier?: string[]
  /** The same, where the answer to it is still known. */
  former?: Answer
  /** Of which days they were told before. */
  when?: When
}

/** So much less does a reading count for each thing that it passes over. */
const PASSED = 0.25
/** Nothing that they say chooses or asks for anything of it. */
const VAGUE = 0.5
/** What the sentence is like decides only among equals. */
const LIKELY = 0.35
/** Who goes on with the same rows, or the same people, needs to say less. */
const [SAME_ROWS, SAME_PEOPLE] = [0.4, 0.125]

/** So much of a question must be understood. */
const LEAST = 0.5
/** Who differ by less are equal. */
const EQUAL = 0.1

const sureOf = ({ explained, passed, isVague }: Pick<Heard, 'explained' | 'passed' | 'isVague'>) => explained - passed * PASSED - (isVague ? VAGUE : 0)

interface Scored { heard: Heard; /** It is asked of those of whom was told before. */ isAmong: boolean; goesOn?: boolean; score: number }

/** "他们花了多少", "都是会员吗" */
const OF_THEM = /[他她]|这|那|其中|里[面头]|都|分别|谁|哪[几两三四五六]|电话/

/** They mean nobody else. */
const THEIRS = /[他她]|其中|里[面头]|[这那]些/

const known = new WeakMap<Source[], Map<string, Heard[]>>()

/** They read a sentence once: an answer that pauses for others begins anew with the same tables. */
function heardBy(sources: Source[], said: Said, { when, by }: Shared): Heard[] {
  const read = known.get(sources) ?? new Map<string, Heard[]>()
  known.set(sources, read)
  const name = JSON.stringify([said, when, by])
  const heard = read.get(name) ?? sources.map(one => one.hear(said, { when, by }))
  read.set(name, heard)
  return heard
}

interface On {
  before?: Answer
  when?: When
  /** The same with the thing of which was just told, for tables that don't have it. */
  whole?: Said
}

function best(sources: Source[], said: Said, likely: (name: string) => number, { before, when, whole = said }: On): Scored {
  const scored = (all: Heard[], more = 0, isAmong = more > 0) => all.map((heard): Scored => ({ heard, isAmong, score: sureOf(heard) + likely(heard.name) * LIKELY + more }))
  // That a table knows the thing explains nothing of what is asked of it.
  const known = new Reading(whole.about)
  known.mark(0, whole.about.length - said.about.length)
  const [share, rest] = [known.explained(), 1 - known.explained()]
  const heard = heardBy(sources, whole, { by: before?.shared.by, when }).map(one => ({ ...one, explained: whole === said || !rest ? one.explained : Math.max(0, (one.explained - share) / rest) }))
  // What belongs to nobody is heard alike, whoever was told of.
  // "昨天卖了多少，来了几个人" asks of all who came, whoever paid.
  const ofPeople = before?.shared.people && (OF_THEM.test(said.about) || before.shared.people.length === 1) ? sources.map((one, at) => one.table.who ? one.hear(said, before.shared) : heard[at]) : []
  const all = [
    ...scored(heard),
    ...scored(ofPeople, SAME_PEOPLE).map((one, at) => ({ ...one, goesOn: before!.arePeople && sources[at].table.unit.includes('位') })),
    ...scored(before ? [before.next(said)] : [], SAME_ROWS).map(one => ({ ...one, isAmong: one.heard.isAmong === true, goesOn: true })),
  ]
  const [first, ...others] = all.sort((a, b) => b.score - a.score)
  const hasDays = said.days.length > 0 || before?.shared.when?.name && before.shared.when.from > EVER.from
  if (hasDays || first.score < LEAST || first.heard.tell().rows.length) return first
  // Nobody hears that there is none before it was looked for elsewhere, and among all.
  const isTheirs = THEIRS.test(said.about)
  const least = first.score - EQUAL - (first.goesOn && !isTheirs ? SAME_ROWS : 0)
  const other = others.find(({ heard, goesOn, score }) => score >= least && (goesOn ?? !isTheirs) && heard.tell().rows.length)
  if (!other || !first.goesOn || other.goesOn) return other ?? first
  const told = other.heard.tell()
  return { ...other, heard: { ...other.heard, tell: () => ({ ...told, text: `刚才说的里面没有。${told.text}` }) } }
}

/** Who it is about, and up to when, is told once. */
function joined(before: string, { text: whole, name }: Answer): string {
  const [told, text] = [before, before.includes(TOTAL) ? whole.replace(TOTAL, '') : whole]
  if (told.includes(text)) return told
  if (!name || !told.includes(name)) return told + text
  if (!text.startsWith(name)) return told + text.replace(`：${name}。`, '。')
  const more = text.slice(name.length).replace(/。$/, '').split('，').filter(part => !told.includes(part))
  return more.length ? `${told.replace(/。$/, '，')}${more.join('，')}。` : told
}

/** What was asked before tells of whom, and of when; all of them need no name. */
function narrowed(answer: Answer, { whose, shared: { when, whom } }: Answer): Answer {
  return whose && !whom && when?.from !== EVER.from && !answer.text.includes(whose) && !(answer.name && answer.text.startsWith(answer.name)) ? { ...answer, text: `${whose}里，${when ? answer.text.replace(whenText(when), '') : answer.text}` } : answer
}

const isUnknown = ({ passed, left, explained }: Heard) => passed > 1 || left.length > 0 && explained < LEAST

/** "哪个最多", after how much there is of one. */
const MOST = /^那?(?:哪[个款样种]|谁)的?最[多少]的?$/
const ofSeveral = /[几少][个位条](?!月)|多少[人客]|平均|总评/

/** "预订的人里有没有新客" asks among some. */
const AMONG = /^(.{2,}?的(?:人|客人|会员|顾客))(?:里[面头]?|中间?|当中)[，,]?(?=有|谁|哪|几)/

export function answerFromRecords(sources: Source[], whole: string, { likely, names = [], earlier: before = [], former: known, when }: Talk = {}): RecordsAnswer {
  const [among = '', whose] = AMONG.exec(whole) ?? []
  const [sentence, earlier] = [among ? `其中${whole.slice(among.length)}` : whole, whose ? [`${whose}有哪些`] : before]
  const hear = (question: string, last?: Answer) => {
    const said = read(`${MOST.test(question) ? last?.asked ?? '' : ''}${question}`, dayOf(), names)
    // Of one nobody asks who is first, nor how many.
    const isOfOne = last && (last.rows.length === 1 || last.shared.whom) && (said.wants.best || ofSeveral.test(question) && !OF_THEM.test(question))
    const before = isOfOne ? undefined : last
    const whole = before?.thing ? read(`${before.thing}${question}`, dayOf(), names) : said
    return best(sources, said, likely?.(question) ?? (() => 0), { before, when: isOfOne ? undefined : before ? before.shared.when : when, whole })
  }
  const former = earlier.reduce<Answer | undefined>((told, question) => hear(question, told).heard.tell(), known)
  const told: { heard: Heard; /** Whose rows were told last. */ name: string; answer: Answer; goesOn?: boolean }[] = []
  for (const question of plainQuestionsIn(sentence)) {
    const last = told.at(-1)
    const { heard, isAmong, goesOn } = hear(question, last?.answer ?? former)
    // "明天上午有没有单，地址在哪": of none nothing more is told.
    if (last && !last.answer.rows.length && last.heard.name === heard.name) continue
    // "红包花了多少，带来几个新客": no other figure is told instead.
    const isSame = last !== undefined && isUnknown(heard)
    const answer = isSame ? { ...last.answer, text: `${question}，App里没有记。` } : heard.tell()
    told.push({ heard, name: isSame ? last.name : heard.name, goesOn, answer: former && isAmong && !last && answer.rows.length ? narrowed(answer, former) : answer })
  }
  return {
    text: [told.reduce((text, { answer }) => joined(text, answer), ''), ...new Set(told.map(({ answer }) => answer.note))].join(''),
    explained: told.reduce((sum, { heard }) => sum + sureOf({ ...heard, explained: heard.besides }), 0) / told.length,
    names: told.map(({ name }) => name),
    rows: told.at(-1)!.answer.rows, last: told.at(-1)!.answer,
    left: told.flatMap(({ heard }) => heard.left),
    isVague: told.every(({ heard }) => heard.isVague),
    isNamed: told.some(({ heard }) => heard.isNamed),
    isOfAll: told.every(({ heard }) => heard.isOfAll),
    goesOn: told[0].goesOn === true,
  }
}
