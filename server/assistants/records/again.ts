/** "那昨天呢", "最差的呢", "比前一周呢": what was asked before is asked again, with another time, name or end. */
import { isTimed } from './passed'
import { before as timeBefore } from './spans'
import type { Understood } from './understood'
import type { When } from './when'

/** It wants nothing by itself. */
export const isElliptic = <Row>({ asks, grouping, ranks, said: { about, wants } }: Understood<Row>): boolean =>
  ranks.some(({ place, value }) => place && !value) || !asks.length && !grouping && !wants.comparison && !wants.names && (/呢$/.test(about) || /^那(?!.*[吗没不]$)/.test(about))

/** "比前一周呢" names only what the same is compared with. */
export const isOtherTime = <Row>({ asks, grouping, ranks, steps, named, said: { days, wants } }: Understood<Row>): boolean =>
  wants.comparison && days.length === 1 && !asks.length && !grouping && !ranks.length && !steps.length && !named.length

/** At the same hours; the week before is the one before that of which was told. */
export function besideTime<Row>(before: Understood<Row>, { said: { days: [day], wants }, explained }: Understood<Row>): Understood<Row> {
  const [own] = before.whens
  const isOther = !own || day.from !== own.from && !/^[前上再]/.test(day.name)
  const other: When = isOther ? { name: day.name, from: day.from, to: day.to, hours: own?.hours, weekdays: own?.weekdays } : timeBefore(own)
  return { ...before, explained, whens: own ? [own, other] : [other], said: { ...before.said, wants: { ...before.said.wants, comparison: true, expects: wants.expects } } }
}

export function askedAgain<Row>(before: Understood<Row>, now: Understood<Row>): Understood<Row> {
  const { days, hours, sides, weekdays } = now.said
  const isOther = (step: Understood<Row>['steps'][number]) => now.steps.some(({ trait }) => trait?.kind !== undefined && trait.kind === step.trait?.kind)
  const sameDays = hours || weekdays ? before.whens.map(when => ({ ...when, hours, weekdays })) : before.whens
  return {
    ...before, explained: now.explained, passed: isTimed(before) ? now.passed.filter(({ name }) => !name) : now.passed,
    whens: days.length || !hours && !weekdays && sides.length ? now.whens : sameDays,
    named: now.named.length ? now.named : before.named,
    ranks: now.ranks.length ? now.ranks.map(rank => ({ ...rank, value: rank.value ?? before.ranks.at(0)?.value })) : before.ranks,
    steps: [...before.steps.filter(step => !isOther(step)), ...now.steps],
  }
}
