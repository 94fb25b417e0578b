/** Whether somebody speaks of what they have or did themselves, and how it stands, or of how something is done. */
import { sql } from 'drizzle-orm'
import { members } from '../../../identity/accounts/tables'
import { vocabulary } from '../../../tools/hearing/needs'
import type { Own } from './shops'

const any = (all: RegExp[]) => new RegExp(all.map(({ source }) => source).join('|'))

/** 奶茶券, but no 优惠券 or 一张券. */
const CALLED_COUPON = /[^ 的张个些领用优惠代金有把和多少几张]{2}券/
const DID = '花买付吃喝去做约订写发领用充打评论价夸关剪洗说聊拉带邀捡卖贴挂登'

const THEIRS = any([
  // "那张券", "哪条帖子", "那笔"
  /[那这]张[^ ]*券/, /[那这哪]条[^ ]*(?:帖|评价)/, /那个帖/, /那[次回笔]/, new RegExp(`${CALLED_COUPON.source}(?!.*(?:有没有|哪[里家个]))`),
  // "我的…", "我上次…", "我订单", "我加入的"
  /我(?:的|有|那|这张|上[次回])/, /我[^ ]{0,6}(?:帖|券|卡|预约|订单|评价|积分|余额|加入|入会|关注|绑|注册)/,
  // "我在那家店吃了", but not "我想吃了再走"
  new RegExp(`我[^ ]{0,10}(?<![能以想要])[${DID}]到?[了过的得钱]`), new RegExp(`·[^ ]{0,12}[花买付吃喝去做约订用充刷](?:[了过得]|钱[了没]|的(?! |$|店|地方))`),
  // "我约人爬山那条", "取消的那个理发", "推拿卡里"
  /我[^ ]{1,8}那[条张个笔单次]/, /取消[了过]?的/, /[^ 办买充卖有]{2}卡(?:里|还|卡号|号是|[^ ]{0,4}(?:到期|过期)|[^ ]{0,3}[多少]了)/,
  /上一?[次回]/, /最近一[次回笔]/, /[花付充][了过](?:多少|几)/, /还[要差][^ ]{0,3}(?:多少|几)分/,
  // "约的保洁", "阿姨几点到", "填的地址", "卡是哪天办的"
  /[预接][约下][的来]/, /(?:阿姨|师傅)[^ ]{0,4}(?:哪一?天|几点|什么时候)(?:来|到)/, /[填留]的/, /卡[^ ]*[买办]的/,
  // "回我了没", "有新通知吗", "给我发了什么"
  /[回找][^ ]{0,2}我/, /有[^ ]*(?:通知|消息)/, /消息[^ ]*说/, /[给跟和]我[^ ]{0,4}[发回送说聊讲][了过的]/, /我是?(?:哪一?天|什么时候|几号)/, /谁[^ ]{0,4}(?:推荐|邀请|介绍|拉)[^ ]{0,2}我/,
])

const WAYS = any([
  // "怎么充值", but not "怎么没了", "怎么少了"
  /怎么(?!没|只|才|来的|回的|回事|样了|[变]?[多少]了|[^ ]*(?:看不|没|不见))/, /如何|凭什么|干嘛|能不能|可不可以|可以|会不会|要不要|为什么(?![^ ]*(?:没通过|看不))|[想让]/, /[能会要得][^ ]*[吗不没](?= |$)/,
  // "在哪里写评价", but not "在哪里买的"
  /哪里(?:能|可以|去)?[看找点写发改换加设关开充办领查删填退](?![了过的到])/,
  // "要付吗", "送到没", "能抵多少", "够买两杯吗", "坏了", "有什么用"
  /要付|到哪[了里]|送到|到了[吗没]|还没[到送来好]|没[到收][账到]|有[什啥]么?用|能抵|钱[^ ]*还能[^ ]几|够[^ ]*[买做吃喝换付洗剪]|[退丢坏]/,
])

/** One of theirs that they point to stands one way or another: "那张券还能用吗". */
const POINTED = any([/[那这][张个笔条次]/, CALLED_COUPON])

export const speaksOfTheirs = (about: string): boolean => THEIRS.test(about)
export const asksForAWay = (words: string): boolean => WAYS.test(words)
export const pointsAtOne = (words: string): boolean => POINTED.test(words)

const KIN = '爱人|妈妈?|爸爸?|[爷奶]{2}|外[公婆]|儿子|女儿|姐姐?|妹妹?|哥哥?|弟弟?|朋友|同事|婆婆|邻居|闺蜜'
const THINGS = '余额|零钱|券|卡|订单|预约|积分|消费'
const WHEN = '最近|昨天|上[个周次]?[月周]?|这个?月|一共'
/** "我妈上个月花了多少", "小满的余额" */
const ANOTHERS = new RegExp(`(?:^|[ 查看])(?:(?:我的?)?(${KIN})[^ 我的]{0,3}|([^ 我你您这那的]{2,6}))(?:${WHEN})?(?:的(?:会员|储值|优惠)?(?:${THINGS})|[^ 我的]{0,8}(?:买|花|订|约|领|消费)[了过])(?![^ ]*我)`)

export function isOfAnother({ store, member }: Own, words: string): boolean {
  const [, kin, name] = ANOTHERS.exec(words) ?? []
  return kin !== undefined || name !== undefined && name !== member.nickname && !vocabulary().get(name) && store.has(members, sql`${members.nickname} like ${`%${name}`}`)
}
