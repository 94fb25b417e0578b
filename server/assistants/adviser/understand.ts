/** What a merchant's sentences mean, from their words and from the talk before them. */
import type { Heard } from '../../tools/hearing/listener'
import { TAKEN } from '../../tools/hearing/period'
import { read } from '../../tools/hearing/said'
import { plainly } from '../../tools/hearing/words'
import type { Ability } from './ability'
import { advice } from './advice'
import { abilities, hear, isHelp, type Name } from './hearing'
import type { Question } from './question'
import { records } from './records'
import { spelledOut } from './references'
import { ways } from './ways'
import { copy } from './writing'

type Whose = Pick<Question, 'store' | 'shop'>

/** What was said so far: their questions, and the last answer. */
export interface Talk { asked: string[]; answer: string }

/** So sure they must be, else they ask instead of guessing. */
const SURE = 0.6
/** So sure of the nearer of two that are alike. */
const NEAR = 0.4
/** So sure of each of two things that are said in one sentence. */
const PLAIN = 0.85

export interface Meaning extends Pick<Heard<Name>, 'wishes'> {
  /** None where they aren't sure, several where the sentence asks for several. */
  names: Name[]
  /** With what it goes on with, which may name whom or what they mean. */
  question: string
  /** What they had asked before. */
  before?: string
}

/** What each of their sentences means. */
export function understand(asked: Whose, question: string, talk: Talk): Meaning[] {
  const last = lastOf(asked, talk)
  return sentencesIn(question).map(sentence => meaningOf(asked, sentence, talk, last))
}

/** "都是啥" after a sentence belongs to it. */
const sentencesIn = (question: string) => question.split(/[?？。；;\n]/).map(part => part.trim()).filter(part => /[\p{L}\p{N}]/u.test(part))
  .reduce<string[]>((parts, part) => parts.length && part.length <= TAIL ? [...parts.slice(0, -1), `${parts.at(-1)}，${part}`] : [...parts, part], []).slice(-SENTENCES)
const TAIL = 4
/** Others wait while each is heard, and nobody asks more at once: whoever tells a long story asks at its end. */
const SENTENCES = 4

const SHORTER = /^(?:太长|说短|再?短|太多字|就一句|简单[点说]|一句话)/
/** So far back a talk is remembered. */
const REMEMBERED = 4

/** What they meant before, with which all their sentences go on. */
function lastOf(asked: Whose, talk: Talk): Meaning | undefined {
  const earlier = talk.asked.slice(-REMEMBERED)
  const before = { ...talk, asked: earlier.slice(0, -1) }
  return earlier.length ? meaningOf(asked, earlier.at(-1)!, before, lastOf(asked, before)) : undefined
}

