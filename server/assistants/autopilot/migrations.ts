import { sql } from 'drizzle-orm'
import type { Store } from '../../core/store'
import { kinds, whyUnsound } from './rules'
import { aiLetters, cruiseRules, type Parameters, type RuleKind } from './tables'

/** What they said at first, which only fitted who sells food or has a counter. */
const before: Partial<Record<RuleKind, Parameters>> = {
  new_customer: { content: '谢谢您成为本店会员。有想吃的、想问的，直接在这里告诉我们。' },
  lost_warning: { title: '想请您再来坐坐', content: '半年没见了，我们换了新菜单，这张券请收下。' },
  festival: { content: '祝您和家人节日快乐，小店照常开门，欢迎来坐。' },
}

export default {
  /** A merchant's own words stay. */
  'letters that fit every trade': (store: Store) => {
    for (const { id, kind, action = {} } of store.all(cruiseRules, { kind: Object.keys(before) as RuleKind[] })) {
      const now = Object.entries(action).map(([name, value]) => [name, value === before[kind]?.[name] ? kinds[kind].action[name] : value])
      store.change(cruiseRules, id, { action: Object.fromEntries(now) })
    }
  },
  'rules take off less than their threshold': (store: Store) => {
    for (const { id, action = {} } of store.all(cruiseRules)) {
      if (whyUnsound(action)) store.change(cruiseRules, id, { action: { ...action, min_amount: Math.floor(Number(action.coupon_amount)) + 1 } })
    }
  },
  /** Who was thanked twice already has one letter of each name. */
  'a rule with another number thanks nobody twice': (store: Store) => {
    store.db.run(sql`update or ignore ${aiLetters} set occasion = 'comes often' where occasion like 'visit %'`)
    store.db.run(sql`update or ignore ${aiLetters} set occasion = 'spent much' where occasion like 'spent %'`)
  },
}
