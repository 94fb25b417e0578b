/** "那昨天呢", "最差的呢": what was asked before is asked again, with another time, name or end. */
import { isTimed } from './passed'
import type { Understood } from './understood'

/** It wants nothing by itself. */
export const isElliptic = <Row>({ asks, grouping, ranks, said: { about, wants } }: Understood<Row>): boolean =>
  ranks.some(({ place, value }) => place && !value) || !asks.length && !grouping && !wants.comparison && !wants.names && (/呢$/.test(about) || /^那(?!.*[吗没不]$)/.test(about))

export function askedAgain<Row>(before: Understood<Row>, now: Understood<Row>): Understood<Row> {
  const { days, hours, sides, weekdays } = now.said
  const isOther = (step: Understood<Row>['steps'][number]) => now.steps.some(({ trait }) => trait?.kind !== undefined && trait.kind === step.trait?.kind)
  return {
    ...before, explained: now.explained, passed: isTimed(before) ? now.passed.filter(({ name }) => !name) : now.passed,
    whens: days.length ? now.whens : hours || weekdays ? before.whens.map(when => ({ ...when, hours, weekdays })) : sides.length ? now.whens : before.whens,
    named: now.named.length ? now.named : before.named,
    ranks: now.ranks.length ? now.ranks.map(rank => ({ ...rank, value: rank.value ?? before.ranks.at(0)?.value })) : before.ranks,
    steps: [...before.steps.filter(step => !isOther(step)), ...now.steps],
  }
}
