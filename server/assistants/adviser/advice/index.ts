/** What a merchant might do. Most of it stands with the questions, with figures from the shop's records in braces; here is what must be judged first. */
import type { Abilities } from '../ability'
import { breakEven } from '../arithmetic'
import { tellFigures } from '../figures'
import { asWritten, FIGURES, fixed, says } from '../fixed'
import type { Question } from '../question'
import { copy } from '../writing'
import { complaints } from './complaint'
import { couponTerms } from './coupon-terms'
import { judgeOffer } from './discounts'
import { adviseAll, adviseFirst } from './first-steps'
import { ofHours } from './hours'
import { tellPrice } from './pricing'
import { judgeDrop, tellSlow } from './shelf'

/** "下午两点到五点没什么人" may be no quieter than the rest: the records come first. */
function fillQuietHours(asked: Question): string {
  const quiet = asked.said.hours?.name ?? /下午|上午|早上|中午|晚上|周[一二三四五]|工作日|白天|平时/.exec(asked.words)?.[0]
  const found = tellFigures(asked.instead(quiet ? `近30天${quiet}收款占几成` : '几点收得最少')).text
  return `${found}可以做一份只在${quiet ?? '这时候'}卖的小套餐，或者发一张写明那时用的小额券，把人引过来。`
}

export const advice = {
  ...asWritten('attract', 'rivals', 'clearance'),
  advice: says({
    怎么把生意做起来: adviseAll, 我该从哪里改起: adviseFirst,
    这款卖不动怎么办: tellSlow, 商品名怎么没人买: tellSlow, 这款要不要下架: judgeDrop,
    买够了钱怎么没减: couponTerms, '买两杯能用这张券吗，到手多少钱': couponTerms,
    ...fixed.written('advice', ...FIGURES),
  }),
  campaign: says({ ...fixed.written('campaign'), 客人充1000送多少好: judgeOffer, 买一送一划不划算: judgeOffer }),
  price: says({ 要不要涨价: tellPrice, ...fixed.written('price'), '成本涨了，还值不值得卖': breakEven }),
  worth: says({ ...fixed.written('worth'), ...ofHours }),
  quietHours: says({ 下午没人怎么办: fillQuietHours }),
  ...complaints, ...copy,
} satisfies Abilities
