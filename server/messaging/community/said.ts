/** Reads out of a sentence what a form asks for: prices, wages, places, numbers to call. What wasn't said stays empty. */

export interface Said {
  /** Without "帮我写一条" and the like. */
  text: string
  clauses: string[]
  phone: string
  place: string
  price: string
  originalPrice: string
  wage: [least: string, most: string]
}

const OPENING = /^(?:请(?!问)|麻烦|帮我|给我|替我|我想要?|我要|想要?|写|发布?|生成|一?[个条篇则]|帖子|动态|招聘(?=[，,：:])|[，,：:\s])+/
/** 水管电路 is no road: one goes there, or it has a number. */
const PLACE = /(?:^|[在到于去：:，,、\s])((?:(?:(?![在到于去])[一-龥]){1,10}?(?:大道|街道|社区|小区|广场|[区县]|\d+号|附近|门口|楼下|一带|(?<=[在到于去：:][一-龥]+)[镇街路巷村桥站])(?:\d+号)?)+)/
const PHONE = /(?<!\d)1[3-9]\d{9}(?!\d)/

const first = (text: string, ...patterns: RegExp[]) => patterns.map(pattern => pattern.exec(text)?.[1]).find(Boolean) ?? ''

export function readSaid(description: string): Said {
  const text = description.trim().replace(OPENING, '') || description.trim()
  const [, least = '', most = ''] = /(\d{2,6})\s*[元块]?\s*[-~—到至]\s*(\d{2,6})\s*[元块]?/.exec(text) ?? []
  return {
    text,
    clauses: text.split(/[，,。；;！!？?\n]+/).map(clause => clause.trim()).filter(Boolean),
    phone: PHONE.exec(text)?.[0] ?? '',
    place: first(text, PLACE),
    price: first(text, /(?:现价|现在|特价|只要|只卖|卖|售价)\s*(\d+(?:\.\d+)?)/, /(?<!原价\s*)(?<![\d.])(\d+(?:\.\d+)?)\s*[元块](?!\s*买)/),
    originalPrice: first(text, /原价\s*(\d+(?:\.\d+)?)/, /(\d+(?:\.\d+)?)\s*[元块]买/),
    wage: least ? [least, most] : [first(text, /(?:月薪|工资|薪资|底薪)\s*(\d{2,6})/, /(\d{3,6})\s*[元块]?(?:以上|起|一个?月|每月|\/月)/), ''],
  }
}
