/** Who asks why something doesn't work hears first whether it is off at all: stopped, run out, used up, still being checked. */
import { dayOf } from '../../core/town-time'
import { read } from '../../tools/hearing/said'
import type { Source } from './source'

const FAILS = /(?:怎么|咋|为什么|为啥|为何|为么)[^，]{0,12}(?:没(?!错)|不|冇)|不(?:了|到(?![\d一二两三四五六七八九十百千几])|上|出来?|动|进[来去]?|开|成|见|响|灵|能用)(?!多)|失败|没(?:了|动静|反应|声音?|收到)|失效|消失|断了|(?:怎么|咋)回事/
/** "怎么让小满看不到营业额" wants to bring it about. */
const WISHED = /(?:怎么|咋|如何)(?:样?才|能|让|把|叫|给|设|弄|改|办|开|停|关)|[让叫]|怎么办|要不要|能不能|可不可以/

/** Why what doesn't work for them is off: the table that understands most of the question knows what is meant. */
export function whyOff(sources: Source[], sentence: string, names?: string[]): string | undefined {
  // "为什么没通过，怎么改" asks for the reason first.
  const failing = sentence.split(/[，\s]/).find(clause => FAILS.test(clause))
  if (!failing || WISHED.test(failing)) return undefined
  // "饿了么是不是断了 好几天没单子": what they say beside it may hide it.
  const heard = [sentence, failing].flatMap(text => {
    const said = read(text, dayOf(), names)
    // What is never off needn't understand it.
    return sources.flatMap(one => one.table.off ? one.hear(said) : [])
  })
  const known = heard.flatMap(({ explained, whyOff }) => {
    const why = whyOff()
    return why === undefined ? [] : { explained, why }
  })
  return known.sort((a, b) => b.explained - a.explained).at(0)?.why || undefined
}
