/** What the shop that was found says of all that they ask and wish besides, and openly what it doesn't write. */
import { inYuan } from '../../../billing/money/amounts'
import type { Shop } from '../../../catalog/shops/tables'
import type { Asker } from '../asker'
import { lineThatAnswers } from '../find/line-that-answers'
import { linesFor } from '../find/lines'
import { cautionsIn } from '../hear/asides'
import { leftOver } from '../hear/left'
import { isAsking } from '../hear/question'
import type { Search } from '../hear/search'
import { unwritten } from './shop-words'

/** What so many spend there, and whether they have it. */
export function total(shop: Shop, { people, budget, need, fact }: Pick<Search, 'people' | 'budget' | 'need' | 'fact'>): string {
  if (!people || people < 2 || !shop.averageSpend || shop.type === 3 || need?.verb === '买' || !budget && fact !== 'price') return ''
  const sum = inYuan(shop.averageSpend * people)
  return `${people}个人大约${sum}元${budget ? sum <= budget * people ? '，够了' : '，不够' : ''}。`
}

export function besides(shop: Shop, asker: Asker, search: Search, told: string): string {
  const lines = linesFor(shop, asker)
  const written = [...search.questions, ...search.clauses].flatMap(asked => {
    const line = lineThatAnswers(lines, asked)
    const isTold = line && (told.includes(line.text) || line.from === 'goods' && told.includes(line.goods![0].name))
    return line && !isTold ? `店里写着“${line.text}”。` : []
  })
  // Who tells a story asks nothing by it: "给孙子订个蛋糕".
  const asked = search.asked.text.split(' ').filter(isAsking).join(' ')
  const left = leftOver(asked, [told, shop.name, shop.address, ...lines.map(({ text }) => text)].join(), { need: search.need, topics: search.asked.topics })
  return [total(shop, search), ...new Set(written), left.length ? unwritten(left.map(what => `“${what}”`).join('、'), shop) : '', ...cautionsIn(search.asked.text)].join('')
}
