/** What the shop sends by itself, and how that is changed. */
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import type { Question } from '../question'

/** The cruise's rules, as people speak of them. */
const rules: [said: RegExp, name: string][] = [[/生日/, '生日关怀'], [/半年|流失/, '流失挽回'], [/好久|沉睡|没来/, '沉睡唤醒'], [/新(?:客|会员|人)|欢迎|入会/, '新客欢迎'], [/节/, '节日问候'], [/常来|老客|复购/, '复购奖励'], [/满额|消费满/, '消费满额奖励']]

/** Of one rule only that one ends. */
export function stopRule({ words }: Question): string {
  const rule = rules.find(([said]) => said.test(words))?.[1]
  return `打开“生意Marrowind”，点“自动巡航”旁边的“设置”，${rule ? `只关掉“${rule}”那一条，别的照样发。` : '关掉最上面的“自动巡航”，它就什么都不发了；只嫌一条，就单独关那一条。'}`
}

const CHANGED = new RegExp(`(?:改|降|调|提|换)(?:成|到|为)(减|满)?(${NUMBER})`)

/** "生日券满30减10太多了，改成减5": what the cruise sends is changed in its own rule. */
export function changeRule({ words }: Question): string | undefined {
  const rule = rules.find(([said]) => said.test(words))?.[1]
  if (!rule || !/券/.test(words) || !/改|[降调提换][成到高低]|太[多少高低]/.test(words)) return undefined
  const [, what, sum] = CHANGED.exec(words) ?? []
  if (rule === '新客欢迎') return `在商户中心点“新人券”，换成${sum ? `一张${numberOf(sum)}元的券` : '另一张券'}，点“保存配置”。已经领走的不变。`
  const field = what === '满' || what !== '减' && /门槛/.test(words) ? '满多少能用' : '减多少'
  return `打开“生意Marrowind”，点“自动巡航”旁边的“设置”，点“${rule}”，把${field}${sum ? `改成${numberOf(sum)}` : '改掉'}，点“保存修改”。已经发出去的不变。`
}
