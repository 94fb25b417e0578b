/** Who works for the shop, and whom they and other shops brought. */
import { literally } from '../../../../src/shared/literally'
import { statusOf } from '../../../back-office/reports/state'
import { type Report, reports } from '../../../back-office/reports/tables'
import { shops, technicians } from '../../../catalog/shops/tables'
import { type Staff, staff as records } from '../../../identity/accounts/tables'
import { promotions } from '../../../loyalty/invites/tables'
import { writeOffs } from '../../../sales/write-offs/tables'
import { namedIn } from '../../records/named'
import { source } from '../../records/source'
import type { Trait } from '../../records/table'
import type { When } from '../../records/when'
import { during, type Whose } from './whose'

/** "小满怎么没来" asks for no account. */
const ACCOUNT = /登|码|账号|扫|核销|报单|拉|推广|用不/

export function staff({ store, shop: { id: shopId } }: Whose, question: string) {
  const all = store.all(records, { shopId })
  const brought = (when?: When) => ({ id }: Staff) => store.count(promotions, [{ staffId: id, isNew: true }, during(promotions.at, when)])
  // "今天核销了几单" asks for all of them, whoever did it.
  const byStaff = new RegExp(`(?<=(?:${['谁', '哪个', '员工', '店员', ...all.map(({ name }) => literally(name))].join('|')})[^，]*)核销`)
  const chosen = store.all(technicians, { shopId }).map(({ name }) => name)
  return source<Staff>('staff', {
    meaning: chosen.length ? `这里只有用账号的员工，客人预约时能选的师傅是${chosen.join('、')}。` : undefined,
    called: '员工', unit: '位个',
    said: /员工|店员|伙计|服务员|帮手|人/,
    rows: () => all.filter(({ removedAt }) => !removedAt),
    call: ({ name }) => name,
    named: text => namedIn(text, all, ({ name }) => name),
    traits: [
      ...all.flatMap(({ position }): Trait<Staff>[] => position ? [{ said: new RegExp(literally(position)), called: position, isName: true, is: one => one.position === position }] : []),
      {
        said: /在不在(?:职|店)|还在(?:·*店里?)?[^，]{0,2}(?:上班|做|干|职)?|在职|离职|走了|不干|不做/,
        called: '还在上班，账号启用着', not: '不在了，账号已经停用',
        is: ({ active, removedAt }) => active && !removedAt,
      },
      { said: /能[^，]{0,3}登录?|登[得不]|停[了用]|启用|账号/, called: '能登录', not: '不能登录，账号停用了', is: ({ active, removedAt }) => active && !removedAt },
    ],
    values: [
      { said: /[拉带招推]|新?会员/, called: '拉了', unit: '个位人', most: '拉的人最多', least: '拉的人最少', during: brought, tell: count => `${count}位新会员` },
      { said: /扫/, called: '扫码', unit: '次', most: '扫码最多', least: '扫码最少', isTotal: true, of: ({ scans }) => scans },
      {
        said: byStaff,
        called: '核销了', unit: '单次笔', most: '核销最多', least: '核销最少', note: '用商户账号核销的，不算在员工名下。',
        during: when => ({ id }) => store.count(writeOffs, [{ staffId: id }, during(writeOffs.at, when)]),
      },
    ],
    facts: [{ said: /电话|手机|号码|联系/, of: ({ phone }) => `电话${phone}` }],
    off: ({ active, removedAt }) => !ACCOUNT.test(question) || active && !removedAt
      ? undefined
      : removedAt ? '的账号删掉了，要重新添加。在商户中心点“员工推广”' : '的账号停用了。在商户中心点“员工推广”，找到他点“启用”',
  })
}

/** By the numbers that pages have for them, too. */
const came = ['等你确认', '到店了', '没来', '过期了']

