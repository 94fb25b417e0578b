/**
 * Answers with figures in them. What stands in braces is asked of the shop's records: "{差评有哪些}先改客人嫌的那一样。"
 * "商品名" and "员工名" in it are those that the merchant names; where they name none, there is no such answer.
 */
import { plansNow } from '../advice/price'
import { bestOf, bestTwo, couponFor } from '../advice/usual'
import { tellFigures } from '../figures'
import { platform } from '../people-and-goods'
import type { Question } from '../question'
import { tellHealth } from '../standing'
import { commissionIn, owedBesides } from '../ways/money'

/** What they are called by for short. */
export const values: Record<string, (asked: Question) => string> = {
  券: couponFor, 充值方案: plansNow, 招牌: bestOf, 招牌两样: bestTwo, 健康度: tellHealth,
  佣金: commissionIn, 平台另外转的: owedBesides, 平台: () => platform,
}

const namedBy = ({ goods, worker }: Question): [place: string, name?: string][] => [['商品名', goods?.rows[0].name], ['员工名', worker]]

export function filled(asked: Question, text: string): string | undefined {
  if (!text.includes('{')) return text
  const named = namedBy(asked).filter(([place]) => text.includes(place))
  if (named.some(([, name]) => !name)) return undefined
  const whole = named.reduce((told, [place, name]) => told.replaceAll(place, name!), text)
  return whole.replace(/\{(.+?)\}/g, (_, what: string) => values[what]?.(asked) ?? tellFigures(asked.instead(what)).text)
}
