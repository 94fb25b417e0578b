/** Whether to give money back: by the rule that the shop wrote down for itself, held against what they tell. */
import { measuresIn, missed } from '../../../tools/hearing/measures'
import { knownAbout } from '../../knowledge'
import type { Question } from '../question'

const BETTER = '还想留住他，就重做一份或者送张小券，比争赢了划算。'

export function judgeRefund({ store, shop, words }: Question): string {
  const entry = knownAbout(store, shop.id, `${words}退款退换退货`)
  const rule = entry?.content.split(/[；。]/).find(part => part.includes('退'))
  if (!rule) return `东西有毛病、是你弄错的，当场退；好好的、又过了很久，可以不退。${BETTER}把规矩写进“知识库”，以后我照它说。`
  const miss = missed(measuresIn(rule), measuresIn(words))
  const verdict = miss === 'kept' ? '该退，没过你定的时间' : miss ? '可以不退，过了你定的时间' : '照你自己定的来'
  return `${verdict}：${rule}（知识库里的“${entry!.title}”）。${miss === 'kept' ? '用微信转给他或者给现金就行。' : BETTER}`
}
