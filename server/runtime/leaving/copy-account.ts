/** All that the town knows of a resident, as one page that any phone or computer opens, with their pictures in it. */
import { basename } from 'node:path'
import { getTableColumns, getTableName, sql } from 'drizzle-orm'
import type { SQLiteTable } from 'drizzle-orm/sqlite-core'
import { yuanWords } from '../../billing/money/amounts'
import { products } from '../../catalog/products/tables'
import { shops } from '../../catalog/shops/tables'
import type { Backend } from '../../core/call'
import { choiceOf } from '../../core/choices'
import type { Store, Where } from '../../core/store'
import { timeText } from '../../core/town-time'
import type { Member } from '../../identity/accounts/tables'
import { tagDefs } from '../../loyalty/member-tags/tables'
import { posts } from '../../messaging/community/tables'
import { conversations, messages } from '../../messaging/messages/tables'
import { coupons } from '../../promotion/coupons/tables'
import type { OrderLine } from '../../sales/orders/tables'
import { ordersOf } from './held'

type Row = Record<string, unknown>

/** Whatever else has their number stands after these, under its own name. */
const titles: Record<string, string> = {
  members: '账号', orders: '订单', payments: '付款', moves: '零钱', claims: '券和红包', cards: '会员卡', cardMoves: '会员卡的使用和充值', visits: '到店', shopMembers: '加入的会员',
  memberTags: '商家记下的标签', relations: '关注、点赞和分享的商家', productLikes: '喜欢的商品', cartLines: '购物车', reviews: '评价', posts: '帖子', services: '便民服务', comments: '评论', likes: '点赞',
  messages: '和商家的聊天', notices: '收到的通知', entryApplications: '入驻申请', partnerApplications: '合伙人申请', signatures: '签过的合同', consents: '同意过的协议',
  freezes: '冻结', appeals: '申诉', uploads: '上传的图片',
}
/** They follow from the others, or are only numbers. */
const derived = ['conversations', 'footprints', 'packets', 'welcomed', 'picks', 'cardOrders', 'promotions', 'writeOffs', 'briefings', 'aiLetters', 'merchants', 'staff', 'partners', 'employees', 'paymentApplications']

const money = (fen: unknown) => `¥${yuanWords(Number(fen))}`
const plain = (value: unknown) => String(value)
const time = (at: unknown) => timeText(String(at))
const words: Record<string, string> = {
  follow: '关注', like: '点赞', share: '分享', member: '我', shop: '商家', booked: '未完成', done: '已完成', cancelled: '已取消', success: '已付', pending: '未付', fail: '未付',
  sale: '买卡', recharge: '充值', use: '使用',
}
const place = (at: unknown) => { const { latitude, longitude } = at as { latitude: number; longitude: number }; return `${latitude}, ${longitude}` }

/** What is told of a row, in this order; codes and counters are left out. */
const fields: Record<string, [label: string, show: (value: unknown, store: Store) => string]> = {
  at: ['时间', time], createdAt: ['时间', time], claimedAt: ['领取时间', time], joinedAt: ['加入时间', time], day: ['日期', plain], time: ['钟点', plain],
  shopId: ['商家', (id, store) => store.find(shops, Number(id))?.name ?? ''], productId: ['商品', (id, store) => store.find(products, Number(id))?.name ?? ''],
  couponId: ['券', (id, store) => store.find(coupons, Number(id))?.title ?? ''], postId: ['帖子', (id, store) => store.find(posts, Number(id))?.title ?? ''],
  tagId: ['标签', (id, store) => store.find(tagDefs, Number(id))?.name ?? ''], from: ['谁写的', value => words[String(value)]],
  nickname: ['昵称', plain], name: ['名称', plain], phone: ['手机号', plain], birthday: ['生日', plain], address: ['地址', plain], place: ['位置', place], lastPlace: ['最近的位置', place],
  number: ['编号', plain], code: ['券码', plain], lines: ['内容', lines => (lines as OrderLine[]).map(({ name, quantity }) => `${name}×${quantity}`).join('、')],
  title: ['标题', plain], content: ['内容', plain], text: ['内容', plain], description: ['说明', plain], note: ['说明', plain], remark: ['备注', plain], reason: ['原因', plain], score: ['评分', plain],
  contactName: ['联系人', plain], contactPhone: ['联系电话', plain], legalName: ['姓名', plain], companyName: ['公司', plain], companyAddress: ['公司地址', plain], partyName: ['签约人', plain],
  total: ['总价', money], amount: ['金额', money], discount: ['优惠', money], fromBalance: ['零钱抵扣', money], paid: ['实付', money], balance: ['余额', money], spent: ['消费', money],
  quantity: ['数量', plain], usesLeft: ['剩余次数', plain], type: ['类型', value => typeof value === 'string' ? value : ''], version: ['版本', plain],
  kind: ['类型', value => words[String(value)] ?? ''], state: ['状态', value => words[String(value)] ?? ''],
  usedAt: ['使用时间', time], paidAt: ['付款时间', time], doneAt: ['完成时间', time], validUntil: ['有效期至', time], expiresAt: ['有效期至', time], leftAt: ['退出时间', time],
}

