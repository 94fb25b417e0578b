/**
 * What passes between the phone and the backend, as the compiler sees it. Each area adds its own line:
 *
 *     declare module '../../core/calls' { interface Areas { wishes: typeof wishAnswers } }
 *
 * From then on a page that asks for `at.wishList` knows its method, its fields and its reply, as the handler has them.
 */
import type { apiEndpoints } from '../../src/shared/endpoints'
import type { furtherEndpoints } from '../../src/shared/further-endpoints'
import type { ShopId } from '../../src/types/numbers'
import type { Reply } from '../../src/types/reply'
import type { Answer, Area, Flat, Handler, Told } from './area'

// eslint-disable-next-line @typescript-eslint/no-empty-object-type -- the areas fill it
export interface Areas {}

type Paths = typeof apiEndpoints & typeof furtherEndpoints

/** "/api/product/:id" stands for any product. */
type AnyId<Path> = Path extends `${infer Head}:${string}/${infer Tail}` ? `${Head}${string}/${AnyId<Tail>}`
  : Path extends `${infer Head}:${string}` ? `${Head}${string}` : Path

type Joined<Base, Rest> = Base extends `${infer Bare}/` ? Joined<Bare, Rest> : `${AnyId<Base> & string}${AnyId<Rest> & string}`

type InReply<Result> = Result extends Flat<infer Fields> ? Reply & Partial<Fields> : never
type Spoken<Result> = [Result] extends [Flat] ? InReply<Result> : InReply<Result> | Reply<Exclude<Result, Flat | void>>

/** What any call may say beside its own fields: where the phone is, and for which shop somebody acts. */
type Beside = Partial<Record<'latitude' | 'longitude' | 'lat' | 'lng' | 'lon', number>> & { business_id?: ShopId | string }

interface CallAt<At, Asked, Who, Result> { at: At; asked: Asked & Beside; who: Who; reply: Spoken<Result> }

type Named<Key extends keyof Paths, Given> = Given extends readonly (infer One)[] ? Named<Key, One>
  : Given extends Answer<infer Method, infer Rest, Told<infer Asked, infer Who, infer Result>> ? CallAt<`${Method} ${Joined<Paths[Key], Rest>}`, Asked, Who, Result> : never

type Unnamed<At, Given> = Given extends Handler<infer Asked, infer Who, infer Result> ? CallAt<AnyId<At>, Asked, Who, Result> : never

type Within<Of> = Of extends Area<infer Answers, infer More>
  ? { [Key in keyof Answers & keyof Paths]: Named<Key, Answers[Key]> }[keyof Answers & keyof Paths] | { [At in keyof More]: Unnamed<At, More[At]> }[keyof More]
  : never

/** By method and path. */
export type Calls = { [Call in Within<Areas[keyof Areas]> as Call['at'] & string]: Call }
