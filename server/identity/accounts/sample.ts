import type { IdentityKind } from '../../../src/types/identity'
import { daysAgo } from '../../core/sample/dates'
import type { Store } from '../../core/store'
import { hashPassword } from './passwords'
import { employees, members, merchants, partners, staff } from './tables'

const samplePassword = 'vorlane123'
// Hashing is slow by design: once is enough for all of them.
const passwordHash = hashPassword(samplePassword)

/** One way in for each kind of person; a member comes through the simulated WeChat instead of a password. */
export const sampleAccounts: { kind: IdentityKind; name: string; login: string; password?: string }[] = [
  { kind: 'member', name: '小安', login: '13800000001' },
  { kind: 'merchant', name: '安家茶手作奶茶', login: 'anjiacha', password: samplePassword },
  { kind: 'merchant', name: '青禾生活杂货', login: 'qingheshop', password: samplePassword },
  { kind: 'merchant', name: '松竹推拿', login: 'songzhu', password: samplePassword },
  { kind: 'staff', name: '安家茶店员 小桃', login: '13800000003', password: samplePassword },
  { kind: 'partner', name: '咸宁合伙人 方远', login: '13800000004', password: samplePassword },
  { kind: 'employee', name: '合伙人员工 夏青', login: '13800000005', password: samplePassword },
]

const residents: [nickname: string, phone: string, avatar: number, joinedDaysAgo: number, place: [latitude: number, longitude: number]][] = [
  ['小安', '13800000001', 8, 210, [29.8531, 114.3220]],
  ['阿岚', '13800000002', 7, 800, [29.8534, 114.3226]],
  ['河边跑步的鱼', '13800000011', 4, 330, [29.8502, 114.3249]],
  ['老陈爱喝汤', '13800000012', 16, 515, [29.8617, 114.3170]],
  ['桂花糕不加糖', '13800000013', 1, 128, [29.8559, 114.3262]],
  ['书台街李姐', '13800000014', 2, 640, [29.8548, 114.3240]],
  ['半夜饿了', '13800000015', 12, 75, [29.8490, 114.3201]],
  ['珞喻路考研人', '13800000016', 3, 96, [30.5094, 114.3571]],
  ['方远', '13800000004', 10, 420, [29.8513, 114.3282]],
  ['夏青', '13800000005', 13, 180, [29.8520, 114.3275]],
  ['秦禾', '13800000006', 2, 560, [29.8561, 114.3203]],
]

export default function fill(store: Store) {
  residents.forEach(([nickname, phone, avatar, joinedDaysAgo, [latitude, longitude]], index) => store.add(members, {
    id: index + 1, nickname, phone, avatar: `/media/town/avatar-${avatar}.svg`, openid: `sample-${index + 1}`,
    inviterId: index > 4 ? 1 : undefined, invitedAt: index > 4 ? daysAgo(joinedDaysAgo) : undefined, lastPlace: { latitude, longitude }, createdAt: daysAgo(joinedDaysAgo),
  }))
  const account = (name: string, phone: string) => ({ name, phone, passwordHash, createdAt: daysAgo(180) })
  store.add(merchants, { ...account('阿岚', '13800000002'), username: 'anjiacha', shopId: 1, memberId: 2 })
  store.add(merchants, { ...account('秦禾', '13800000006'), username: 'qingheshop', shopId: 15, memberId: 11 })
  store.add(merchants, { ...account('宋竹', '13800000007'), username: 'songzhu', shopId: 25 })
  store.add(staff, { ...account('小桃', '13800000003'), shopId: 1, staffCode: 'BS_A1C0DE' })
  store.add(partners, { ...account('方远', '13800000004'), city: '咸宁市', companyName: '咸宁远行商务服务部', memberId: 9 })
  store.add(employees, { ...account('夏青', '13800000005'), partnerId: 1, position: '商户拓展', number: 'YX001', memberId: 10 })
}