const safe = (text: string) => text.replace(/[&<>"]/g, sign => `&#${sign.charCodeAt(0)};`)

function rowsOf(store: Store, table: SQLiteTable, id: Member['id']): Row[] {
  const name = getTableName(table)
  const where = {
    members: { id }, orders: ordersOf(store, id), moves: { purse: 'member', ownerId: id }, uploads: { ownerKind: 'member', ownerId: id },
    messages: sql`${messages.conversationId} in (select ${conversations.id} from ${conversations} where ${conversations.memberId} = ${id})`,
  }[name] ?? ('memberId' in getTableColumns(table) ? { memberId: id } : undefined)
  return where && !derived.includes(name) ? store.all(table, where as Where<SQLiteTable>) as Row[] : []
}

/** Their own, which the page carries: who has left could open no address here. */
async function pictureOf({ uploads: files }: Backend, path: string): Promise<string> {
  const file = path.startsWith('/media/uploads/') ? await files.read(basename(path)) : undefined
  return file ? `<img src="data:${file.type};base64,${Buffer.from(file.body).toString('base64')}">` : ''
}

async function told(backend: Backend, row: Row): Promise<string> {
  const lines = Object.entries(fields).flatMap(([name, [label, show]]) => {
    const text = row[name] === undefined || row[name] === '' ? '' : show(row[name], backend.store)
    return text ? `${label}：${safe(text)}` : []
  })
  const pictures = await Promise.all([row.avatar, row.path, ...row.pictures as string[] | undefined ?? []].filter(path => typeof path === 'string').map(path => pictureOf(backend, path)))
  return `<li>${lines.join('<br>')}${pictures.join('')}`
}

export async function copyOfAccount(backend: Backend, { id, nickname }: Member): Promise<string> {
  const { store } = backend
  const inOrder = [...store.tables].sort((a, b) => placeOf(a) - placeOf(b))
  const parts: string[] = []
  for (const table of inOrder) {
    const rows = rowsOf(store, table, id)
    const name = getTableName(table)
    if (!rows.length) continue
    const items = []
    for (const row of rows) items.push(await told(backend, row))
    parts.push(`<h2>${choiceOf(titles, name) ?? name}（${rows.length}）</h2><ul>${items.join('')}</ul>`)
  }
  return `<!doctype html><html lang="zh"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>${safe(nickname)}的个人信息</title>
<style>body{font:16px/1.6 sans-serif;max-width:40em;margin:auto;padding:1em}li{margin:1em 0;overflow-wrap:anywhere}img{display:block;max-width:100%}</style>
<h1>${safe(nickname)}的个人信息</h1><p>${timeText(new Date())}</p>${parts.join('\n')}</html>`
}

const placeOf = (table: SQLiteTable) => Object.keys(titles).indexOf(getTableName(table)) + 1 || 1000
