/** Who works for the shop, and whom each of them brought. */
import { figuresOf } from '../../../back-office/staff/figures'
import { staff as table } from '../../../identity/accounts/tables'
import { type Promotion, promotions } from '../../../loyalty/invites/tables'
import { during, type Records } from '../ability'
import type { Asked } from '../question'
import { type Rows, tellRows } from './rows'

/**
 * Answers questions about the people who work for the shop, above all how many new members each
 * has brought. tellStaff loads the team with its totals, highest first, and the later answers rely
 * on that order. Those totals are fetched without a period, so a question about bringing that
 * names days or hours goes to tellRows with this table instead.
 */
const brought: Rows<Promotion> = {
  unit: '位', what: '员工带来的新会员', did: '带来新会员', usual: '开店以来', at: ({ at }) => at,
  // The staff id goes along with the name, so several people who can no longer be found share a
  // label but are counted apart.
  all: ({ store, shop }, days) => store.all(promotions, [{ shopId: shop.id, isNew: true }, during(promotions.at, days)], { order: '-at' }), who: ({ staffId: id }, { store }) => ({ id, name: store.find(table, id)?.name ?? '离职的员工' }),
}

const MOST = 3
const BRINGS = /[带拉推]/
const UNKNOWN = '卖了多少、上了几天班，App里不记。'

function tellStaff(asked: Asked): string {
  const { store, shop, worker, said: { about, days, hours, wants } } = asked
  // Those with a removal date are left out. The map makes new objects, so the added total doesn't
  // touch the stored rows.
  const team = store.all(table, { shopId: shop.id, removedAt: null }).map(person => ({ ...person, brought: figuresOf(store, person).new_member_count })).sort((a, b) => b.brought - a.brought)
  if (!team.length) return '还没有登记员工。排班和各人卖了多少也没有记录。'
  const isCounted = days.length > 0 || hours !== undefined
  const one = team.find(({ name }) => name === worker)
  if (one && /电话|号码|手机|联系/.test(about)) return `${one.name}的电话是${one.phone}。`
  // For one person the rows are filtered by staff id, not by name. Where names are asked for
  // without most or least, 少 or 差 means the least and anything else the most.
  if (BRINGS.test(about) && isCounted) return tellRows({ ...brought, what: one ? `${one.name}带来的新会员` : brought.what, all: (asked, span) => brought.all(asked, span).filter(({ staffId }) => !one || staffId === one.id) }, asked.but({ wants: { ...wants, best: wants.best ?? (wants.names ? /少|差/.test(about) ? 'least' : 'most' : undefined) } }))
  if (one) return `${one.name}带来${one.brought}位新会员。${BRINGS.test(about) ? '' : UNKNOWN}`
  if (/几个|多少|有谁|都叫|有哪些/.test(about) && /店员|员工/.test(about) && !BRINGS.test(about)) return `登记了${team.length}位员工：${team.map(({ name }) => name).join('、')}。`
  const unknown = BRINGS.test(about) ? '' : UNKNOWN
  if (!wants.names) return `登记了${team.length}位员工：${team.map(({ name, brought }) => `${name}（带来${brought}位新会员）`).join('、')}。排班和各人卖了多少没有记录。`
  const [first, ...others] = team.slice(0, MOST).map(({ name, brought }) => `${name}（${brought}位）`)
  // The team is sorted, so a zero at its head means that nobody has brought anyone, and no ranking
  // is told.
  return team[0].brought ? `带来新会员最多的是${first}${others.length ? `，后面是${others.join('、')}` : ''}。${unknown}` : `还没有员工带来新会员。${unknown}`
}

export const team = { staff: { answer: tellStaff } } satisfies Records
