/** What the shop's records answer: one engine for whatever stands in a table, and a few that reckon with it. */
import type { Ability } from './ability'
import { tellClients } from './clients'
import { tellFigures } from './figures'
import { foresee, judge, prepare } from './outlook'
import type { Question } from './question'
import { RECALL, summarize, tellCruise, tellHealth, tellNew, tellRank, tellViews } from './standing'
import { type Recorded, wishes } from './tables/wishes'

/** What no table holds; nothing where one does. */
const reckoned = {
  forecast: foresee,
  prepare,
  judge,
  health: tellHealth,
  rank: tellRank,
  views: asked => /帖|动态/.test(asked.said.about) ? undefined : tellViews(asked),
  summary: summarize,
  whatsNew: asked => /响|动静|有没有新|新消息|来了什么/.test(asked.said.about) ? tellNew(asked) : undefined,
  askedByClients: tellClients,
  asleep: asked => /怎么(?!没)|如何|办法|法子|方案|咋|什么券|办$/.test(asked.said.about) ? RECALL + tellFigures(asked.instead('沉睡会员有哪些')).text : undefined,
  cruise: asked => /效果|转化|发了|带来|有没有用/.test(asked.said.about) ? tellCruise(asked) : undefined,
} satisfies Record<string, (asked: Question) => string | undefined>

type Name = Recorded | keyof typeof reckoned

export const reckon = (name: string, asked: Question): string | undefined => (reckoned as Partial<Record<string, (asked: Question) => string | undefined>>)[name]?.(asked)

export const records = Object.fromEntries(
  [...Object.keys(wishes), ...Object.keys(reckoned)]
    .map(name => [name, { answer: asked => reckon(name, asked) ?? tellFigures(asked).text } satisfies Ability]),
) as Record<Name, Ability>
