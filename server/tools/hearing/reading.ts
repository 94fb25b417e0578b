/** What of a sentence has been understood. Whoever may answer reads it by their own words, and the reading that leaves the least over answers. */
import { TAKEN } from './period'
import { isRare, isTelling, wordsIn } from './words'

interface Word { word: string; from: number; to: number; weight: number }

/** Said of anything, and to anybody. */
const COMMON = new Set('店里 店 店铺 门店 我店 本店 小店 一共 总共 最近 平均 一般 平时 大家 起来 好像 时候 东西 开始 记录 显示 名单 情况 还有 销量 排行 盘点 有 没 没有 有没有 是 是不是 在 会 能 能不能 不能 可以 要 想 看 看看 查 说 讲 问 请 请问 帮 帮忙 让 给 叫 知道 晓得 告诉 老板 麻烦 觉得 算 到 去 一下 多少 几多 什么 怎么样 好不好 哪个 哪几个 哪些 几个 你好 您好 谢谢 啊 呀 感觉 究竟 统计 查查 查一查 列 列出 念 听 一笔笔 算算 好多 数量 为止 那天 那个 这个 哪位 具体 详细 最好 超过 对比 比较 分析 经营 趋势'.split(' '))

export class Reading {
  readonly #taken: boolean[]
  #known?: Word[]

  /** What was read before, such as its days, stands as "·" in the text. */
  constructor(readonly text: string) {
    this.#taken = Array.from({ length: text.length }, (_, at) => text[at] === TAKEN)
  }

  /** The same sentence as far as it is understood, for whoever tries to understand the rest. */
  copy(): Reading {
    const copy = new Reading(this.text)
    this.#taken.forEach((isTaken, at) => { copy.#taken[at] = isTaken })
    copy.#known = this.#words()
    return copy
  }

  /** Finds it where nobody has taken the words yet, and marks them. Between its ends others may stand: "用昨天的券". */
  take(said: RegExp): RegExpExecArray | undefined {
    for (const match of this.text.matchAll(new RegExp(said, `${said.flags.replace('g', '')}g`))) {
      const last = match.index + match[0].length - 1
      if (last < match.index || this.#taken[match.index] || this.#taken[last]) continue
      this.mark(match.index, last + 1)
      return match
    }
    return undefined
  }

  /** Marks it wherever it stands, taken or not. */
  cover(said: RegExp) {
    for (const { 0: { length }, index } of this.text.matchAll(new RegExp(said, `${said.flags.replace('g', '')}g`))) this.mark(index, index + length)
  }

  mark(from: number, to: number) {
    this.#taken.fill(true, from, to)
  }

  /** Telling words that nobody took. */
  left(): string[] {
    return this.#words().filter(word => !this.#shareOf(word)).map(({ word }) => word)
  }

  /** From 0 to 1, by telling words; those that are seldom said weigh more. */
  explained(): number {
    const words = this.#words()
    const all = words.reduce((sum, { weight }) => sum + weight, 0)
    return all ? words.reduce((sum, word) => sum + word.weight * this.#shareOf(word), 0) / all : 1
  }

  #shareOf({ from, to }: Word): number {
    return this.#taken.slice(from, to).filter(Boolean).length / (to - from)
  }

  #words(): Word[] {
    let end = 0
    return this.#known ??= wordsIn(this.text.replaceAll(TAKEN, ' ')).flatMap(word => {
      const from = this.text.indexOf(word, end)
      end = from + word.length
      return (isTelling(word) || /^\d\d/.test(word)) && /[\p{L}\p{N}]/u.test(word) && !COMMON.has(word) ? [{ word, from, to: end, weight: isRare(word) ? 2 : 1 }] : []
    })
  }
}
