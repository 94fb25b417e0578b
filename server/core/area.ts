/** How a folder of the backend lists what it answers: each handler by its name in the endpoint table. */
import { apiEndpoints, type EndpointKey } from '../../src/shared/endpoints'
import { type FurtherEndpointKey, furtherEndpoints } from '../../src/shared/further-endpoints'
import type { IdentityKind } from '../../src/types/identity'
import type { AnyFields, Call } from './call'

type AnyEndpointKey = EndpointKey | FurtherEndpointKey
type Method = 'GET' | 'POST' | 'PUT' | 'DELETE'

/** Never async: what stands after an `await` can't be taken back. What must wait does so before, in `waitFor`. */
export type Handler<Asked = object, Who extends IdentityKind = IdentityKind, Result = unknown> = ((call: Call<Asked, Who>) => Result) | Waiting<Asked, Who, Result>

// eslint-disable-next-line @typescript-eslint/no-explicit-any -- whatever it reads
type AnyHandler = Handler<any>

/** What the compiler knows of a call: its fields, whose login it is sent with, and what its handler gives. */
export interface Told<Asked = unknown, Who = unknown, Result = unknown> { asked: Asked; who: Who; result: Result }

export interface Answer<Of extends Method = Method, Rest extends string = string, About = unknown> {
  method: Of
  rest: Rest
  handle: AnyHandler
  /** The reply is never stored. */
  isSecret?: true
  /** Only for the compiler. */
  told?: About
}
export interface Route extends Omit<Answer, 'rest'> { path: string }
export interface Area<Answers = unknown, More = unknown> {
  keys: AnyEndpointKey[]
  routes: Route[]
  /** The folder that it stands in. */
  folder?: string
  /** Only for the compiler: what pages may ask for. */
  answers?: Answers
  more?: More
}

export class Waiting<Asked = object, Who extends IdentityKind = IdentityKind, Result = unknown> {
  constructor(readonly wait: (call: Call<Asked, Who>) => Promise<unknown>, readonly handle: (call: Call<Asked, Who>, got: never) => Result) {}
}
/** For a picture, a sound or a password: `handle` gets what `wait` brought. What `wait` changes stays, whatever becomes of the call. */
export const waitFor = <Got, Result, Asked extends AnyFields = object, Who extends IdentityKind = IdentityKind>(
  wait: (call: Call<Asked, Who>) => Promise<Got>, handle: (call: Call<Asked, Who>, got: Got) => Result,
) => new Waiting(wait, handle)

interface Answering<Of extends Method> {
  <Result, Asked extends AnyFields = object, Who extends IdentityKind = IdentityKind>(handle: Handler<Asked, Who, Result>): Answer<Of, '', Told<Asked, Who, Result>>
  <Rest extends string, Result, Asked extends AnyFields = object, Who extends IdentityKind = IdentityKind>(rest: Rest, handle: Handler<Asked, Who, Result>): Answer<Of, Rest, Told<Asked, Who, Result>>
}

const answer = <Of extends Method>(method: Of) => ((...args: [rest: string, handle: Handler] | [handle: Handler]): Answer =>
  ({ method, rest: args.length === 2 ? args[0] : '', handle: args[args.length - 1] as Handler })) as Answering<Of>

/** The handler of a method, at the endpoint's path or at what follows it: `get('/:id', showProduct)`. */
export const get = answer('GET')
export const post = answer('POST')
export const put = answer('PUT')
export const del = answer('DELETE')

/** Its reply holds what is never stored, not even to be repeated, such as the numbers of an identity card. */
export const secret = <Result, Asked extends AnyFields = object, Who extends IdentityKind = IdentityKind>(handle: Handler<Asked, Who, Result>) => ({ ...post(handle), isSecret: true as const })
/** Its reply holds a login. */
export const login = secret

/** Another name for the same path and method. */
export const sameAs = (_key: AnyEndpointKey): [] => []

const paths: Record<string, string> = { ...apiEndpoints, ...furtherEndpoints }

/** `more` holds calls that the table has no name for, such as 'GET /media/releases/:name'. */
export function area<Answers extends Partial<Record<AnyEndpointKey, Answer | Answer[]>>, More extends Record<`${Method} /${string}`, AnyHandler> = Record<never, never>>(
  answers: Answers, more?: More,
): Area<Answers, More> {
  const named = Object.entries<Answer | Answer[]>(answers).flatMap(([key, given]) => [given].flat().map(({ rest, ...answer }) =>
    ({ ...answer, path: paths[key].replace(/\/$/, '') + rest })))
  const unnamed = Object.entries<AnyHandler>(more ?? {}).map(([route, handle]) => {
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

/** A field that pages show and other backends send; this one has nothing to say there. */
export const elsewhere = <Value>(): Value | undefined => undefined

/** A reply whose fields stand beside `status` instead of in `data`. */
export class Flat<Given = unknown> {
  constructor(readonly fields: Given) {}
}
export const flat = <Given extends object>(fields: Given) => new Flat(fields)
