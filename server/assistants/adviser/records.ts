/** What the shop's records answer: one engine for whatever stands in a table, and a few that reckon with it. */
import { isNotNull } from 'drizzle-orm'
import { shopMembers } from '../../loyalty/members/tables'
import type { Ability } from './ability'
import { tellFigures } from './figures'
import { foresee, prepare } from './outlook'
import type { Question } from './question'
import { summarize, tellHealth, tellRank, tellViews } from './standing'
import { type Recorded, wishes } from './tables/wishes'

type Reckoning = (asked: Question) => string | undefined

const RECALL = '请他们回来：打开“生意Marrowind”→“标签”→“精准营销”，选这几位，写一句想念他们的话，附一张一周内有效的券。想省事就打开“自动巡航”，让它按规则替你发。'

/** Only where it is said in these words do the tables not tell it better. */
const where = (said: RegExp, reckoning: Reckoning): Reckoning => asked => said.test(asked.said.about) ? reckoning(asked) : undefined

/** Of whom nobody knows it, none can be told. */
const tellBirthdays: Reckoning = ({ store, shop }) =>
  store.has(shopMembers, [{ shopId: shop.id, leftAt: null }, isNotNull(shopMembers.birthday)]) ? undefined : '会员都没填生日，不知道谁快过了。生日是客人入会时自己填的。'

/** What no table holds; nothing where one does. */
const reckoned = {
  forecast: foresee, prepare, health: tellHealth, summary: summarize,
  birthdays: tellBirthdays,
  rank: where(/^(?!.*介绍)/, tellRank),
  views: where(/^(?!.*(?:帖|动态))/, tellViews),
  asleep: where(/怎么(?!没)|如何|办法|法子|方案|咋|什么券|办$/, asked => RECALL + tellFigures(asked.instead('沉睡会员有哪些')).text),
} satisfies Record<string, Reckoning>

type Name = Recorded | keyof typeof reckoned

export const reckon = (name: string, asked: Question): string | undefined => (reckoned as Partial<Record<string, Reckoning>>)[name]?.(asked)

export const records = Object.fromEntries(
  [...Object.keys(wishes), ...Object.keys(reckoned)]
    .map(name => [name, { answer: asked => reckon(name, asked) ?? tellFigures(asked).text } satisfies Ability]),
) as Record<Name, Ability>
