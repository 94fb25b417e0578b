/** What passes between the app and the backend, by method and path, as the backend's handlers have it. */
import type { Method } from '@/platform/request'
import type { Calls } from '../../server/core/calls'
import type { ItemOf } from './reply'

/** What may be left out may also be sent empty. */
type Sent<Asked> = { [Name in keyof Asked]: undefined extends Asked[Name] ? Asked[Name] | null | '' : Asked[Name] }

/** The fields that a call takes, for what puts them together: `FieldsOf<'POST /api/wish/create'>`. */
export type FieldsOf<Call extends keyof Calls> = Sent<Calls[Call]['asked']>
/** What a call brings, for what shows it: `DataOf<'GET /api/wish/summary'>`. */
export type DataOf<Call extends keyof Calls> = NonNullable<Calls[Call]['reply']['data']>
/** One of the list that a call brings: `RowOf<'GET /api/wish/list'>`. */
export type RowOf<Call extends keyof Calls> = ItemOf<DataOf<Call>>

/** Where rows differ: what all of them have, and every field that only some have. */
export type AnyOf<Row> = { [Name in keyof Row & string]: Row[Name] } & { [Name in FieldIn<Row>]?: Row extends { [Own in Name]?: infer Value } ? Value : never }
export type FieldIn<Row> = Row extends unknown ? keyof Row : never

type At<Of extends Method, Path extends string> = `${Of} ${Path}` extends keyof Calls ? `${Of} ${Path}` : never
export type ReplyTo<Of extends Method, Path extends string> = Calls[At<Of, Path>]['reply']
/** Whose login it can be sent with. */
export type AskerOf<Of extends Method, Path extends string> = Calls[At<Of, Path>]['who']

/** The path itself; for a wrong one the sentence that the compiler shows. */
export type Answered<Of extends Method, Path extends string, Who = never>
  = string extends Path ? 'This may be any path: name those that it can be.'
    : [MethodsOf<Path>] extends [never] ? 'The backend has no such path.'
      : [At<Of, Path>] extends [never] ? `The backend answers no ${Of} here, but ${MethodsOf<Path>}.`
      : [Who] extends [AskerOf<Of, Path>] ? Path : 'No merchant may ask this.'
type MethodsOf<Path extends string> = { [Of in Method]: At<Of, Path> extends never ? never : Of }[Method]

/** What follows the path: its fields, which may be left out together where each may. */
export type Asking<Of extends Method, Path extends string, More extends unknown[] = []> = [At<Of, Path>] extends [never] ? unknown[]
  : Partial<Calls[At<Of, Path>]['asked']> extends Calls[At<Of, Path>]['asked'] ? [fields?: FieldsOf<At<Of, Path>>, ...More] : [fields: FieldsOf<At<Of, Path>>, ...More]
