/** Login tokens: signed JSON Web Tokens that name one account and end after a while. */
import { createHmac, timingSafeEqual } from 'node:crypto'
import type { IdentityKind } from '../../../src/types/identity'
import type { Caller } from '../../core/call'
import type { Store } from '../../core/store'
import { accountTables, type Member, type Staff } from './tables'

declare module '../../core/call' {
  interface Backend {
    tokens: Tokens
    /** What a guest did on a phone goes with the resident who logs in there. */
    takeAlong: (store: Store, guest: Member, member: Member) => void
  }
}

/** `born` is when the account was made, the others are in seconds. */
interface Signed { born?: string; iat: number; exp: number }

/** People come back for years: a new password, another number and whoever switches them off end it sooner. */
const LIFETIME = 365 * 24 * 3600

const encode = (value: unknown) => Buffer.from(JSON.stringify(value)).toString('base64url')

const kinds: IdentityKind[] = ['member', 'merchant', 'partner', 'employee', 'staff']

/**
 * The first 16 characters of a token name the account, so they differ from member to member
 * and are the same at each of their logins: the phone keeps their conversation under them.
 */
const head = ({ kind, id }: Caller) =>
  encode({ k: `${kinds.indexOf(kind)}${id.toString(36).padStart(5, '0')}`, alg: 'HS256', typ: 'JWT' })

export class Tokens {
  constructor(private readonly secret: string, private readonly store: Store) {}

  issue(caller: Caller, lifetime = LIFETIME): string {
    const now = Date.now() / 1000
    const account = this.#find(caller)
    // A clock that was set back would make it older than the password that opened it.
    const iat = Math.max(now, account?.passwordChange?.at ?? 0)
    const body = `${head(caller)}.${encode({ ...caller, born: account?.createdAt, iat, exp: now + lifetime })}`
    return `${body}.${this.#sign(body)}`
  }

  /** Whom a token stands for; nobody when it is forged, has ended, or the account was switched off. */
  read(token: string | undefined): Caller | undefined {
    const { active, ...caller } = this.#accountOf(token) ?? {}
    return active ? caller as Caller : undefined
  }

  /** Their login would still hold, had nobody switched them off. */
  isSwitchedOff(token: string | undefined): boolean {
    return this.#accountOf(token)?.active === false
  }

  /** Whether the login has ended, so that its phone should drop it. */
  isOver(token: string | undefined): boolean {
    return token !== undefined && !this.#accountOf(token)
  }

  #accountOf(token: string | undefined): Caller & { active: boolean } | undefined {
    const [first, payload, signature] = (token ?? '').split('.')
    if (!signature) return undefined
    const expected = Buffer.from(this.#sign(`${first}.${payload}`))
    const given = Buffer.from(signature)
    if (given.length !== expected.length || !timingSafeEqual(given, expected)) return undefined
    const { kind, id, born, iat: since, exp } = JSON.parse(Buffer.from(payload, 'base64url').toString()) as Caller & Signed
    const account = this.#find({ kind, id })
    if (!account) return undefined
    const { active = true, createdAt, passwordChange: change, joinedId } = account
    // After a restore, and in a new town with an old secret, the id may be another person's. Tokens of earlier versions only hold when they were issued.
    const isAnothers = born ? born !== createdAt : since * 1000 < Date.parse(createdAt)
    const isOver = isAnothers || joinedId || exp * 1000 < Date.now() || change && since < change.at && since !== change.by
    return isOver ? undefined : { kind, id, since, active }
  }

  #find({ kind, id }: Caller): Pick<Staff, 'createdAt'> & Partial<Staff & Member> | undefined {
    return this.store.find(accountTables[kind], id)
  }

  #sign(body: string) {
    return createHmac('sha256', this.secret).update(body).digest('base64url')
  }
}
