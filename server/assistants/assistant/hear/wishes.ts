/** What the assistant hears: which of its abilities somebody wants, or what they look for in the town. */
import { type Danger, dangerIn, soundsHarmless, urgent } from '../../../tools/hearing/danger'
import { Listener } from '../../../tools/hearing/listener'
import { type Need, type NeedName, needs } from '../../../tools/hearing/needs'
import { inDanger } from '../abilities/ability'
import { notices } from '../abilities/notices'
import { ownThings } from '../abilities/own'
import { talk } from '../abilities/talk'
import type { Ability } from '../abilities/telling'
import { ways } from '../abilities/ways'

const said = { ...ownThings, ...ways, ...talk, urgent: { answer: () => inDanger(urgent) } }
export type AbilityName = keyof typeof said
export const abilities: Record<AbilityName, Ability> = said

/** What they look for in the town; "offers" are coupons and all that one can get cheaper. */
export type TownWish = NeedName | keyof typeof notices | 'offers'
/** "fact" asks something about one shop, and "none" holds what nobody could answer. */
export type Wish = AbilityName | TownWish | 'fact' | 'none'

export const isOfTown = (wish: Wish): wish is TownWish => wish === 'offers' || wish in notices || needs.has(wish)
export const isAbility = (wish: Wish): wish is AbilityName => wish in said
/** No help with the town or the app. */
export const isTalk = (wish: Wish) => wish in talk
/** Asks for what is theirs already. */
export const isHisOwn = (wish: Wish) => wish in ownThings

/** 我屋 is my home, here. */
export const residents = new Listener<Wish>('residents', text => text.replace(/(?<=[我你他她])屋(?!子)/g, '家'))

/** So likely it must be that somebody needs help at once. Who was only frightened forgives it. */
const URGENT = 0.25
/** Few words are alike in much, and so are letters: "桌子倒了" and "good morning" are no cry for help. */
const URGENT_IN_SHORT = 0.5
const SHORT = 9
/** Who asks what to eat, or whether there is something, is calmer than who calls for help; so is who exaggerates. */
const URGENT_IN_CALM = 0.65
/** So surely they want something else. */
const CALM = 0.7
const QUESTION = /好久(?=[能到来])|什么|啥|哪|几|多少|[吗呢么没不]$|(.)不\1|[好行能会有]不|能不能|有没有|怎么(?!办)/

/** Nobody in danger asks for these. */
const OF_SHOPS = /几点[^，。 ]{0,2}[开关]门|营业|酒水|菜单|退款|怎么(?:说|回)/

function leastOf(text: string): number {
  if (OF_SHOPS.test(text)) return Infinity
  if (QUESTION.test(text) || soundsHarmless(text)) return URGENT_IN_CALM
  return text.length < SHORT || !/\p{Script=Han}/u.test(text) ? URGENT_IN_SHORT : URGENT
}

/** "孩子发烧要不要紧" looks for no hospital. */
export const asksHowBad = (text: string): boolean => /要不要紧|要紧[吗不么]|严重[吗不么]|严不严重|(?:要不要|该不该|用不用|需不需要)去医院/.test(text)

/** The fixed rules come first; what none of them foresaw is heard by what it is like. */
export function dangerHeard(text: string, listener = residents): Danger | undefined {
  const rule = dangerIn(text)
  const { wishes } = listener.hear(text)
  // "马桶堵死了，快来人啊" calls a plumber.
  if (rule) return rule.isGeneral && !asksHowBad(text) && needs.get(wishes[0].name)?.verb === '找' && wishes[0].sure >= CALM ? undefined : rule
  const { sure = 0 } = wishes.find(({ name }) => name === 'urgent') ?? {}
  return sure >= leastOf(text) ? urgent : undefined
}

/** Likely enough to say which kind of things a price is asked of. */
const LIKELY = 0.4

export function needHeard(text: string): Need | undefined {
  const [{ name, sure }] = residents.hear(text).wishes
  return sure >= LIKELY ? needs.get(name) : undefined
}
