/** What no record of the shop can answer. It is said who knows it. */
import { answer } from '../assistant/answer'
import { districtOf } from '../assistant/asker'
import { newConversation } from '../assistant/conversations'
import { townOf } from '../assistant/find/town'
import { type Abilities, says } from './ability'
import { missing } from './missing'
import type { Question } from './question'

const MOST = 2

/** What the town has, the residents' assistant knows. */
function tellTown({ store, shop, words }: Question): string {
  const { latitude, longitude } = shop
  const place = latitude && longitude ? { latitude, longitude } : undefined
  const { shops = [], services = [] } = answer({ store, town: townOf(store), now: new Date(), place, district: districtOf(shop), offers: [] }, words, newConversation())
  const found = [
    ...shops.filter(({ id, phone }) => id !== shop.id && phone).map(({ name, phone, hours }) => `${name}（电话${phone}${hours ? `，${hours}` : ''}）`),
    ...services.map(({ title, contactName, contactPhone }) => `街坊${contactName}（${title}${contactPhone && `，电话${contactPhone}`}）`),
  ].slice(0, MOST)
  return found.length ? `可以找${found.join('，或者')}。` : '镇上登记的店里没有合适的。可以在社区发个帖子问问街坊。'
}

const whoKnows = says('这个我帮不上，店里的记录没有，我也不乱猜。可以在社区发个帖子问问街坊。', [
  [/骗|诈|验证码|中奖|点链接|保证金|先.{0,4}(?:垫|转)|扫他的码|真的假的|靠谱|自称/, '有人打电话自称客服要我报验证码', '多半是骗子：先别转钱，别点链接，也别报验证码。拿不准打96110；钱已经转了，马上打110。'],
  [/偷(?!学|懒)|跑单|没付钱|不付钱|顺走|假的?(?:一百|钱|币)|喝醉|喝多|特殊服务/, '员工偷吃怎么办', '这要找警察：打110。'],
  [/摔了|滑倒|砸了人|烫[到伤]|感冒(?!药)|[牙腰头]疼|血压|孕妇|看病|过敏/, '腰疼贴什么膏药', '身体的事我不敢乱说，问医生；急得很打120。'],
  [/天气|下雨|下雪|落雨|几度|冷不冷|寒潮|降温|温度|冰雹|雾/, '今天天气怎么样', '天气我看不到，手机自带的天气里有。要按平时的客流备货，可以问我“明天要备多少”。'],
  [/工[资钱伤]|加班|社保|养老|失业金|辞|试用期|暑假工|劳动|买保险/, '员工要涨工资', '工资、用工和社保的规矩，打12333问。'],
  [/房租|房东|租金|押金|合同|律师|法院|告他|借条|撤股|散伙|合伙人|不还|欠我/, '房租涨了怎么办', '这要问懂法的人：打12348，有律师解答，不收钱。'],
  [/健康证|许可证|执照|什么证|要不要证|办.{0,4}证|专卖证|资质|税|抽检|检查|罚|城管|摆摊|消防|油烟|噪音|补贴|修路|拆迁|投诉/, '消防检查要准备什么', '这归政府部门管：打12345，会告诉你找哪一个。'],
  [/(?:别的|别家|同行).{0,8}(?:多少钱|几多钱|什么价|卖多少)|多少钱一斤|行情|流行|进货|批发|供[货应]/, '供应商电话', '别家的价钱、行情和供货商我都看不到。你自己店里哪样卖得好，可以问我。'],
])

/** Heard so that they aren't taken for something else: to these they say that they can't, and where else to ask. */
export const outside = {
  townService: { answer: tellTown },
  outside: whoKnows,
  ...missing,
} satisfies Abilities
