/** Letters to the members: what the shop wrote, and what the app does by itself. */
import { dayOf, startOf } from '../../../core/town-time'
import { type Notice, notices } from '../../../messaging/notices/tables'
import { byCruise, effectsOf } from '../../autopilot/ai-notices'
import { kinds } from '../../autopilot/rules'
import { aiLetters, cruiseRules, cruises } from '../../autopilot/tables'
import { during, money, type Records } from '../ability'
import { nameOf } from '../named'
import { type Asked, daysMeant, isAhead, isMeant, notYet, whenText } from '../question'
import { listed, type Rows, tellRows } from './rows'

/**
 * Answers what was sent to members in two ways. Questions about letters go through tellRows, which
 * works from the description in letters, while tellCruise picks its own way through questions
 * about the automatic rules. Both fall back to the last 30 days, and both read stored rows without
 * sending anything.
 */
const FEW = 3

const letters: Rows<Notice> = {
  unit: '封', what: '站内信', did: '收到站内信', usual: '近30天',
  all: ({ store, shop }, days) => store.all(notices, [{ shopId: shop.id }, during(notices.at, days)], { order: '-at' }), at: ({ at }) => at, who: ({ memberId: id }, { store }) => ({ id, name: nameOf(store, { memberId: id }) }),
  kinds: [{ said: /(?<![有看])没.{0,2}[看读]|未读/, what: '还没人看的站内信', did: '还没看站内信', is: ({ read }) => !read }, { said: /(?<!没)[看读]了|看过|点开|打开/, what: '看过的站内信', did: '看了站内信', is: ({ read }) => read }],
  tell(found, { said: { about } }, when) {
    // One letter to many members is stored once per member, so the Set leaves each text once. The
    // final "。" is cut because the texts are joined by "；".
    if (found.length && /什么|啥|内容|标题/.test(about)) return `${when}发了${[...new Set(found.map(({ title, text }) => `“${title}”：${text.replace(/。$/, '')}`))].slice(0, FEW).join('；')}。`
    const seen = found.filter(({ read }) => read).length
    return `${found.length ? `${when}给会员发出${found.length}封站内信，${seen}封看了，${found.length - seen}封还没看。` : `${when}没有给会员发过站内信。`}${about.includes('短信') ? 'App发的是站内信，不发手机短信。' : ''}`
  },
}

const WHERE = '在“生意Marrowind”里点“自动巡航”旁边的“设置”，可以开关和修改。'

/** What the app does by itself: its rules, what it wrote to whom, or what came of it. */
function tellCruise(asked: Asked): string {
  const { store, shop: { id: shopId }, said: { about } } = asked
  const rules = store.all(cruiseRules, { shopId })
  const told = rules.length ? `有${rules.length}条规则：${rules.map(({ kind, enabled }) => `${kinds[kind].name}${enabled ? '' : '（已暂停）'}`).join('、')}。` : '还没有规则。'
  if (/是什么|什么意思|干嘛|乱发|打扰/.test(about)) return `自动巡航按规则替你给会员发站内信和券，比如生日、好久没来的时候。${told}${WHERE}`
  // The main switch is stored apart from the enabled mark of each rule, so rules may be listed as
  // running while the whole is off.
  const isOn = store.has(cruises, { shopId, enabled: true })
  if (/规则|开着|开了|怎么配/.test(about)) return `${/开着|开了/.test(about) ? isOn ? '开着，' : '没有打开，' : ''}${told}${WHERE}`
  const days = daysMeant(asked, '近30天')
  if (isAhead(days)) return notYet(days)
  const when = whenText(asked, days)
  // The query narrows by days and to letters really sent; isMeant then checks the finer conditions
  // of the question.
  const sent = store.all(aiLetters, [{ shopId, result: 'sent' }, byCruise, during(aiLetters.at, days)], { order: '-at' }).filter(({ at }) => isMeant(asked, at))
  if (!sent.length) return `${when}自动巡航没有发过站内信。${told}`
  const names = [...new Set(sent.map(({ memberId }) => nameOf(store, { memberId })))]
  if (/谁|哪些人/.test(about)) return `${when}自动发给了${listed(names)}${names.length}位。`
  if (/什么|啥|说了/.test(about)) {
    // The wording is read from the rules as they stand now, not from the letters. A letter whose
    // rule no longer exists adds no text but still counts in the number.
    const texts = [...new Set(sent.flatMap(({ ruleId }) => rules.filter(({ id }) => id === ruleId).map(({ kind, action }) => `${kinds[kind].name}${action?.content ? `“${action.content}”` : ''}`)))]
    return `${when}自动发了${sent.length}封站内信：${texts.join('；')}。`
  }
  // effectsOf is given a start but no end, so for a span that is already over the result runs on
  // to the present, and the sentence says "到现在".
  const { used, revenue } = effectsOf(store, shopId, startOf(days.from), byCruise)
  return `${when}自动巡航发出${sent.length}封站内信，${days.to < dayOf() ? '到现在' : ''}带回${used}次用券，收款${money(revenue)}。`
}

export const mail = {
  letters: { answer: asked => tellRows(letters, asked) },
  cruise: { answer: tellCruise },
} satisfies Records
