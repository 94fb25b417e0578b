/** From a merchant's question to its answer. */
import { shops } from '../../catalog/shops/tables'
import { laidOut } from '../../core/laid-out'
import { dangerIn } from '../../tools/hearing/danger'
import { plainly } from '../../tools/hearing/words'
import { knownAbout, WRITTEN } from '../knowledge'
import { type Ability, wayIn } from './ability'
import { standingOf, tellFigures } from './figures'
import { tellFixed } from './fixed'
import { abilities, isHelp, listener, type Name } from './hearing'
import { asksFigures } from './kinds'
import { partnerOf } from './named'
import { outside } from './outside'
import { Question } from './question'
import { reckon, records } from './records'
import { tellSum } from './sums'
import { CANT } from './talk'
import { type Meaning, type Talk, understand } from './understand'
import { unknownIn } from './unknown'
import { ways } from './ways'
import { PLAIN } from './wish'

const SOURCE = '\n（按本店记录统计）'

/** Likely enough to be offered. */
const LIKELY = 0.2

interface Told { text: string; isAnswer: boolean }

const YES = /^(是|对|嗯|没错|就是)+(的|这个)?$/
/** What they were offered alone, they may just agree to. */
const OFFERED = /^没太听明白。你是想问“([^”]+)”？/

/** Whose shop it is, and what they say. */
interface Asking extends Pick<Question, 'store' | 'shop'> { question: string }

export function answerFor({ shop, ...asking }: Asking, talk: Talk): Told {
  // What is looked up with this record is known as long as it takes to answer.
  const asked = { ...asking, shop: { ...shop } }
  const offered = YES.test(plainly(asked.question)) ? OFFERED.exec(talk.answer)?.[1] : undefined
  if (offered) return answerFor({ ...asked, question: offered }, { asked: [], answer: '' })
  const danger = dangerIn(asked.question)
  if (danger) return { text: danger.advice, isAnswer: false }
  const heard = understand(asked, asked.question, talk)
  const told = heard.map(meaning => ({ ...meaning, ...tell(asked, meaning) }))
  const known = !WRITTEN.test(asked.question) && told.some(({ name }) => name && name in records && name !== 'askedByClients') ? undefined : tellKnown(asked, heard)
  if (known) return { text: known, isAnswer: true }

  // What they say beside a question needs no answer.
  const telling = told.filter(({ name }) => name && isHelp(name))
  const answered = telling.length ? telling : told.filter(({ name }) => name).slice(0, 1)
  if (!answered.length) return { text: heard.length ? askBack(heard[0]) : CANT, isAnswer: false }
  const text = laidOut([...new Set(answered.map(({ text }) => text))].join('\n')) + (answered.some(({ name }) => name && name in records) ? SOURCE : '')
  // Word for word the same helps nobody who asks on.
  return text === talk.answer && talk.asked.at(-1) !== asked.question ? { text: '刚才说的就是我知道的全部。想问别的，换个说法再问我一次。', isAnswer: false } : { text, isAnswer: !answered.some(({ name }) => name && name in outside) }
}

/** What they ask for themselves, not for a customer: reasons, how to do it. */
const OWN = /^(?!.{0,4}(?:客人|客户|顾客)[^，,]{0,4}问)(?=.*(?:多少|几|哪|什么时候|多久|怎么|如何|咋|为[什啥]|要不要|该不该|[帮给]我|写))/

/** What the merchant wrote down for their customers gives way to the records, and to what they ask for themselves. */
function tellKnown({ store, shop, question }: Asking, heard: Meaning[]): string | undefined {
  const isHisOwn = !WRITTEN.test(question) && heard.some(({ names: [name] }) => name && name !== 'askedByClients' && isHelp(name) && OWN.test(question))
  const known = isHisOwn ? undefined : knownAbout(store, shop.id, question)
  return known && `${known.content}\n（来自本店知识库：${known.title}）`
}

const calledBy = (name: Name) => listener.offer(name).replace('客人名', '某位客人').replace('商品名', '某个商品')

/** "就说一句" wants no more. */
const BRIEFLY = /说一句|一句话|别.{0,4}(?:一大堆|啰嗦|废话)|简单[点说]|长话短说/

const NEXT_DOOR = /^(?:隔壁|对面|旁边|别人?家|同行)(?!.{0,4}来)[^，,。我本]*(?:营业额|流水|收[了入]|卖了|会员|多少单|几单)/

/** This shop's figures are no answer to what another one earns. */
const isOfOther = ({ store, shop, words }: Question) => NEXT_DOOR.test(words) || store.kept(shops).some(({ id, name }) => id !== shop.id && words.includes(name))

