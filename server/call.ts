/** One request as a handler sees it: its fields under any of their names, and who asks. */
import type { Context } from 'hono'
import type { VersionInfo } from '../src/types/version'
import type { Conversations } from './assistant/conversations'
import type { Member, Merchant, Shop, Staff } from './town'
import type { Sockets } from './sockets'
import type { Store } from './store'
import type { Caller, Tokens } from './tokens'
import type { Uploads } from './uploads'

export type Fields = Record<string, unknown>

export interface Backend {
  store: Store
  tokens: Tokens
  sockets: Sockets
  uploads: Uploads
  conversations: Conversations
  settings: Settings
}

export interface Settings {
  /** What the speech recogniser answers: it can't hear. */
  heard: string
  /** Questions that a guest may ask in a day. */
  guestQuestions: number
  /** Milliseconds between two pieces of an answer, as if somebody typed. */
  answerPace: number
  /** The newest version of the app, when there is one to offer. */
  release?: VersionInfo
}

/** A request that is refused, and why. */
export class Refusal extends Error {
  constructor(message: string, readonly code = 1) {
    super(message)
  }
}

export function refuse(why: string, code?: number): never {
  throw new Refusal(why, code)
}

export class Call {
  constructor(
    readonly backend: Backend,
    readonly context: Context,
    readonly fields: Fields,
    readonly caller: Caller | undefined,
  ) {}

  get store() { return this.backend.store }
  get town() { return this.backend.store.town }

  /** The first of these fields that holds something. */
  field(...names: string[]): unknown {
    return names.map(name => this.fields[name]).find(value => value !== undefined && value !== null && value !== '')
  }

  text(...names: string[]): string {
    const value = this.field(...names)
    return typeof value === 'string' || typeof value === 'number' ? String(value).trim() : ''
  }

  number(...names: string[]): number | undefined {
    const value = Number(this.text(...names) || NaN)
    return Number.isFinite(value) ? value : undefined
  }

  /** The number in the path, such as the id in "/api/product/:id". */
  pathId(name = 'id'): number {
    return Number(this.context.req.param(name)) || refuse('地址有误')
  }

  /** A list of texts, given as a list or as its JSON text. */
  texts(...names: string[]): string[] {
    let value = this.field(...names)
    if (typeof value === 'string' && value.startsWith('[')) {
      try {
        value = JSON.parse(value)
      } catch {
        refuse(`${names[0]} 格式有误`)
      }
    }
    const list = Array.isArray(value) ? value : typeof value === 'string' ? value.split(',') : []
    return list.filter((item): item is string => typeof item === 'string' && item !== '')
  }

  /** One page of a list, under all the names that pages use for page and size. */
  page<Row>(rows: Row[]): { list: Row[]; total: number; page: number } {
    const page = Math.max(1, Math.trunc(this.number('page', 'pagenum') ?? 1))
    const size = Math.min(100, Math.max(1, Math.trunc(this.number('pageSize', 'page_size', 'pagesize', 'pernum', 'per_page', 'limit') ?? 10)))
    return { list: rows.slice((page - 1) * size, page * size), total: rows.length, page }
  }

  /** The resident who acts: a shop's, partner's or employee's login stands for the member linked to it. */
  get maybeMember(): Member | undefined {
    if (!this.caller) return undefined
    const { kind, id } = this.caller
    const { merchants, partners, employees, staff, members } = this.town
    const accounts = { merchant: merchants, partner: partners, employee: employees, staff, member: [] }[kind]
    const memberId = kind === 'member' ? id : accounts.find(account => account.id === id)?.memberId
    return members.find(member => member.id === memberId)
  }

  get member(): Member {
    if (!this.caller) refuse('请先登录', 401)
    return this.maybeMember ?? refuse('当前账号没有关联会员')
  }

  /** A member who may be heard in public: guests only look around. */
  get resident(): Member {
    const { member } = this
    if (member.guestDevice) refuse('游客暂不能使用此功能，请先注册')
    return member
  }

  get merchant(): Merchant {
    const merchant = this.caller?.kind === 'merchant' && this.store.find('merchants', this.caller.id)
    return merchant || refuse('请先登录商户账号', 401)
  }

  /** The merchant's own shop. The phone names a shop by itself; it must be this one. */
  get ownShop(): Shop {
    const { shopId } = this.merchant
    const named = this.number('business_id')
    if (named && named !== shopId) refuse('无权操作该商家', 403)
    return this.store.find('shops', shopId) ?? refuse('商家不存在')
  }

  get staff(): Staff {
    const staff = this.caller?.kind === 'staff' && this.store.find('staff', this.caller.id)
    return staff || refuse('请先登录员工账号', 401)
  }

  /** The uploaded file of a multipart request. */
  file(name = 'file'): File {
    const file = this.fields[name]
    return file instanceof File ? file : refuse('缺少文件')
  }
}
