/** What a model gives a tool, by the tool's own schema. Small models write "5" for 5, and a single word without its list: that is read all the same. */
import type { JSONSchema7 } from 'ai'

/**
 * Told apart by the key, not by truth: `false`, 0 and an empty list are good values.
 */
type Read = { value: unknown } | { wants: string }

/**
 * Both ends are included, and a missing one sets no bound.
 */
const isWithin = (value: number, { minimum = -Infinity, maximum = Infinity }: JSONSchema7) => value >= minimum && value <= maximum

function numberIn(schema: JSONSchema7, given: unknown): Read {
  // A blank text stays a text and is refused; `Number` would make it 0. Words become NaN, which
  // the finite check below turns away.
  const value = typeof given === 'string' && given.trim() ? Number(given) : given
  const { minimum, maximum } = schema
  const range = maximum === undefined ? minimum === undefined ? '' : `，最小${minimum}` : `，${minimum}到${maximum}`
  return typeof value === 'number' && Number.isFinite(value) && isWithin(value, schema) ? { value } : { wants: `数字${range}` }
}

function textIn({ enum: allowed }: JSONSchema7, given: unknown): Read {
  const value = typeof given === 'number' ? String(given) : given
  if (typeof value !== 'string') return { wants: '一句文字' }
  return allowed && !allowed.includes(value) ? { wants: allowed.join('、') } : { value }
}

function read(schema: JSONSchema7, given: unknown): Read {
  if (schema.type === 'array') {
    // A single value becomes a list of one. The first item that can't be read speaks for the whole
    // list.
    const items = [given].flat().map(one => read(schema.items as JSONSchema7, one))
    return items.find(item => 'wants' in item) ?? { value: items.map(item => 'value' in item && item.value) }
  }
  // A list of one is unwrapped, so ["day"] is read as "day". An empty list leaves undefined, which
  // each reader below refuses.
  const [one, ...others] = [given].flat()
  if (others.length) return { wants: '只能写一个' }
  if (schema.type === 'number') return numberIn(schema, one)
  if (schema.type === 'boolean') return typeof one === 'boolean' || one === 'true' || one === 'false' ? { value: String(one) === 'true' } : { wants: 'true、false' }
  return textIn(schema, one)
}

export function checked({ properties = {}, required = [] }: JSONSchema7, given: unknown): { input: Record<string, unknown> } | { error: string } {
  // Null counts as left out, so a required field given as null is reported as missing; no input at
  // all is an empty object.
  const fields = Object.entries(Object(given) as object).filter(([, value]) => value !== null)
  const unknown = fields.find(([name]) => !(name in properties))
  // An unknown name is answered alone, with the names there are, before any value is read.
  if (unknown) return { error: `没有“${unknown[0]}”，能写的：${Object.keys(properties).join('、') || '什么都不用写'}` }
  const missing = required.find(name => !fields.some(([given]) => given === name))
  const all = fields.map(([name, value]) => ({ name, ...read(properties[name] as JSONSchema7, value) }))
  // All wrong values are told in one go, so the model can mend them together; of missing fields
  // only the first is named.
  const wrong = all.flatMap(one => 'wants' in one ? `${one.name}要写：${one.wants}` : [])
  if (missing) wrong.push(`还要写${missing}`)
  return wrong.length ? { error: wrong.join('；') } : { input: Object.fromEntries(all.map(one => [one.name, 'value' in one && one.value])) }
}
