/** Letters to the members: what the shop wrote, and what the app does by itself. */
import { dayOf, startOf } from '../../core/town-time'
import { notices } from '../../messaging/notices/tables'
import { byCruise, effectsOf } from '../autopilot/ai-notices'
import { kinds } from '../autopilot/rules'
import { aiLetters, cruiseRules } from '../autopilot/tables'
import { type Abilities, during, money, within } from './ability'
import { nameOf } from './named'

const MANY = 10

const WHERE = '在“生意Marrowind”里点“自动巡航”旁边的“设置”，可以开关和修改。'

/** What the app does by itself: its rules, what it wrote to whom, or what came of it. */
const tellCruise = within('近30天', ({ name, from, to }, { store, shop: { id: shopId }, question }) => {
  const rules = store.all(cruiseRules, { shopId })
  const told = rules.length ? `有${rules.length}条规则：${rules.map(({ kind, enabled }) => `${kinds[kind].name}${enabled ? '' : '（已暂停）'}`).join('、')}。` : '还没有规则。'
  const meaning = '自动巡航按规则替你给会员发站内信和券，比如生日、好久没来的时候。'
  if (/是什么|什么意思|干嘛|乱发|打扰/.test(question)) return `${meaning}${told}${WHERE}`
  if (/规则|开着|开了哪|怎么配/.test(question)) return `${told}${WHERE}`
  const sent = store.all(aiLetters, [{ shopId, result: 'sent' }, byCruise, during(aiLetters.at, { from, to })], { order: '-at' })
  if (!sent.length) return `${name}自动巡航没有发过站内信。${told}`
  const names = [...new Set(sent.map(({ memberId }) => nameOf(store, { memberId })))]
  if (/谁/.test(question)) return `${name}自动发给了${names.slice(0, MANY).join('、')}${names.length > MANY ? '等' : ''}${names.length}位。`
  if (/什么|啥|说了/.test(question)) {
    const texts = [...new Set(sent.flatMap(({ ruleId }) => rules.filter(({ id }) => id === ruleId).map(({ kind, action }) => `${kinds[kind].name}${action?.content ? `“${action.content}”` : ''}`)))]
    return `${name}自动发了${sent.length}封站内信：${texts.join('；')}。`
  }
  const { letters, used, revenue } = effectsOf(store, shopId, startOf(from), byCruise)
  return `${to < dayOf() ? `${name}到现在，` : name}自动巡航发出${letters}封站内信，带回${used}次用券，收款${money(revenue)}。`
})

export const letters = {
  letters: {
    answer: within('近30天', ({ name, from, to }, { store, shop, question }) => {
      const sent = store.all(notices, [{ shopId: shop.id }, during(notices.at, { from, to })])
      if (!sent.length) return `${name}没有给会员发过站内信。`
      const [seen, unseen] = [sent.filter(({ read }) => read), sent.filter(({ read }) => !read)]
      const names = (some: typeof sent) => [...new Set(some.map(({ memberId }) => nameOf(store, { memberId })))].slice(0, MANY).join('、')
      if (/谁|哪些人/.test(question)) return /没/.test(question) ? `${name}发的站内信，${unseen.length ? `没看的有${names(unseen)}` : '都有人看了'}。` : `${name}的站内信发给了${names(sent)}。`
      return `${name}给会员发出${sent.length}封站内信，${seen.length}封看了，${unseen.length}封还没看。${/短信/.test(question) ? 'App发的是站内信，不发手机短信。' : ''}`
    }),
  },
  cruise: {
    answer: tellCruise,
  },
} satisfies Abilities
