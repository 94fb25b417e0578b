/** What to say to a scanned code. */
import type { TownModel } from '../../tools/language-model'
import type { Asker } from './asker'
import { newConversation } from './conversations'
import { answerWhole } from './model-or-rules'
import type { Answer } from './reply'
import { tellFact, tellPrice } from './tell/facts'

interface Scan { raw?: unknown; type?: unknown; merchantId?: unknown; productId?: unknown }

const LONGEST = 100

export async function answerScan(asker: Asker, info: string, query: string, model?: TownModel): Promise<Answer> {
  const { raw, type, merchantId, productId } = readScan(info)
  const text = (typeof raw === 'string' || typeof raw === 'number' ? String(raw) : query).slice(0, LONGEST)
  if (type === 'merchant' || type === 'product') {
    const product = asker.town.products.find(({ id }) => id === Number(productId))
    return (type === 'merchant' ? tellFact(asker, { fact: 'about', of: { id: Number(merchantId) } }) : product && tellPrice(product))
      ?? { text: `没找到这个码对应的${type === 'merchant' ? '商家' : '商品'}，可能已经下架了。`, suggestions: [] }
  }
  if (type === 'url') return { text: `这是一个网页链接：${text}\n我不会替你打开它。来路不明的码，别在里面填密码和验证码。`, suggestions: [] }
  const { told } = await answerWhole({ asker, question: text, conversation: newConversation(), model })
  const knows = told.shops ?? told.products ?? told.services ?? told.posts
  return knows ? told : { text: `这个码里写的是“${text}”，本地没有和它对应的商家或商品。`, suggestions: [] }
}

function readScan(info: string): Scan {
  try {
    const scan: unknown = JSON.parse(info)
    return scan && typeof scan === 'object' ? scan : {}
  } catch {
    return {}
  }
}
