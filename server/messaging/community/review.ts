/** What residents write shows at once, unless it holds a word that an operator wants to see first. */
import type { Status } from './tables'

const suspicious = [
  '刷单', '刷信誉', '代开发票', '办假证', '办证刻章', '赌博', '网赌', '博彩', '六合彩', '裸聊', '约炮', '招嫖', '毒品', '冰毒', '枪支', '迷药',
  '套现', '洗钱', '跑分', '高利贷', '校园贷', '日赚千元', '躺赚', '加微信领',
]

export const statusOf = (...texts: string[]): Status => {
  // Blanks and signs between the letters hide nothing.
  const letters = texts.join('\n').replace(/[^\p{L}\p{N}\n]/gu, '')
  return suspicious.some(word => letters.includes(word)) ? 2 : 1
}

export const statusText: Record<Status, string> = { 1: '已发布', 2: '审核中', 3: '未通过', [-1]: '已删除' }
