/** What an answer told of, in its order, so that "第二名" and "最后那张" can be spelled out. */

const SOURCE = /\n（[^）]*）$/
const IN_BRACKETS = /（(?!尾号|[\d-]+入会)[^（）]*）/g
/** "1. 金桂珍珠奶茶卖得最好…", "· 奶茶红包（2元），安家茶手作奶茶" */
const LINE = /^\s*(\d+\. |· )(.+)$/gm
/** "花得最多的是老徐，后面是阿芳、小周": the first, and who comes after. */
const RANKED = /(?:最|第)[^，。：]{1,6}的?[^，。：]{0,4}是([^，。]+)(?:，后面是([^。]+))?/
const LIST = /^[^：]*：([^。]*)/

const nameOf = (item: string) => item.split(/[：，]/)[0].trim()
/** Of a numbered advice what is to be done: "周一最冷清：做一张券". */
const adviceOf = (line: string) => line.split('：').at(-1)!.replace(/。$/, '')

export function toldIn(answer: string): string[] {
  const text = answer.replace(SOURCE, '')
  const lines = Array.from(text.matchAll(LINE), ([, sign, line]) => sign === '· ' ? nameOf(line.replace(IN_BRACKETS, '')) : adviceOf(line))
  if (lines.length) return lines
  const plain = text.replace(IN_BRACKETS, '')
  const [, first, rest = ''] = RANKED.exec(plain) ?? []
  const items = first ? `${first}、${rest}` : LIST.exec(plain)?.[1] ?? ''
  // "桂花糕售价28元" tells of one.
  if (!items) return [plain.split(/[：，。]/)[0]]
  return items.replace(/等$/, '').split(/[、；]/).map(nameOf).filter(Boolean)
}
