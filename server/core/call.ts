/** One request as a handler sees it: its fields under any of their names, and who asks. */
import type { SQLiteTable } from 'drizzle-orm/sqlite-core'
import type { Context } from 'hono'
import { plainCode } from '../../src/shared/format'
import type { IdentityKind } from '../../src/types/identity'
import type { Fen, ShopId } from '../../src/types/numbers'
import { type Shop, shops } from '../catalog/shops/tables'
import { accountTables, employees, type Member, members, merchants, partners, staff } from '../identity/accounts/tables'
import { assignments } from '../onboarding/partners/tables'
import { addressOf, originOf } from './address'
import type { Bodies } from './bodies'
import type { Commands } from './commands'
import type { Limits } from './limits'
import type { Sockets } from './sockets'
import type { IdOf, Order, Row, Store, Where } from './store'
import type { Locker } from './store/locker'
import { oneLine } from './text'
import { DAY, isDay } from './town-time'

export type Fields = Record<string, unknown>

export interface Caller { kind: IdentityKind; id: number; /** When they logged in, in seconds. */ since?: number }

/** What a call can reach. Each area adds its own: `declare module '../../core/call' { interface Backend { tokens: Tokens } }`. */
export interface Backend {
  store: Store
  sockets: Sockets
  locker: Locker
  limits: Limits
  bodies: Bodies
  commands: Commands
  settings: Settings
}

declare module 'hono' { interface ContextVariableMap { /** Without its fields, which come later. */ call: Call } }

/** Areas add theirs in the same way. */
export interface Settings {
  /** The addresses of the proxies before the backend: what they say of a phone's address is believed. */
  proxies: string[]
}

/** A request that is refused, and why. Nothing stays of what it had changed. */
export class Refusal extends Error {
  constructor(message: string, readonly code = 1, /** Further fields of the reply. */ readonly fields: Fields = {}) {
    super(message)
  }
}

export function refuse(why: string, code?: number, fields?: Fields): never {
  throw new Refusal(why, code, fields)
}

/** Something that a handler found out it needs from outside. Whoever answers the call fetches it, and the handler begins anew: nothing stays of the first try. */
export class Errand extends Error {
  constructor(readonly run: () => Promise<void>) { super('Whoever answers the call runs this.') }
}
/** What was fetched for each call. */
const fetched = new WeakMap<Context, Map<string, unknown>>()

const pages = ['page', 'pagenum'] as const
const sizes = ['pageSize', 'page_size', 'pagesize', 'pernum', 'per_page', 'limit'] as const
/** What pages send for one page of a list. */
export type Paging = Partial<Record<typeof pages[number] | typeof sizes[number], number>>

export interface Page<Record> { list: Record[]; total: number; page: number }

const ON: unknown[] = [true, 1, 'true', '1']
const OFF: unknown[] = [false, 0, 'false', '0']
const INTENT = /^[\w-]{8,100}$/
/** Names stand among other words, also among those that the operator goes by: a line break would begin a line of the town's own. */
const NAME = /(?:name|title)$|^(linkman|account_holder)$/
const LONGEST_TEXT = 5000
const LONGEST_SHORT_TEXT = 100
/** What only looks like nothing is nothing: neither a name nor a comment. */
const SEEN = /[^\s\p{Default_Ignorable_Code_Point}\u2800]/u
const MOST_ITEMS = 200
const ROWS = 10
const MOST_ROWS = 100
const MOST_PAGES = 1e6
const MOST_YUAN = 1e7
/** All shelves of a big shop, as phones send pictures. */
const KEPT_A_DAY = 300 * 1024 * 1024
/** A whole quarter may share one address. */
const ANSWERS_AN_HOUR = 10_000

/** Only what the town keeps itself: an address elsewhere would be told who looks. */
const PICTURE = /^\/media\/(?:[\w-]+\/)*[\w-]+\.\w+$/

