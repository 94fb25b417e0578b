/** Texts that merchants want written: which form one has, whom it is for, and what they say of it in the talk. */
import { literally } from '../../../../src/shared/literally'
import { STRANGER } from '../../../tools/hearing/words'
import { isQuestion, questionsIn } from '../../talk/apart'
import { withoutAsides } from '../../talk/readings'
import { spelledOut } from '../../talk/references'
import type { Turn } from '../../talk/turn'
import type { Abilities } from '../ability'
import { complaints } from '../advice/complaint'
import { fixed, nearestBeside, says } from '../fixed'
import { nexts } from '../next'
import { Question } from '../question'
import { peopleIn, type Whose } from '../tables/whose'
import { earsOf, SOURCE } from '../talk-names'
import { clausesIn, complaintIn, isManner, roleOf, wantsAnswer, wantsReply, wantsText } from './clauses'
import { Draft, type Form, LEADS } from './draft'
import { letterFor } from './reply'

const [ADVERT, NOTICE, GREETING, REPLY, COMEBACK, JOB] = ['帮我写个文案', '写个通知，说件事', '写个祝福', '帮我回客人一句', '写句话喊老客回来', '写个招聘']
const THANKS = '谢谢您来照顾我们，上次还满意吗？哪里不好，直接告诉我们'

const notice: Form = { opening: '各位客人：', usual: '__（什么事，哪天）' }
const forms: Record<string, Form> = {
  [ADVERT]: { usual: '__（什么东西，多少钱）', ending: '等您来！', isAdvert: true, isFestive: true },
  ...Object.fromEntries([NOTICE, '写个放假通知', '写个照常营业的通知', '写个涨价通知', '写个活动通知', '写个搬家通知', '写个解释', '写个失物招领', '写个禁止吸烟的牌子'].map(name => [name, notice])),
  [JOB]: { opening: '招人：', usual: '__（做什么，几点到几点，一个月多少）', ending: '想来的打电话或到店里聊。' },
  [REPLY]: { opening: '您好，', usual: '__（怎么答他）' },
  [GREETING]: { usual: '祝您和家人身体健康，万事顺顺当当', isFestive: true },
  [COMEBACK]: { usual: '好久没见您来了，挺惦记的', ending: '等您来！', isFestive: true },
}

const SORRY: Form = { opening: '真对不起，', usual: '这次是我们没做好', ending: '，是我们没做好。您看是给您补上，还是退给您？', isAlone: true }

/** What says plainly which form it has, where that is like the two most usual ones. */
const plain: [said: RegExp, form: string][] = [
  [/[话句]回(?!来)/, REPLY], [/招(?![牌呼])/, JOB], [/朋友圈/, ADVERT], [/通知|提[醒示]|告示|公告|牌子/, NOTICE], [/[给叫喊问](?!我|大家)[^，,]{1,20}[写来]|[给问][他她]|[老熟]客|老主顾|[来过]坐坐/, COMEBACK],
]

/** What one may say stands in quotes. */
const QUOTED = /“([^”]{8,}[。！？])”/

/** As it is begun by the question that asks for it; `told` was answered before. What stands with the questions is no draft, or one in quotes. */
function begun(asked: Question, said: string, told = '', letter = letterFor(asked, said, told)): Draft | string {
  if (letter) return new Draft(asked, { usual: letter.usual }, letter.to).begin(said)
  const what = wantsReply(said) ? undefined : complaintIn(said)
  if (what) return new Draft(asked, SORRY).say(what)
  const nearest = nearestBeside(ADVERT, asked)
  const name = [ADVERT, NOTICE].includes(nearest) && plain.find(([words]) => words.test(said))?.[1] || nearest
  const member = asked.member?.called ?? peopleIn(asked, told).find(({ called }) => said.includes(called.replace(/（.*/, '').slice(-2)))?.called ?? new RegExp(`[给叫回](${STRANGER.source})`).exec(said)?.[1]
  const isReply = wantsReply(said) && !new Draft(asked, forms[REPLY]).begin(said).isTold
  if (isReply || !(name in forms)) {
    const text = isReply ? complaints.complaint.answer(asked) : copied[name]
    const quote = typeof text === 'string' && text.endsWith('”') && QUOTED.exec(text)?.[1]
    return quote ? new Draft(asked, { usual: '' }).say(quote) : typeof text === 'string' ? text : text(asked)
  }
  // One regular gets no notice to all, and whoever came last week isn't missed.
  const form = forms[member && name !== GREETING ? COMEBACK : name]
  // "提醒她来用" tells what was just told of her card.
  const [, card] = member && /提醒/.test(said) ? new RegExp(`${literally(member)}(的[^。；]*[卡券][^。；]*)`).exec(told) ?? [] : []
  const usual = card ? `您${card}，有空来用` : form === forms[COMEBACK] && /来过|刚来|上周|昨天/.test(said) ? THANKS : form.usual
  return new Draft(asked, { ...form, usual }, member).begin(said)
}

