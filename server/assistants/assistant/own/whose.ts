/** Whether somebody may speak of what they have or did themselves, or of what somebody else has. */
import { ne, sql } from 'drizzle-orm'
import { literally } from '../../../../src/shared/literally'
import { isCalledIn } from '../../../identity/accounts/called'
import { members } from '../../../identity/accounts/tables'
import { vocabulary } from '../../../tools/hearing/needs'
import { isPerson, personIn } from '../../../tools/hearing/words'
import type { Own } from './shops'

const KIN = '爱人|妈妈?|爸爸?|[爷奶]{2}|外[公婆]|儿子|女儿|姐姐?|妹妹?|哥哥?|弟弟?|朋友|同事|婆婆|邻居|闺蜜'
const THINGS = '余额|零钱|券|卡|订单|预约|积分|消费'
const WHEN = '最近|昨天|上[个周次]?[月周]?|这个?月|一共'
/** "我妈上个月花了多少", "小满的余额" */
const ANOTHERS = new RegExp(`(?:^|[ 查看下])(?![查看]|一下)(?:(?:我的?)?(${KIN}|会员\\d+)[^ 我的]{0,3}|([^ 我你您这那的还最]{2,6}?))(?:这个人)?(?:${WHEN})?(?:(?: ?的|还[有剩][^ 我]{0,4})(?:会员|储值|优惠)?(?:${THINGS})|[^ 我的]{0,8}(?:(?:买|(?<![点送束朵])花|订|约|领|消费)[了过]|在哪[^ ]{0,3}[买吃]))(?![^ ]*我)`)

/** What a shop took is for nobody else. */
const TAKINGS = /(?:[卖赚]|收)了多少|营业额|流水账?/

const PRIVATE = /订单|核销码|券|卡|余额|零钱|积分|消费|花了|去过|买过|预约/

/** "阿岚最近有哪些订单", "13800000002的订单", "别人的核销码"; 半夜饿了 is a name, too, and mostly none. */
function namesAnother({ store, member }: Own, words: string): boolean {
  if (words.replace('给我', '').includes('我') || !PRIVATE.test(words)) return false
  const phone = /(?<!\d)1\d{10}(?!\d)/.exec(words)?.[0]
  return /别人[的家]/.test(words) || phone !== undefined && phone !== member.phone
    || store.all(members, [isCalledIn(words), ne(members.id, member.id)]).some(({ nickname }) => new RegExp(`${literally(nickname)} ?(?:的|最近|有几|去过|花了|买)`).test(words))
}

export function isOfAnother(asker: Own, words: string): boolean {
  const { store, member } = asker
  if (namesAnother(asker, words)) return true
  if (TAKINGS.test(words) && !words.includes('我')) return true
  const [, kin, name] = ANOTHERS.exec(words) ?? []
  return kin !== undefined || name !== undefined && name !== member.nickname && (words.includes('这个人') || isPerson(name) || !vocabulary().get(name) && (personIn(name) === name || store.has(members, sql`${members.nickname} like ${`%${name}`}`)))
}