/** For one line of a cart, whose names only its reader knows. Whatever a handler says that it is sent must fit in here. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any
export type AnyFields = Record<string, any>
type Name<Asked> = keyof Asked & string
type NumberIn<Value> = [Extract<Value, number>] extends [never] ? number : Extract<Value, number>

export const givenToken = ({ req }: Context): string | undefined =>
  req.header('token') || req.header('x-staff-token') || req.header('Authorization')?.replace(/^Bearer /, '') || undefined

/** `Asked` names what the phone sends, `Who` whose login it is sent with; the pages that ask are held against both. A plain `Call` reads no fields. */
export class Call<Asked = object, Who extends IdentityKind = IdentityKind> {
  constructor(
    readonly backend: Backend,
    readonly context: Context,
    readonly fields: Fields,
    readonly caller: Caller | undefined,
  ) {}

  get store() { return this.backend.store }

  /** The phone names what it wants to happen once; tried again after a lost reply, it has the same name. Two callers may use the same name for two wishes. */
  get intent(): { caller: string; name: string } | undefined {
    const name = this.context.req.header('Idempotency-Key')
    return name && INTENT.test(name) ? { caller: this.caller ? `${this.caller.kind} ${this.caller.id}` : '', name } : undefined
  }

  /** Whether what they like may decide what they are shown: the phone tells who has switched that off. */
  get isPersonalized(): boolean {
    return this.context.req.header('Personalized') !== 'no'
  }

  /** The same call with other fields, such as one line of a cart. What isn't a record has none. */
  with<Line = AnyFields>(fields: unknown): Call<Line, Who> {
    return new Call(this.backend, this.context, Object(fields), this.caller)
  }

  /** The first of these fields that holds something. */
  field(...names: Name<Asked>[]): unknown {
    return names.map(name => this.fields[name]).find(value => value !== undefined && value !== null && value !== '')
  }

  text(...names: Name<Asked>[]): string {
    const value = this.field(...names)
    const written = typeof value === 'string' || typeof value === 'number' ? String(value).trim() : ''
    const seen = SEEN.test(written) ? written : ''
    const isName = names.some(name => NAME.test(name))
    const [text, most] = isName ? [oneLine(seen), LONGEST_SHORT_TEXT] : [seen, LONGEST_TEXT]
    return text.length > most ? refuse(`${isName ? '名称' : '内容'}不能超过${most}字`) : text
  }

  /** What only a phone writes, such as its own id: strangers can't fill the disk with it. */
  shortText(...names: Name<Asked>[]): string {
    const text = this.text(...names)
    return text.length > LONGEST_SHORT_TEXT ? refuse(`${names[0]} 过长`) : text
  }

  /** The code of an order, a coupon or a card, however it was typed at the counter. */
  code(...names: Name<Asked>[]): string {
    return plainCode(this.text(...names))
  }

  number<Field extends Name<Asked>>(...names: Field[]): NumberIn<Asked[Field]> | undefined {
    const value = Number(this.text(...names) || NaN)
    return Number.isFinite(value) ? value as NumberIn<Asked[Field]> : undefined
  }

  /** A switch, however pages write it; nothing when it isn't sent, or is neither on nor off. */
  flag(...names: Name<Asked>[]): boolean | undefined {
    const value = this.field(...names)
    return ON.includes(value) ? true : OFF.includes(value) ? false : undefined
  }

  /** A whole number within the limits of the form: `call.count('人数', 1, 20, 'people', 'guests')`. */
  count(label: string, least: number, most: number, ...names: Name<Asked>[]): number | undefined {
    if (this.field(...names) === undefined) return undefined
    const value = this.number(...names)
    return value !== undefined && Number.isInteger(value) && value >= least && value <= most ? value : refuse(`${label}须为${least}到${most}的整数`)
  }

  /** A sum in yuan, given in fen: never below zero, and nothing smaller than a fen. */
  fen(...names: Name<Asked>[]): Fen | undefined {
    if (this.field(...names) === undefined) return undefined
    const yuan = /^[-.\d]+$/.test(this.text(...names)) ? this.number(...names) : undefined
    if (yuan === undefined || yuan < 0 || yuan > MOST_YUAN || Math.abs(yuan * 100 - Math.round(yuan * 100)) > 1e-6) refuse('金额有误')
    return Math.round(yuan * 100)
  }

  /** A day such as "2026-12-22"; none where the calendar has no such. */
  day(...names: Name<Asked>[]): string | undefined {
    const day = this.text(...names)
    return isDay(day) ? day : undefined
  }

