/**
 * A record that people ask about, as data: how its rows are called, what may be true of them, and what each has.
 * One engine reads a question by these words and answers it, so a new kind of question costs a word in a table.
 */
import type { When } from './when'

/** By what people are known apart: two of one name are two. */
export type PersonId = number | string | null | undefined

/** Something that is true of some rows. */
export interface Trait<Row> {
  said: RegExp
  /** 用过券; 没 stands before it where it isn't so, unless `not` says it otherwise. */
  called: string
  not?: string
  is?: (row: Row) => boolean
  /** Instead of `is`: when that was, so that days beside it narrow it: "上周下单的". */
  on?: (row: Row) => string | null | undefined | string[]
  /** The same, where it has to be looked up for these days: "上周来过". */
  during?: (when?: When) => (row: Row) => boolean
  /** Where no days are named: 新会员. */
  usual?: When
  /** Of which rows it can be so at all: no card is sold with a coupon, nor without one. */
  can?: (row: Row) => boolean
  /** What they had that day is asked next: "今天来过没，花了多少". */
  isVisit?: boolean
  /** It speaks of what is to come: "这周过生日". */
  isAhead?: boolean
  /** It says what they are, in place of what the table calls them: 储值卡. */
  isName?: boolean
  /** Of all traits of one kind a row has one: 微信 or 支付宝. */
  kind?: string
  /** What shows it, told with each: how much is left on a card that is nearly used up. */
  shows?: Value<Row>
}

/** Something that each has more or less of. */
export interface Value<Row> {
  said: RegExp
  /** 花了, 库存: said before the number. */
  called: string
  /** In what it is counted, the first as it is told: 元 (kept in fen), 份杯件. */
  unit: string
  of?: (row: Row) => number
  /** Instead of `of`, where it is another one on other days. */
  during?: (when?: When) => (row: Row) => number
  /** 花得最多 */
  most: string
  least: string
  /** "库存30份", where number and unit don't say it. */
  tell?: (value: number, row?: Row) => string
  /** "五十元以上的收款" says enough. */
  isPlain?: boolean
  /** Only all that there ever was is known. */
  isTotal?: boolean
  /** What several have together means nothing: prices, scores. */
  isEach?: boolean
  /** What these records leave out of it. */
  note?: string
}

/** Something that each simply has: a phone number, a text. */
export interface Fact<Row> {
  said: RegExp
  of: (row: Row, when?: When) => string
  /** It is another one on other days. */
  isTimed?: boolean
}

/** By what rows can be put together, besides their time and whose they are: "哪款", "哪张券". */
export interface Part<Row> {
  said: RegExp
  /** What counts them: 家. */
  unit?: string
  of: (row: Row) => string | string[]
}

/** Rows that a question names. Those of one name stand together. */
export interface Named<Row> { rows: Row[]; called: string; at: number; /** What the answer calls them, if not the same. */ name?: string }

export interface Table<Row> {
  /** 预订 */
  called: string
  /** The same, where nothing else is said of them: 来的客人. */
  alone?: string
  /** Whoever was there twice counts once. */
  isOfPeople?: boolean
  /** What counts them, the first as it is told: 个单笔. */
  unit: string
  /** What people call them. */
  said: RegExp
  /** What none of them is: who asks for that means other rows. */
  never?: RegExp
  /** What others tell, unless a fact takes these words: "怎么充值" asks for no record, "怎么少了" does. */
  elsewhere?: RegExp
  /** Those that are meant where nothing else is said of them: of cards the ones that still work, of bookings those that wait. */
  stands?: (row: Row) => boolean
  /** All of them, the latest first; where each has its time, those of that time. */
  rows: (when?: When) => Row[]
  /** When each was. Without it the rows stand as they are now. */
  at?: (row: Row) => string
  /** They speak of what is to come: "周六" is the next one. */
  isAhead?: boolean
  /** A setting, a plan, a link: told by what it has, not counted. */
  isThing?: boolean
  /** Only days are known. */
  hasNoHours?: boolean
  /** The days that are meant where none is named. */
  usual?: When
  /** One in a list. */
  call: (row: Row) => string
  /** Whose each is, and how they are called. */
  who?: (row: Row) => PersonId
  /** What counts them, where they are no people: 家. */
  whom?: string
  nameOf?: (row: Row) => string
  named?: (text: string) => Named<Row>[]
  /** The people that a question names, where each row has one. */
  people?: (text: string) => Named<PersonId>[]
  /** Who is called nearly so: 小周 for 周姐. */
  like?: (name: string) => string[]
  traits?: Trait<Row>[]
  /** The first is the usual one. */
  values?: Value<Row>[]
  facts?: Fact<Row>[]
  parts?: Part<Row>[]
  /** "昨天多少" asks for the sum of the first value, not for how many there were. */
  isSum?: boolean
  /** Said of them besides: 其中卖会员卡300元. The time comes along where nothing else narrows them. */
  more?: (rows: Row[], when?: When) => string
  /** The first day of which there are records: what lies before it counts as no day. */
  since?: () => string | undefined
  /** What people name and these records don't tell apart, such as sizes: the answer says so. */
  untold?: RegExp
  /** All that stands written in one: what else they name is looked for there. */
  text?: (row: Row) => string
  /** All of one, for who asks something of it that nothing else here knows. */
  whole?: (row: Row) => string
  /** What else stands in one. */
  details?: (row: Row) => string
  /** Told to a language model, which puts tables together by itself. */
  meaning?: string
  /** What one row is, for the model too, where several tables are called the same: 每次办卡、充值、用卡. */
  each?: string
  /** One may have several times: each purchase of a visit. */
  moments?: (row: Row) => string[]
  /** Why one doesn't work now, and where to change that: "停用了，在“充值方案”里点“启用”". Nothing where it does. */
  off?: (row: Row) => string | undefined
  /** Said where there is none: 没花钱. */
  none?: string
  /** What these records leave out. */
  note?: string
}
