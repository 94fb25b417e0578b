/** How a file of the backend lists what it answers: each handler by its name in the endpoint table. */
import { apiEndpoints, type EndpointKey } from '../src/utils/endpoints'
import type { Call } from './call'

type Method = 'GET' | 'POST' | 'PUT' | 'DELETE'
export type Handler = (call: Call) => unknown

export interface Answer { method: Method; rest: string; handle: Handler }
export interface Route { method: Method; path: string; handle: Handler }
export interface Area { keys: EndpointKey[]; routes: Route[] }

const answer = (method: Method) => (...args: [rest: string, handle: Handler] | [handle: Handler]): Answer =>
  ({ method, rest: args.length === 2 ? args[0] : '', handle: args[args.length - 1] as Handler })

/** The handler of a method, at the endpoint's path or at what follows it: `get('/:id', showProduct)`. */
export const get = answer('GET')
export const post = answer('POST')
export const put = answer('PUT')
export const del = answer('DELETE')

/** Another name for the same path and method. */
export const sameAs = (_key: EndpointKey): Answer[] => []

/** `more` holds calls that the table has no name for, such as 'GET /api/review/agg/:id'. */
export function area(
  answers: Partial<Record<EndpointKey, Answer | Answer[]>>, more: Record<`${Method} /${string}`, Handler> = {},
): Area {
  const named = Object.entries(answers).flatMap(([key, given]) => [given].flat().map(({ method, rest, handle }) =>
    ({ method, path: apiEndpoints[key as EndpointKey].replace(/\/$/, '') + rest, handle })))
  const unnamed = Object.entries(more).map(([route, handle]) => {
    const [method, path] = route.split(' ') as [Method, string]
    return { method, path, handle }
  })
  return { keys: Object.keys(answers) as EndpointKey[], routes: [...named, ...unnamed] }
}

/** A reply whose fields stand beside `status` instead of in `data`. */
export class Flat {
  constructor(readonly fields: Record<string, unknown>) {}
}
export const flat = (fields: Record<string, unknown>) => new Flat(fields)
