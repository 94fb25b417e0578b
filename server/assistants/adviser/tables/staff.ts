/** Who works for the shop, and whom they and other shops brought. */
import { type Report, reports } from '../../../back-office/reports/tables'
import { shops } from '../../../catalog/shops/tables'
import { type Staff, staff as records } from '../../../identity/accounts/tables'
import { promotions } from '../../../loyalty/invites/tables'
import { source } from '../../records/answer'
import { namedIn } from '../../records/named'
import type { When } from '../../records/when'
import { during, type Whose } from './whose'

export function staff({ store, shop: { id: shopId } }: Whose) {
  const all = store.all(records, { shopId })
  const brought = (when?: When) => ({ id }: Staff) => store.count(promotions, [{ staffId: id, isNew: true }, during(promotions.at, when)])
  return source<Staff>('staff', {
    called: '员工', unit: '位个', said: /员工|店员|伙计|服务员|帮手|人/, rows: () => all.filter(({ removedAt }) => !removedAt), call: ({ name }) => name, named: text => namedIn(text, all, ({ name }) => name),
    traits: [
      { said: /在不在(?:职|店)|还在(?:·*店里?)?[^，]{0,2}(?:上班|做|干|职)?|在职|离职|走了|不干|不做/, called: '还在上班，账号启用着', not: '不在了，账号已经停用', is: ({ active, removedAt }) => active && !removedAt },
      { said: /能[^，]{0,3}登录?|登[得不]|停[了用]|启用|账号/, called: '能登录', not: '不能登录，账号停用了', is: ({ active, removedAt }) => active && !removedAt },
    ],
    values: [
      { said: /[拉带招推]|新?会员/, called: '拉了', unit: '个位人', most: '拉的人最多', least: '拉的人最少', during: brought, tell: count => `${count}位新会员` },
      { said: /扫/, called: '扫码', unit: '次', most: '扫码最多', least: '扫码最少', isTotal: true, of: ({ scans }) => scans },
    ],
    facts: [{ said: /电话|手机|号码|联系/, of: ({ phone }) => `电话${phone}` }],
  })
}

const came: Record<Report['state'], string> = { confirmed: '到店了', open: '还没确认', rejected: '没来' }

/** Customers whom other shops of the town sent. */
export function referrals({ store, shop: { id: shopId } }: Whose) {
  return source<Report>('referrals', {
    called: '联盟介绍来的客人', unit: '位个', said: /联盟|报单|(?:别|其他|隔壁|兄弟|合作)[^，]{0,3}店|介绍|推荐|客人|[的了]?店|来/, at: ({ createdAt }) => createdAt,
    rows: when => store.all(reports, [{ shopId }, during(reports.createdAt, when)], { order: '-createdAt' }),
    call: ({ customerName, fromShopId, state }) => `${customerName || '一位客人'}（${store.find(shops, fromShopId ?? undefined)?.name ?? '合伙人'}介绍，${came[state]}）`,
    traits: [{ said: /到店|真正?来|来了|确认/, called: '确认到店', is: ({ state }) => state === 'confirmed' }, { said: /没来/, called: '到店', is: ({ state }) => state !== 'rejected' }],
    values: [{ said: /花|消费|付|生意/, called: '花了', unit: '元块', most: '花得最多', least: '花得最少', of: ({ actual }) => actual ?? 0 }],
    parts: [{ said: /哪[家个]店/, of: ({ fromShopId }) => store.find(shops, fromShopId ?? undefined)?.name ?? '合伙人' }],
  })
}
