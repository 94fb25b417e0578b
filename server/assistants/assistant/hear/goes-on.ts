/** What is only half said and asks the same as before: "那擦玻璃呢，六扇", "那夜潮呢". */
import type { Asker } from '../asker'
import { waresAt } from '../find/wares'
import { billIn } from './bill'
import { shopMeant, shopsNamed } from './names'
import { waresMeant } from './wanted'

/** The whole question, and what of it may be asked of another shop. */
export function wholeOf(asker: Asker, said: string, last = ''): { text: string; last: string } {
  const names = shopsNamed(asker.town, said)
  const rest = names.reduce((left, { called }) => left.replace(called, ''), said)
  if (last && names.length === 1 && /^那?呢[?？]?$/.test(rest)) return { text: names[0].called + last, last }
  const isPrice = billIn(last)?.wants.sum && /^[^，, ]+呢/.test(said) && !billIn(said) && waresMeant(waresAt(asker), said).wanted.length > 0
  const text = isPrice ? `${said.replace(/^那/, '')}，多少钱` : said
  return { text, last: isPrice ? text : names.length ? rest : rest.replace(shopMeant(asker, rest)?.called || /^$/, '') }
}