export const writeText = (asked: Question, said = asked.words): string => String(begun(asked, said))

const copied: Record<string, string | ((asked: Question) => string)> = {
  ...Object.fromEntries(Object.keys(forms).map(form => [form, (asked: Question) => writeText(asked)])),
  写个店铺介绍: ({ shop }) => `${shop.name}：${shop.intro || '__（卖什么，做了几年）。'}${shop.address && `在${shop.address}，`}${shop.hours && `${shop.hours}开门，`}路过进来坐坐。`,
  ...fixed.written('copy'),
}
export const copy = { copy: says(copied) } satisfies Abilities

const SENDING = '长按这段话复制。发给一位客人：在商户中心点“客户消息”，点开他，粘贴就能发；发给会员：打开“生意Marrowind”→“标签”→“精准营销”；发朋友圈和微信群，直接粘贴。'

const isText = ({ answer }: Turn) => answer.includes('——') || QUOTED.test(answer) && !answer.endsWith(SOURCE) || answer === SENDING

const CHANGING = '这样改我不会，只能写长写短，或者加上你说的话：比如“加上第二杯半价”。别的照着改一改就能发。'

/** Whether they want the last text otherwise: whatever asks nothing and begins nothing else does. */
function isChange(said: string, last?: Turn): boolean {
  const clauses = clausesIn(said)
  const roles = clauses.map(roleOf)
  if (!last || roles.includes('other') || roles.every(role => role === 'aside') || clauses.some(clause => /吗$/.test(clause) || isQuestion(clause.replace(/[写编拟][一几两]?[个条句段]/, '')) && !LEADS.test(clause))) return false
  return !wantsAnswer(said) && !clauses.some((clause, at) => wantsText(clause) && (roles[at] === 'aside' || !isManner(clause)))
}

/** The text that they want, made of all that they said of it; nothing where they want none. */
export function textFor(whose: Whose, said: string, talk: Turn[]): string | undefined {
  const texts = talk.slice(talk.findLastIndex(turn => !isText(turn)) + 1)
  if (texts.length && nexts.hear(said).wishes[0]?.name === 'send') return SENDING
  const all = [...texts, { question: said, answer: '' }]
  const from = all.findLastIndex(({ question }, at) => !isChange(question, all[at - 1]))
  const before = talk.slice(0, talk.length - texts.length + from)
  const [{ question, answer }] = all.slice(from)
  const spelled = spelledOut(withoutAsides(question).text, before, earsOf(whose).names)
  const told = before.slice(-2).map(({ answer }) => answer.replace(/1\d{10}/g, '')).join('\n')
  const letter = letterFor(whose, spelled, told, question)
  const parts = questionsIn(spelled)
  const isOther = (part: string) => isQuestion(part) && !wantsText(part)
  if (!answer && !letter && (!wantsText(question) || parts.some(isOther))) return undefined
  const wish = parts.filter(part => !isOther(part)).join('，') || spelled
  const quote = QUOTED.exec(answer)?.[1]
  const draft = quote ? new Draft(whose, { usual: '' }).say(quote) : begun(new Question(whose.store, whose.shop, wish), letter ? question : wish, told, letter)
  const text = String(typeof draft === 'string' ? draft : all.slice(from + 1).reduce((text, { question }) => text.change(question), draft))
  return text === texts.at(-1)?.answer ? `${text}\n${CHANGING}` : text
}
