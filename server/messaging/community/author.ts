/** Who publishes, where they belong, and what their form holds. */
import { type Call, refuse } from '../../core/call'
import type { Member } from '../../identity/accounts/tables'
import { districtAt, homeOf } from '../../tools/geography/whereabouts'

/** Posts, offers and services together: more of one person would push everybody else's away. */
const PUBLISHED_AN_HOUR = 20

/** The law wants a phone number behind everything that is published. */
export function authorOf(call: Call): Member {
  const { resident } = call
  if (!resident.phone) refuse('请先绑定手机号')
  call.limitLogin('publications', PUBLISHED_AN_HOUR)
  return resident
}

/** The region that the phone names, else the one where the author was last. */
export const districtOf = (call: Call<{ district_code?: string; city_code?: string }>, { lastPlace }: Member): string =>
  /^\d{6}$/.exec(call.text('district_code', 'city_code'))?.[0] ?? (lastPlace && districtAt(call.store, lastPlace)) ?? homeOf(call.store)

/** Tags come as a list or in one text, separated by any comma. */
export const tagsIn = <Name extends string>(call: Call<{ [Of in Name]?: string | string[] }>, name: Name): string[] =>
  [...new Set(call.texts(name).flatMap(text => text.split(/[,，、]/)).map(tag => tag.trim()).filter(Boolean))]

/** The lines of a form that were filled in; sums must be sums. */
export function linesIn<Line extends string, Sum extends string = never>(call: Call<{ [Of in Line | Sum]?: unknown }>, lines: Line[], sums: Sum[] = []): Record<string, string> {
  for (const name of sums) call.fen(name)
  return Object.fromEntries([...lines, ...sums].map(name => [name, call.text(name)]).filter(([, text]) => text))
}