/** Customers whom other shops of the town sent. */
export function referrals({ store, shop: { id: shopId } }: Whose) {
  const all = () => store.all(reports, { shopId }, { order: '-createdAt' })
  const senders = () => store.all(shops, { id: [...new Set(all().flatMap(({ fromShopId }) => fromShopId ?? []))] })
  return source<Report>('referrals', {
    called: '联盟介绍来的客人', unit: '位个单笔', said: /联盟|报单|(?:别|其他|隔壁|兄弟|合作)[^，]{0,3}店|介绍|推荐|客人|[的了]?店|来/, at: ({ createdAt }) => createdAt,
    rows: when => store.all(reports, [{ shopId }, during(reports.createdAt, when)], { order: '-createdAt' }),
    named: text => namedIn(text, senders(), ({ name }) => name).map(({ rows: [{ id, name }], ...one }) => ({
      ...one,
      name,
      rows: all().filter(({ fromShopId }) => fromShopId === id),
    })),
    call: report => `${report.customerName || '一位客人'}（${store.find(shops, report.fromShopId ?? undefined)?.name ?? '合伙人'}介绍，${came[statusOf(report)]}）`,
    traits: [
      { said: /(?:等|要|待)[^，]{0,5}(?:确认|处理)/, called: '等你确认', is: report => statusOf(report) === 0 },
      { said: /过期/, called: '过期', is: report => statusOf(report) === 3 },
      { said: /[没未][^，]{0,4}(?:确认|处理)/, called: '确认过', not: '等你确认', is: report => statusOf(report) !== 0, can: report => statusOf(report) !== 3 },
      { said: /到店|真正?来|来了|确认/, called: '到店了', is: ({ state }) => state === 'confirmed' },
      { said: /没来/, called: '可能来', not: '没来', is: ({ state }) => state !== 'rejected', can: ({ state }) => state !== 'confirmed' },
    ],
    values: [{ said: /花|消费|付|生意/, called: '花了', unit: '元块', most: '花得最多', least: '花得最少', of: ({ actual }) => actual ?? 0 }],
    parts: [{ said: /哪[家个]店/, of: ({ fromShopId }) => store.find(shops, fromShopId ?? undefined)?.name ?? '合伙人' }],
  })
}

/** And whom this shop sent to others. */
export function sentOut({ store, shop: { id: fromShopId } }: Whose) {
  const workers = store.all(records, { shopId: fromShopId })
  const shopOf = ({ shopId }: Report) => store.find(shops, shopId)?.name ?? '别家'
  return source<Report>('sentOut', {
    called: '介绍到别家的客人', unit: '位个单笔', said: /(?:介绍|推荐|送|报)(?:出去|[到给去](?:了)?(?:别|其他|隔壁)[^，]{0,3})|(?:我们|店员|员工)[^，]{0,6}(?:介绍|推荐|报单)|客人/, at: ({ createdAt }) => createdAt,
    rows: when => store.all(reports, [{ fromShopId }, during(reports.createdAt, when)], { order: '-createdAt' }),
    named: text => namedIn(text, workers, ({ name }) => name).map(({ rows: [{ id, name }], ...one }) => ({
      ...one,
      name,
      rows: store.all(reports, { fromShopId, reporterKind: 'staff', reporterId: id }, { order: '-createdAt' }),
    })),
    call: report => `${report.customerName || '一位客人'}（去${shopOf(report)}，${came[statusOf(report)].replace('你', '他们')}）`,
    traits: [{ said: /到店|来了|确认|成/, called: '到店', is: ({ state }) => state === 'confirmed' }], parts: [{ said: /哪[家个]店/, of: shopOf }],
  })
}

/** Whom customers may choose when they book. */
export const masters = ({ store, shop: { id: shopId } }: Whose) => source('masters', {
  called: '客人能选的师傅', unit: '位个', said: /师傅|技师/, never: /[约接做收卖]/, rows: () => store.all(technicians, { shopId }), call: ({ name }: { name: string; description: string }) => name,
  named: text => namedIn(text, store.all(technicians, { shopId }), ({ name }) => name),
  facts: [{ said: /不一样|不同|区别|特点|擅长|手艺|手法|手[轻重]|怎么样|介绍/, of: ({ description }) => description ? `：${description}` : '没有写介绍' }],
})
