/** How a folder of the backend lists what it answers: each handler by its name in the endpoint table. */
import { apiEndpoints, type EndpointKey } from '../src/utils/endpoints'
import { type FurtherEndpointKey, furtherEndpoints } from '../src/utils/further-endpoints'
import type { Call } from './call'

type AnyEndpointKey = EndpointKey | FurtherEndpointKey
type Method = 'GET' | 'POST' | 'PUT' | 'DELETE'
/** Never async: what stands after an `await` can't be taken back. What must wait does so before, in `waitFor`. */
export type Handler = ((call: Call) => unknown) | Waiting<never>

export interface Answer { method: Method; rest: string; handle: Handler; /** The reply is never stored. */ isSecret?: true }
export interface Route extends Omit<Answer, 'rest'> { path: string }
export interface Area { keys: AnyEndpointKey[]; routes: Route[]; /** The folder that it stands in. */ room?: string }

export class Waiting<Got> {
  constructor(readonly wait: (call: Call) => Promise<Got>, readonly handle: (call: Call, got: Got) => unknown) {}
}
/** For a picture, a sound or a password: `wait` changes no record, `handle` gets what it brought. */
export const waitFor = <Got>(wait: (call: Call) => Promise<Got>, handle: (call: Call, got: Got) => unknown): Handler => new Waiting(wait, handle) as unknown as Waiting<never>

const answer = (method: Method) => (...args: [rest: string, handle: Handler] | [handle: Handler]): Answer =>
  ({ method, rest: args.length === 2 ? args[0] : '', handle: args[args.length - 1] as Handler })

/** The handler of a method, at the endpoint's path or at what follows it: `get('/:id', showProduct)`. */
export const get = answer('GET')
export const post = answer('POST')
export const put = answer('PUT')
export const del = answer('DELETE')

/** Its reply holds what is never stored, not even to be repeated, such as the numbers of an identity card. */
export const secret = (handle: Handler): Answer => ({ ...post(handle), isSecret: true })
/** Its reply holds a login. */
export const login = secret

/** Another name for the same path and method. */
export const sameAs = (_key: AnyEndpointKey): Answer[] => []

const paths: Record<string, string> = { ...apiEndpoints, ...furtherEndpoints }

/** `more` holds calls that the table has no name for, such as 'GET /media/releases/:name'. */
export function area(
  answers: Partial<Record<AnyEndpointKey, Answer | Answer[]>>, more: Record<`${Method} /${string}`, Handler> = {},
): Area {
  const named = Object.entries(answers).flatMap(([key, given]) => [given].flat().map(({ rest, ...answer }) =>
    ({ ...answer, path: paths[key].replace(/\/$/, '') + rest })))
  const unnamed = Object.entries(more).map(([route, handle]) => {
    const [method, path] = route.split(' ') as [Method, string]
    return { method, path, handle }
  })
  return { keys: Object.keys(answers) as AnyEndpointKey[], routes: [...named, ...unnamed].map(checked) }
}

function checked(route: Route): Route {
  const { handle, method, path } = route
  const acts = handle instanceof Waiting ? handle.handle : handle
  if (acts.constructor.name === 'AsyncFunction') throw new Error(`${method} ${path} is async: what must wait stands before, in waitFor.`)
  return route
}

/** A reply whose fields stand beside `status` instead of in `data`. */
export class Flat {
  constructor(readonly fields: Record<string, unknown>) {}
}
export const flat = (fields: Record<string, unknown>) => new Flat(fields)
