/** Who answers one sentence of a merchant. */
import { sentencesIn } from '../../core/text'
import { townOf } from '../assistant/find/town'
import { shopsNamed } from '../assistant/hear/names'
import type { RecordsAnswer } from '../records/answer-from-records'
import { EVER, type When } from '../records/when'
import { wayIn } from './ability'
import { asksFigures } from './asks-figures'
import { whyItsOff } from './figures'
import { SURE, type Told } from './fixed'
import { abilities, isHelp, type Name } from './hearing'
import { partnerOf, withPlaces } from './people-and-goods'
import type { Question } from './question'
import { reckon, records } from './records'
import type { Sentence } from './sentence'
import { talk } from './talk'
import { unknownIn } from './unknown'
import { writeText } from './writing'
import { wantsText } from './writing/clauses'

type Near = Pick<Told, 'name' | 'text' | 'sure'>

/** What the records know of their answer, and which table told it. */
export interface Answer extends Partial<Pick<RecordsAnswer, 'isOfAll' | 'explained' | 'goesOn' | 'isNamed'>> { name?: Name; text: string; table?: string; when?: When; /** What is told as it stands, and may be meant. */ near: Near[]; /** Only this comes near what they say. */ isNear?: boolean }
type Answering = (sentence: Sentence) => Omit<Answer, 'near'> | undefined

/** They are asked in this order, and the first who has something to say answers. */
const inOrder: Answering[] = [
  // Who wants a text gets one, whatever it is about: "写条短信告诉老客，土鸡蛋到了".
  fromTexts,
  // What is off can't work, whatever else they ask of it: "小满怎么登不上去了".
  fromStanding,
  // How something stands, the records know, if they explain enough of the question: "生日券满多少能用".
  fromFigures,
  // What is told as it stands, if it is surely meant: ways, advice, texts, and what isn't there.
  sentence => (sentence.fixed().at(0)?.sure ?? 0) < SURE ? undefined : fromFixed(sentence),
  // Where nothing of it is surely meant, the sentence as a whole decides: for the records …
  fromRecords,
  // … or what is told as it stands and comes near it: it is said to which question that is the answer.
  fromFixed,
]

export function answerSentence(sentence: Sentence): Answer {
  const near = sentence.fixed().map(({ name, sure, ...one }) => ({ name, sure, text: wordsOf(sentence.asked, one) }))
  for (const rule of inOrder) {
    const answer = rule(sentence)
    if (answer?.text) return { near, ...answer }
  }
  return { text: '', near }
}

/** So many of the nearest are told. */
const FEW = 2
/** Who isn't surely heard hears to which questions these are the answers. */
export function nearest(all: Near[]): string {
  const told = all.toSorted((a, b) => b.sure - a.sure).filter(({ name }, at, sorted) => sorted.findIndex(one => one.name === name) === at).slice(0, FEW)
  return told.length ? `没听准，可能是问：${told.map(({ name, text }) => `\n“${name}”：${text}`).join('')}` : ''
}

/** Under this name goes whatever the tables tell, of any record: so it is said where it comes from. */
const FIGURES: Name = 'takings'

/** So much of a question the records must explain at least. */
const LEAST = 0.6
/** So near a fixed answer must be to be told at all. */
const NEAR = 0.3
/** So sure a wish must be for the tables to give way to it. */
const SURELY = 0.98

function fromTexts({ asked, meaning: { said } }: Sentence): ReturnType<Answering> {
  // "写条朋友圈吧" is about what was told last, or about what sells best.
  return wantsText(said) ? { name: 'copy', text: writeText(asked, said), explained: 1 } : undefined
}

function fromStanding({ asked, meaning: { said } }: Sentence): ReturnType<Answering> {
  const why = whyItsOff(asked.store, asked.shop, said)
  return why ? { name: FIGURES, text: wayIn(asked.shop, why) } : undefined
}

function fromFigures(sentence: Sentence): ReturnType<Answering> {
  const { meaning: { said, wishes }, heard, fixed, figures } = sentence
  const other = fixed().at(0)
  const unnoted = unknownIn(sentence.asked)
  if (unnoted && heard && heard in records) return { name: FIGURES, text: unnoted }
  // "每笔扣我多少" is asked of the town's fees.
  const isOther = heard && !(heard in records) && (heard in talk || wishes[0].sure >= SURELY && !figures().last.thing)
  if (isOther || !asksFigures(said) || other && WHY.test(said)) return undefined
  if (figures().isVague || figures().isOfAll && (other || heard === 'person') || figures().explained < Math.max(LEAST, other?.sure ?? 0)) return undefined
  return fromRecords(sentence) ?? { name: FIGURES, ...knownOf(figures()) }
}

const names = Object.keys(abilities) as Name[]

const wordsOf = (asked: Question, { by, text }: Pick<Told, 'by' | 'text'>) => ownRule(asked, names.find(name => abilities[name].answer === by)) + text.replace('帮你入驻的合伙人', () => partnerOf(asked.store, asked.shop))

function fromFixed(sentence: Sentence): ReturnType<Answering> {
  const [told] = sentence.fixed()
  if (!told || told.sure < NEAR) return undefined
  const name = names.find(name => abilities[name].answer === told.by)
  const [isNear, text] = [told.sure < SURE && !!name && isHelp(name), wordsOf(sentence.asked, told)]
  return { name, explained: told.sure, isNear, text: isNear ? nearest([{ ...told, text }]) : text }
}

const WHY = /为[什啥何么]|(?:怎么|咋)[^，,回]{0,6}(?:会|还|没|不|都|老|总|这么|越|突然|一下)|怎么回事/

/** Less is no answer to it. */
const HALF = 0.5

function fromRecords({ asked, heard, meaning: { said }, figures }: Sentence): ReturnType<Answering> {
  if (!heard || !(heard in records)) return undefined
  if (isOfOther(asked)) return { name: 'rank', text: records.rank.answer(asked) }
  const known = reckon(heard, asked)
  // "上次是什么时候做的" speaks of nobody.
  if (!known && (figures().explained < HALF || figures().isVague || heard === 'person' && figures().isOfAll)) return undefined
  const text = known ?? figures().text
  // Few reasons are written down.
  return { name: heard, ...known ? {} : knownOf(figures()), text: `${!known && WHY.test(said) && !text.includes('原因') ? '为什么，记录里看不出来。能看到的：' : ''}${text}` }
}

/** The days stay until others are named, but for all that there ever was. */
const knownOf = ({ text, isOfAll, explained, goesOn, isNamed, names: [table], last: { shared: { when } } }: RecordsAnswer) =>
  ({ text, isOfAll, explained, goesOn, isNamed, table, when: when?.name && when.from > EVER.from ? when : undefined })

/** This shop's figures are no answer to what another one earns. */
const isOfOther = (asked: Question) => /^(?:隔壁|对面|旁边|别人?家|同行)(?!.{0,4}来)/.test(asked.words) || namesOther(asked)

/** "青禾有几个员工", but not whom 青禾 sent, nor a customer called 怀德路木木. */
const namesOther = ({ store, shop, words }: Question) => !/介绍|推荐|联盟/.test(words) && shopsNamed(townOf(store), withPlaces(store, shop, words)).some(one => one.shop.id !== shop.id)

/** What they wrote of it themselves comes first: "三公里内满39元免费送". */
const ownRule = ({ shop }: Question, name?: Name) => name === 'howDelivery' ? sentencesIn(shop.intro).filter(line => /送(?!您|你)/.test(line)).map(line => `你的简介写着“${line}”。\n`).join('') : ''
