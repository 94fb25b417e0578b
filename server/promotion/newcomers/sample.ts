import type { Store } from '../../core/store'
import { welcomes } from './tables'

/** The shops whose merchants one can log in as greet their new members; the first also with money from its red packets. */
export default function fill(store: Store) {
  store.add(welcomes, { shopId: 1, enabled: true, title: '新会员见面礼', value: 300, minSpend: 1000, balance: 100 })
  store.add(welcomes, { shopId: 25, enabled: true, title: '首次推拿立减', value: 2000, minSpend: 10000, text: '首次到店即可使用' })
}