  /** The number in the path, such as the id in "/api/product/:id". */
  pathId(name = 'id'): number {
    return Number(this.context.req.param(name)) || refuse('地址有误')
  }

  /** A list of texts, given as a list or as its JSON text; together no longer than one text. */
  texts(...names: Name<Asked>[]): string[] {
    let value = this.field(...names)
    if (typeof value === 'string' && value.startsWith('[')) {
      try {
        value = JSON.parse(value)
      } catch {
        refuse(`${names[0]} 格式有误`)
      }
    }
    const list = Array.isArray(value) ? value : typeof value === 'string' ? value.split(',') : []
    const texts = list.filter((item): item is string => typeof item === 'string' && item !== '')
    return texts.length > MOST_ITEMS || texts.join().length > LONGEST_TEXT ? refuse('内容过长') : texts
  }

  /** Like `texts`, for pictures: only those that the town keeps. */
  pictures(...names: Name<Asked>[]): string[] {
    const { origin } = this
    const pictures = this.texts(...names).map(path => path.startsWith(`${origin}/`) ? path.slice(origin.length) : path)
    return pictures.every(path => PICTURE.test(path)) ? pictures : refuse('图片地址无效，请重新上传')
  }

  picture(...names: Name<Asked>[]): string {
    return this.pictures(...names)[0] ?? ''
  }

