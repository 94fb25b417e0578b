/** What a merchant's sentences mean, each made whole from the talk before it. */
import type { Heard } from '../../tools/hearing/listener'
import { TAKEN } from '../../tools/hearing/period'
import { read } from '../../tools/hearing/said'
import { isNoun, plainly, wordsIn } from '../../tools/hearing/words'
import { questionsIn } from '../talk/apart'
import { SPENDS } from '../talk/parts'
import { type Ears, toldBy } from '../talk/questions'
import { toldIn } from '../talk/told'
import type { Ability } from './ability'
import { abilities, hear, type Name } from './hearing'
import { asksFigures } from './kinds'
import { namesIn as namesOf } from './talk-names'
import { isUnrecorded } from './unknown'
import { hearWish, namesIn, PLAIN, sureOf, type Whose } from './wish'

export interface Meaning extends Pick<Heard<Name>, 'wishes'> {
  /** None where they aren't sure. */
  names: Name[]
  /** What they ask, and what they asked before that, if it goes on with it. */
  said: string
  earlier?: Pick<Heard<Name>, 'wishes'> & { words: string; isAtOnce?: boolean }
  /** With its subject, where only an earlier one names it. */
  question: string
}

/** What was asked before this, and whether in the same sentence. */
export type Earlier = Pick<NonNullable<Meaning['earlier']>, 'words' | 'isAtOnce'>

export function understand(asked: Whose, said: string, earlier?: Earlier): Meaning {
  return { ...meaningOf(asked, said, earlier), said, earlier: earlier && { ...earlier, wishes: hear(asked, earlier.words).wishes } }
}

/** Words for what anything may have, and for whom it may concern: they name no subject. */
const ANYTHINGS = /^(?:.{0,3}块?钱|价|卡|卡里|余额|名字|电话|手机号?|价格?|价钱|地址|数量|次数|个?人|客人|顾客|会员|条|账|头|家|东西|时候|时间|原因|办法|延期|单|文案|朋友圈|短信|消息|广告|通知|回复|话)$/

const nounsIn = (sentence: string) => wordsIn(plainly(read(sentence).about.replaceAll(TAKEN, ' ').replace(SPENDS, ' '))).filter(isNoun)
const thingsIn = (sentence: string) => nounsIn(sentence).filter(word => !ANYTHINGS.test(word))

export const earsOf = (asked: Whose): Ears => {
  const names = namesOf(asked)
  const nameOf = (text: string) => sureOf(hearWish(asked, text))
  return {
    names, told: toldIn,
    hasSubject: text => OF_GOODS.test(text) || names(text).length > 0 || thingsIn(text).length > 0,
    // What asks nothing after a text tells what should stand in it.
    isOfAnswer: (text, last, asks) => text.length <= SHORT && nameOf(last).some(name => {
      const { again } = abilities[name] as Ability
      return again !== undefined && (!asks || again.test(text))
    }),
    wants: text => /^(?:查|看|算|列|给我)/.test(text),
    isChat: text => text.length <= SHORT && nameOf(text).some(name => CHAT.includes(name)),
  }
}
const SHORT = 20
const CHAT: Name[] = ['hello', 'thanks', 'who', 'mood', 'sure']
/** "哪样卖得最多", "满减怎么设" */
const OF_GOODS = /满减|哪[款样道]|什么.{0,3}卖|卖什么/

/** "怎么把他账号停掉，他以前的业绩还在不在" asks what comes of it. */
const OUTCOME = /还[在算能]|已经/

const UNTIL = /开到[^，,]{1,3}点/
/** "余额最多的是谁，他多久没来了" asks of the one who is named only in the answer. */
const POINTS_BACK = /^[他她](?![们家的])/

function belongs(part: string, before: string): boolean {
  const isFigure = asksFigures(before) || before.endsWith('呢')
  // "晚上九点以后还有没有生意，值不值得开到十点半" speaks of one span.
  const isOneSpan = UNTIL.test(part) && read(before).hours !== undefined
  const isOutcome = !isFigure && OUTCOME.test(part)
  // "哪天最差，是不是下雨" gets its day all the same.
  const isApart = POINTS_BACK.test(part) || isUnrecorded(part) && !isUnrecorded(before)
  return isOneSpan || isOutcome || !isApart && isFigure === asksFigures(part)
}