const names = Object.keys(abilities) as Name[]
/** Under this name goes whatever the tables tell, of any record: so it is said where it comes from. */
const FIGURES: Name = 'takings'

/** So much of a question the records must explain at least. */
const LEAST = 0.6

/** Who answers a sentence, and what they say. */
function tell({ store, shop }: Pick<Asking, 'store' | 'shop'>, { question, before, said, earlier, names: [heard], wishes }: Meaning): { name?: Name; text: string } {
  const asked = new Question(store, shop, question, before === undefined ? undefined : new Question(store, shop, before))
  const sum = tellSum(asked)
  if (sum) return { name: heard ?? wishes.at(0)?.name, text: sum }
  const standing = standingOf({ store, shop, words: said })
  const told = standing?.isOff ? undefined : tellFixed(asked, heard && abilities[heard].answer)
  // Of what works, only a reason that is surely meant says more.
  if (standing && !(told && told.sure >= PLAIN)) return { name: FIGURES, text: finished(asked, wayIn(shop, `${standing.text}${standing.isOff ? '' : '还是不行，把那一页截图发给帮你入驻的合伙人。'}`)) }
  const by = told && names.find(name => abilities[name].answer === told.by)
  const fixed = told && { name: by, text: `${by && by in ways ? whomFor(asked) : ''}${finished(asked, told.text)}` }
  const isOfFigures = heard !== undefined && heard in records
  const known = asksFigures(said) && !(told && WHY.test(said)) && (fixed ?? !isOfFigures) ? tellFigures({ store, shop, words: said, earlier }, { wishes }) : undefined
  const isKnown = known && known.explained >= Math.max(LEAST, told?.sure ?? 0)
  if (isOfFigures) return !isKnown && fixed || tellRecords(heard, asked, { said, earlier, wishes }, known?.text)
  if (isKnown) return { name: FIGURES, text: known.text }
  return fixed ?? (heard ? { name: heard, text: answerOf(heard, asked) } : { text: '' })
}

const WHY = /为[什啥何么]|(?:怎么|咋)[^，,回]{0,6}(?:会|还|没|不|都|老|总|这么|越|突然|一下)|怎么回事/

const WHOM = /(?:给|叫|喊|请|通知|提醒)([^，,]{2,16}?的(?:人|客人?|顾客|会员|老客|(?=[发送写])))(?!自动)[^，,]*[发送写说回来]/

/** "怎么给快一个月没来的人发张券": who these are comes before the way. */
function whomFor({ store, shop, words }: Question): string {
  const [, whom] = WHOM.exec(words) ?? []
  const { text = '', names: [table = ''] = [], explained = 0, rows = [] } = whom ? tellFigures({ store, shop, words: `${whom}有哪些` }) : {}
  return /members|cards|coupons/.test(table) && rows.length && explained >= LEAST ? `${text}\n` : ''
}

function tellRecords(name: Name, asked: Question, { said, earlier, wishes }: Pick<Meaning, 'said' | 'earlier' | 'wishes'>, told?: string): { name: Name; text: string } {
  if (isOfOther(asked)) return { name: 'rank', text: records.rank.answer(asked) }
  const known = unknownIn(asked) ?? reckon(name, asked)
  const text = known ?? told ?? tellFigures({ store: asked.store, shop: asked.shop, words: said, earlier }, { wishes }).text
  // Few reasons are written down.
  return { name, text: `${!known && WHY.test(said) && !text.includes('原因') ? '为什么，记录里看不出来。能看到的：' : ''}${text}` }
}

function answerOf(name: Name, asked: Question): string {
  const ability = abilities[name] as Ability
  const text = ability.answer(asked)
  return ability.again ? text : finished(asked, text)
}

function finished({ store, shop, words }: Question, text: string): string {
  const whole = text.replace('帮你入驻的合伙人', () => partnerOf(store, shop))
  return BRIEFLY.test(words) ? `${whole.split(/[。\n]/)[0].replace(/：\d.*/, '')}。` : whole
}

/** Only what is truly near is offered. */
function askBack({ wishes }: Meaning): string {
  const near = wishes.slice(0, 2).filter(({ name, sure }) => sure >= LIKELY && isHelp(name)).map(({ name }) => `“${calledBy(name)}”`)
  return near.length ? `没太听明白。你是想问${near.join('，还是')}？${near.length > 1 ? '' : '是就回个“是”，不是就'}换个说法再问我一次。` : CANT
}
