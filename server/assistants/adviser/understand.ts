/** What a merchant's sentences mean, each made whole from the talk before it. */
import type { Heard } from '../../tools/hearing/listener'
import { TAKEN } from '../../tools/hearing/period'
import { read } from '../../tools/hearing/said'
import { isNoun, plainly, wordsIn } from '../../tools/hearing/words'
import { SPENDS } from '../talk/parts'
import { type Ears, toldBy, type Turn } from '../talk/questions'
import { toldIn } from '../talk/told'
import { wholeOf } from '../talk/whole'
import type { Ability } from './ability'
import { abilities, hear, type Name } from './hearing'
import { asksFigures } from './kinds'
import { namesIn as namesOf } from './talk-names'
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

/** What each of their sentences means. */
export function understand(asked: Whose, question: string, turns: Turn[]): Meaning[] {
  const { text, earlier } = wholeOf(question, turns, earsOf(asked))
  return sentencesIn(text).map((said, at, all) => {
    const before = at ? all[at - 1] : earlier
    return { ...meaningOf(asked, said, before), said, earlier: !before ? undefined : { words: before, wishes: hear(asked, before).wishes, isAtOnce: at > 0 } }
  })
}

/** Words for what anything may have, and for whom it may concern: they name no subject. */
const ANYTHINGS = /^(?:钱|卡|卡里|余额|名字|电话|手机号?|价格?|价钱|地址|数量|次数|个?人|客人|顾客|会员|条|账|头|家|东西|时候|时间|原因|办法|单|文案|朋友圈|短信|消息|广告|通知|回复|话)$/

const nounsIn = (sentence: string) => wordsIn(plainly(read(sentence).about.replaceAll(TAKEN, ' ').replace(SPENDS, ' '))).filter(isNoun)
const thingsIn = (sentence: string) => nounsIn(sentence).filter(word => !ANYTHINGS.test(word))

const earsOf = (asked: Whose): Ears => {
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
/** "哪样卖得最多" */
const OF_GOODS = /哪[款样道]|什么.{0,3}卖|卖什么/

/** "几点最忙，晚上要不要多排个人" wants a figure, and then advice. */
const ADVICE = /(?<=(?:几|多少|多久|谁|哪)[^，,]*)[，,](?=[^，,]*(?:要不要(?!钱)|该不该)[^，,]*$)/
const STATE = /(?:还在|还[有剩能]|[开关停][着了没]|有没有).*$/
/** "自动发红包关了吗，怎么开" wants to hear how it stands, and then the way. */
const WAY = /(?<=(?:[吗没]|没有|还有多少.?))[，,](?=(?:那|不够了?|没了|用完了)?(?:怎么|在哪里?|去哪里?)(?:开|关|停|改|设|弄|充|买|加|打开|续)[^，,]{0,2}$)/
/** "剪发券老客能不能也领，现在领了多少" wants leave, and then a figure of the same thing. */
const FIGURE = /(?<=能不能[^，,]*)[，,](?=(?:现在|目前|已经|一共)?[^，,]{0,4}(?:多少|几张)[^，,]{0,4}$)/
const THING = /^.*?(?:券|卡|红包|活动|帖子?|方案)/

function apart(sentence: string): string[] {
  const [leave, figure] = sentence.split(FIGURE)
  if (figure) return [leave, `${THING.exec(leave)?.[0] ?? ''}${figure}`]
  const [first, then = ''] = sentence.split(ADVICE)
  if (asksFigures(first) && nounsIn(then).length) return [first, then]
  const [state, way] = sentence.split(WAY)
  return way && asksFigures(state) ? [state, `${state.replace(STATE, '')}${way}`] : [sentence]
}

/** "都是啥" after a sentence belongs to it. */
const sentencesIn = (question: string) => question.split(/[?？。；;\n]/).map(part => part.trim()).filter(part => /[\p{L}\p{N}]/u.test(part))
  .reduce<string[]>((parts, part) => parts.length && (part.length <= TAIL || /^[比跟]/.test(part)) ? [...parts.slice(0, -1), `${parts.at(-1)}，${part}`] : [...parts, part], []).flatMap(apart).slice(-SENTENCES)
const TAIL = 4
/** Others wait while each is heard, and nobody asks more at once: whoever tells a long story asks at its end. */
const SENTENCES = 4

/** So much better a question must be understood alone to need no subject. */
const CLEARLY = 0.1

/** "在哪设" is plain of nothing. */
const WHERE = /^(?:具体)?(?:要|该|应该)?[在去从到]?(?:哪里?|什么地方|哪个页面|怎么|如何)(?:可以|能|去)?(?:看|查|找|弄|搞|设置?|点|进|操作|打开|发|改|办|做|删|加|停|关|退|取消)?(?:进去|到|一下|的|它|掉|除)?$/

/** Alone, or with what they spoke of before: whichever is understood better. */
function meaningOf(asked: Whose, said: string, before = ''): Pick<Meaning, 'names' | 'wishes' | 'question'> {
  const heard = (question: string) => ({ question, wishes: hearWish(asked, question).wishes })
  const named = ({ question, wishes }: ReturnType<typeof heard>) => ({ question, wishes, names: namesIn(asked, question, sureOf({ wishes, words: [] })) })
  const alone = heard(said)
  const [{ name, sure }] = alone.wishes
  // What a text is for stands in the talk before it.
  if (before && name === 'copy') return named({ ...alone, question: `${before.replaceAll('，', '')}${said}` })
  if (!before || thingsIn(said).length) return named(alone)

  const clauses = before.split('，').slice(-CLAUSES)
  const subjects = [...new Set(clauses.map(part => thingsIn(part).join('')).filter(Boolean))]
  const [whole = alone] = surest(subjects.map(subject => heard(`${subject}${said}`)))
  // Where the wish is plain, the subject only says of what.
  if (sure >= PLAIN && !WHERE.test(said)) return named(whole.wishes[0].name === name ? whole : alone)
  const telling = clauses.filter(clause => !subjects.length || thingsIn(clause).length)
  const [best] = surest([whole, ...[...telling, clauses.join('，')].map(clause => heard(`${toldBy(clause)}${said}`))])
  return named(sure > best.wishes[0].sure + CLEARLY ? alone : best)
}
/** So far back a subject is looked for. */
const CLAUSES = 5

const surest = <Heard extends Pick<Meaning, 'wishes'>>(all: Heard[]): Heard[] => all.toSorted((a, b) => b.wishes[0].sure - a.wishes[0].sure)