/** "几点最忙，晚上要不要多排个人" wants a figure, and then advice: each is answered by itself. Several figures the records tell together. */
export const wishesIn = (text: string): string[] => questionsIn(text).reduce<string[]>((parts, part) => {
  const before = parts.at(-1)
  return before && belongs(part, before) ? [...parts.slice(0, -1), `${before}，${part}`] : [...parts, part]
}, [])

/** So much better a question must be understood alone to need no subject. */
const CLEARLY = 0.1

/** "在哪设" is plain of nothing. */
const WHERE = /^(?:具体)?(?:要|该|应该)?[在去从到]?(?:哪里?|什么地方|哪个页面|怎么|如何)(?:可以|能|去)?(?:看|查|找|弄|搞|设置?|点|进|操作|打开|发|改|办|做|删|加|停|开|关|退|取消)?(?:进去|到|一下|的|它|掉|除)?$/

/** What a text names, as they call it. */
const calledIn = (asked: Whose, text: string) => [...new Set(namesOf(asked)(text).map(({ called }) => called))].join('')

const WRITE = /[写编拟][一几两]?[个条句段篇份]/
/** What a text is for stands in the talk before it; of a figure only whose it is: "新米卖了几袋，写个朋友圈推一下". */
function textWanted(asked: Whose, said: string, before: string): string {
  if (!asksFigures(before)) return `${before.replaceAll('，', '')}${said}`
  const thing = calledIn(asked, said) ? '' : calledIn(asked, before)
  return thing ? said.replace(WRITE, `$&${thing}的`) : said
}

/** "买菜省心券", and not only 券. */
function subjectOf(asked: Whose, clause: string): string {
  const [called, things] = [calledIn(asked, clause), thingsIn(clause).join('')]
  return things.length > called.length ? things : called
}

/** Alone, or with what they spoke of before: whichever is understood better. */
function meaningOf(asked: Whose, said: string, { words: before, isAtOnce }: Earlier = { words: '' }): Pick<Meaning, 'names' | 'wishes' | 'question'> {
  const heard = (question: string) => ({ question, wishes: hearWish(asked, question).wishes })
  const named = ({ question, wishes }: ReturnType<typeof heard>) => ({ question, wishes, names: namesIn(asked, question, sureOf({ wishes, words: [] })) })
  const alone = heard(said)
  const [{ name, sure }] = alone.wishes
  if (before && name === 'copy') return named({ ...alone, question: textWanted(asked, said, before) })
  if (!before || thingsIn(said).length) return named(alone)

  const clauses = before.split('，').slice(-CLAUSES)
  const subjects = [...new Set(clauses.map(clause => subjectOf(asked, clause)).filter(Boolean))]
  const [whole = alone] = surest(subjects.map(subject => heard(`${subject}${said}`)))
  // "员工有几个，怎么加一个新的" speaks of the same, and "自动发红包关了吗，怎么开" of all that is off.
  const same = isAtOnce && subjects.length ? [...WHERE.test(said) ? [heard(`${toldBy(before)}${said}`)] : [], whole] : []
  const meant = same.find(({ wishes }) => sureOf({ wishes, words: [] }).length)
  if (meant) return named(meant)
  // Where the wish is plain, the subject only says of what.
  if (sure >= PLAIN && !WHERE.test(said)) return named(whole.wishes[0].name === name ? whole : alone)
  const telling = clauses.filter(clause => !subjects.length || thingsIn(clause).length)
  const [best] = surest([whole, ...[...telling, clauses.join('，')].map(clause => heard(`${toldBy(clause)}${said}`))])
  return named(sure > best.wishes[0].sure + CLEARLY ? alone : best)
}
/** So far back a subject is looked for. */
const CLAUSES = 5

const surest = <Heard extends Pick<Meaning, 'wishes'>>(all: Heard[]): Heard[] => all.toSorted((a, b) => b.wishes[0].sure - a.wishes[0].sure)