function meaningOf(asked: Whose, said: string, talk: Talk, last?: Meaning): Meaning {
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

/** What answers: a way to do it, figures, advice, or a text. */
type Kind = 'way' | 'figures' | 'advice' | 'text'
const kindOf = (name: Name): Kind | undefined => name in copy ? 'text' : name in ways ? 'way' : name in records ? 'figures' : name in advice ? 'advice' : undefined

const asked: [said: RegExp, kind: Kind][] = [
  [/[写编拟](?!错|了|着)|文案|广告语|祝福|[起取想]个?.{0,4}名/, 'text'],
  [/要不要|该不该|值不值|值得|划得来|划算|[么样]办|(?:什么|啥|么事|没有?|有)(?:好?办法|法子)|哪.{0,5}(?:好|稳|合适|划)|热闹|多[赚卖]/, 'advice'],
  [/(?:怎么|咋|如何)(?:才能?|能|把|去|给|让|跟)?(?:[停改设弄搞加删发退开关取做建用撤换传填写办]|找回)|[咋怎]么?[弄搞]|能不能|可不可以|(?:可以|行|能[设弄定改])(?:[吗么不]|不行)|在哪里?[设弄改填点]/, 'way'],
  [/多少|几(?![天个]?[点号])|谁(?!.{0,3}能)|哪一?[个天款些位张](?!算)|一共|占/, 'figures'],
]
/** What they ask for, where the words show it. */
const wanted = (question: string): Kind | undefined => asked.find(([said]) => said.test(question))?.[1]

/** So much less likely is a wish of the other kind. */
const OTHER_KIND = 0.25

/** Who asks how to end somebody's login wants no figures of them, however much of the sentence tells of those. */
function weigh(heard: Heard<Name>, question: string): Heard<Name> {
  const kind = wanted(question)
  if (!kind) return heard
  const weighed = heard.wishes.map(({ name, sure }) => ({ name, sure: sure * ([undefined, kind].includes(kindOf(name)) ? 1 : OTHER_KIND) }))
  const [before, after] = [heard.wishes, weighed].map(wishes => wishes.reduce((sum, { sure }) => sum + sure, 0))
  return { ...heard, wishes: weighed.map(({ name, sure }) => ({ name, sure: sure * before / after })).sort((a, b) => b.sure - a.sure) }
}

/** Where the conditions of a sentence hide its wish, it is heard without them: "工作日中午平均收多少". */
function hearWish(asked: Whose, question: string): Heard<Name> {
  const whole = weigh(hear(asked, question), question)
  const { about, days, limit, without } = read(question)
  const bare = about.replaceAll(TAKEN, '')
  // "除了会员卡和充值，这个月收了多少" is about neither.
  const rest = without && !about.includes(without) ? hear(asked, bare) : undefined
  if (rest && sureOf(rest).length && rest.wishes[0].name in records) return rest
  // Nobody asks for the way to "二十块以下的单子这个月有几笔".
  const [best, next] = whole.wishes
  if (best.name in ways && best.sure < PLAIN && next.name in records && days.length && limit && /几|多少/.test(about)) return { ...whole, wishes: [{ ...next, sure: SURE }, best] }
  if (best.sure >= PLAIN || bare.length === question.length || bare.length < SHORTEST) return whole
  const heard = hear(asked, bare)
  if (sureOf(whole).length) return heard.wishes[0].sure >= PLAIN && heard.wishes[0].name in records && best.name in records ? heard : whole
  return sureOf(heard).length && heard.wishes[0].name in records && whole.wishes.slice(0, 2).some(({ name }) => name in records) ? heard : whole
}
const SHORTEST = 4

/** The rules have heard every danger that they know: who is sent to hospital without them must have been plain. */
function sureOf({ wishes }: Heard<Name>): Name[] {
  const [{ name, sure }] = wishes
  // Where all would be answered from the records, or all by a way, the nearest serves better than asking back.
  const kind = kindOf(name)
  const ofKind = kind ? wishes.filter(one => kindOf(one.name) === kind).reduce((sum, { sure }) => sum + sure, 0) : 0
  return sure >= (name === 'urgent' ? PLAIN : SURE) || sure >= NEAR && ofKind >= PLAIN ? [name] : []
}

const CLAUSES = 8

/** "十一月卖了多少，最差那天是几号" asks the records twice; of a long story a plain part tells more than the whole. */
function namesIn(asked: Whose, question: string, whole: Name[]): Name[] {
  // What things cost together is asked of the same things.
  const parts = question.split(/[，,]/).filter(part => !/^[比跟]|^(?:一共|总共|合计)?(?:是|有)?(?:多少|几多|好多)钱$/.test(part))
  if (parts.length < 2 || parts.length > CLAUSES) return whole
  const plain = new Set(parts.map(part => hear(asked, part).wishes[0]).filter(({ name, sure }) => sure >= PLAIN && isHelp(name)).map(({ name }) => name))
  const isTwice = plain.size === 2 && [...plain].every(name => name in records)
  return isTwice || !whole.length ? [...plain].slice(0, 2) : whole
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
