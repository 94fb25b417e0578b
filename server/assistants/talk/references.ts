/** Spells out what points back: 他, 它, 那天, 第二名, 最后那张. */
import { NUMBER, numberOf } from '../../tools/hearing/numbers'
import { type Names, type Part, partsIn } from './parts'
import { toldIn } from './told'
import type { Turn } from './whole'

const WHICH = new RegExp(`(?:卖)?(?:第(${NUMBER})|(最后)一?|(?:排)?(最前)面?)(?:[名个家条款位张样种]|那[个家条款位张样种])(?:人|店)?(?!月|星期|小时)`)
export const PERSON = /(?<!其)[他她](?!们)/
const THING = /它(?!们)|那[款样](?!的)/
const DAY = /那一?天|当天/
const HOUR = /(?:那|这)个?(?:时[间段候]+|钟?点)/

const ofKind = (kind: string, text: string, names: Names): Part | undefined => names(text).find(part => part.kind === kind)

/** "他有卡吗" after "消费最多的是谁" is "老徐有卡吗". */
export function spelledOut(text: string, turns: Turn[], names: Names): string {
  const [asked, answers] = [turns.map(({ asked }) => asked), turns.map(({ answer }) => answer)]
  const told = answers.map(toldIn)
  const last = (kind: string) => [...told.at(-1) ?? [], ...asked.toReversed(), ...told.toReversed().flat()].flatMap(one => ofKind(kind, one, names) ?? []).at(0)?.called
  const [whole, place] = WHICH.exec(text) ?? []
  // "第二名呢" asks for whoever is second.
  const lists = told.filter(({ length }) => length > 1)
  const item = whole && !/^那?.{0,4}呢$/.test(text.replace(whole, '')) ? lists.at(-1)?.at(place ? numberOf(place) - 1 : whole.includes('最后') ? -1 : 0) : undefined
  // "第一个人" is whoever stands first, not what they ordered.
  const one = item && /人$|位$/.test(whole ?? '') ? ofKind('person', item, names)?.called : item
  const time = (said: RegExp) => partsIn(answers.at(-1) ?? '', names).find(({ kind, called }) => kind === 'time' && said.test(called))?.called
  const spelled: [said: RegExp, is?: string][] = [[WHICH, one], [PERSON, last('person')], [THING, last('thing')], [DAY, time(/\d[日号]/)], [HOUR, time(/\d[点时]/)]]
  return spelled.reduce((rest, [said, is]) => is ? rest.replace(said, is) : rest, text)
}