  /** Which rows are asked for, under all the names that pages use for page and size. */
  part(usual = ROWS, most = MOST_ROWS) {
    const page = Math.min(MOST_PAGES, Math.max(1, Math.trunc(this.#anyone.number(...pages) ?? 1)))
    const size = Math.trunc(this.#anyone.number(...sizes) ?? usual)
    return { page, limit: Math.min(most, Math.max(1, size)) }
  }

  /** One page of a list. */
  page<Record>(rows: Record[]): Page<Record> {
    const { page, limit } = this.part()
    return { list: rows.slice((page - 1) * limit, page * limit), total: rows.length, page }
  }

  /** One page of a table's rows, each as `show` words it. */
  pageOf<Table extends SQLiteTable, Record>(table: Table, where: Where<Table>, order: Order<Table>, show: (row: Row<Table>) => Record): Page<Record> {
    const { page, limit } = this.part()
    const rows = this.store.all(table, where, { order, limit, skip: (page - 1) * limit })
    return { list: rows.map(show), total: this.store.count(table, where), page }
  }

  /** For lists that pages ask for without a page, or hundreds of rows at once: all, unless the call names a page. */
  whole<Record>(rows: Record[]): Page<Record> {
    const { page, limit } = this.part(Infinity, Infinity)
    return { list: rows.slice((page - 1) * (limit || 0) || 0, page * limit), total: rows.length, page }
  }

  /** The resident who acts, by their own login alone: many hands hold a shop's phone, and none of them should read or spend what its owner has. */
  get maybeMember(): Member | undefined {
    return this.caller?.kind === 'member' ? this.store.find(members, this.caller.id) : undefined
  }

  get member(): Member {
    if (!this.caller) refuse('请先登录', 401)
    return this.maybeMember ?? refuse('这里只对会员本人开放')
  }

  /** A member who may be heard in public: guests only look around. */
  get resident(): Member {
    const { member } = this
    if (member.guestDevice) refuse('游客暂不能使用此功能，请先注册')
    return member
  }

  get merchant() { return this.#account('merchant', merchants, '请先登录商户账号') }
  get staff() { return this.#account('staff', staff, '请先登录员工账号') }
  get partner() { return this.#account('partner', partners, '请先登录合伙人账号') }
  get employee() { return this.#account('employee', employees, '请先登录员工账号') }

  #account<Kind extends IdentityKind, Table extends typeof accountTables[Kind]>(kind: Kind, table: Table, missing: string) {
    const account = this.caller?.kind === kind && this.store.find<Table>(table, this.caller.id as IdOf<Table>)
    if (!account && this.backend.tokens.isSwitchedOff(givenToken(this.context))) refuse('账号已停用', 401)
    return (account || refuse(missing, 401, { login_missing: kind })) as Who extends Kind ? Row<Table> : never
  }

  /** The merchant's own shop. The phone names a shop by itself; it must be this one. */
  get ownShop(): Shop {
    return this.#shopOf(this.#anyone.merchant)
  }

  /** The shop that a member of its staff works for. */
  get staffShop(): Shop {
    return this.#shopOf(this.#anyone.staff)
  }

  /** The shop whose counter asks: its merchant or its staff. */
  get counterShop(): Shop {
    return this.caller?.kind === 'staff' ? this.staffShop : this.ownShop
  }

  /** The shop whose goods are looked after: by its merchant, or by a partner's employee to whom it was given. */
  get tendedShop(): Shop {
    if (this.caller?.kind !== 'employee') return this.ownShop
    const shopId = this.#anyone.number('business_id') ?? refuse('请选择商家')
    if (!this.store.has(assignments, { employeeId: this.#anyone.employee.id, shopId })) refuse('无权操作该商家', 403)
    return this.store.find(shops, shopId) ?? refuse('商家不存在')
  }

  #shopOf({ shopId }: { shopId: ShopId }): Shop {
    const named = this.#anyone.number('business_id')
    if (named && named !== shopId) refuse('无权操作该商家', 403)
    return this.store.find(shops, shopId) ?? refuse('商家不存在')
  }

  /** For what every call may bring, whatever it names itself. */
  get #anyone(): Call<AnyFields> { return this as unknown as Call<AnyFields> }

  /** For what only the handler's own way shows, such as the sum of an order at a payment service. What comes before any record is read stands in `waitFor`. */
  fetched<Got>(name: string, fetch: () => Promise<Got>): Got {
    const known = fetched.get(this.context) ?? new Map<string, unknown>()
    if (known.has(name)) return known.get(name) as Got
    throw new Errand(async () => { fetched.set(this.context, known.set(name, await fetch())) })
  }

  /** The phone's, or that of the network that it shares with others. */
  get address(): string {
    return addressOf(this.context, this.backend.settings.proxies)
  }

  /** Where the phone reaches the town: links and addresses for it begin so. */
  get origin(): string {
    return originOf(this.context, this.backend.settings.proxies)
  }

  /** What people may do without a login, so many times an hour from one address. Anybody can make up a guest. */
  limitStrangers(what: string, most: number) {
    // Someone whose login is over doesn't know it: they would never find their order again.
    if (this.backend.tokens.isOver(givenToken(this.context))) refuse('请先登录', 401)
    if (this.#isStranger) this.limitAddress(what, most)
  }

  get #isStranger(): boolean {
    return !this.caller || Boolean(this.maybeMember?.guestDevice)
  }

  /** What one address may do in an hour. A whole quarter may share that of its mobile network. */
  limitAddress(what: string, most: number) {
    this.backend.limits.count(`${what} ${this.address}`, most)
  }

  /** What one login may do in an hour, however busy its owner is. */
  limitLogin(what: string, most: number) {
    if (this.caller) this.backend.limits.count(`${what} of ${this.caller.kind} ${this.caller.id}`, most)
  }

  /** One login, or all strangers from one address. */
  get sender(): string {
    return this.#isStranger ? this.address : `${this.caller!.kind} ${this.caller!.id}`
  }

  /** Whether the answer is kept, to be given again: nobody fills the disk with names of wishes. */
  get isAnswerKept(): boolean {
    return this.backend.limits.allows(`answers to ${this.sender}`, ANSWERS_AN_HOUR)
  }

  /** A file that stays on the disk, which is everybody's: what a sender may add in a day. */
  limitKept({ size }: File) {
    if (!this.backend.limits.allows(`bytes from ${this.sender}`, KEPT_A_DAY, size, DAY)) refuse('今天上传的图片太多了，请明天再试')
  }

  /** The uploaded file of a multipart request. */
  file(name = 'file'): File {
    const file = this.fields[name]
    return file instanceof File ? file : refuse('缺少文件')
  }
}

/** Some texts: as a list, or in one, separated by commas. */
export type Texts = string[] | string
/** On or off, however a page writes it. */
export type Switch = boolean | number | string

export type MerchantCall<Asked = object> = Call<Asked, 'merchant'>
/** Who looks after a shop's goods: its merchant, or the employee to whom it was given. */
export type KeeperCall<Asked = object> = Call<Asked, 'merchant' | 'employee'>
