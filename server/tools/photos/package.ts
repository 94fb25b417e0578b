/** What the front of a package says. */
import { type Line, middleOf } from './lines'
import { isGoods, plain } from './wording'

export interface Package { name?: string; spec?: string }

/** Its largest print is the name; what stands nearly as large with it belongs to it, such as the brand. */
export function packageOn(lines: Line[]): Package {
  const labelled = lines.map(({ text }) => /^(?:(?:产品|商品|食品)名称|品名)[:\s]*(\S.*)/.exec(plain(text))?.[1]).find(Boolean)
  const spec = lines.map(({ text }) => /净含量[^\d]*(\d+(?:\.\d+)?\s*(?:kg|g|ml|l|千克|克|毫升|升)(?:[*x×]\d+)?)/i.exec(plain(text))?.[1]).find(Boolean)
  const words = lines.filter(({ text }) => /[\u4e00-\u9fff]{2}/.test(text) && isGoods(text) && !/净含量|配料/.test(text))
  const largest = Math.max(...words.map(({ height }) => height))
  const name = words.filter(({ height, text }) => height > largest * 0.4 && text.length < 12).sort((one, other) => middleOf(one) - middleOf(other))
    .map(({ text }) => plain(text).replace(/\s*[a-z]+$/i, '')).join('')
  return { name: labelled ?? (name || undefined), spec }
}
