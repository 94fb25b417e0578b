/** Something went wrong with what a resident bought, or they left something behind: what to do, and whom to call. */
import { inYuan } from '../../../billing/money/amounts'
import { type Shop, shops } from '../../../catalog/shops/tables'
import { dayAfter, dayOf } from '../../../core/town-time'
import { reviews } from '../../../messaging/reviews/tables'
import { footprints } from '../../../sales/footprints/tables'
import { payments } from '../../../sales/payments/tables'
import { type Question, type Rather, ratherIn, told } from '../abilities/ability'
import type { Answer } from '../answer'
import { linesOf } from '../find/lines'
import { myFootprints, myOrders, myPayments, myProfile } from '../tell/pages'
import { asks, opens } from '../tell/suggestions'
import type { Asked } from './asked'
import { callShops, type Own, reach, shopCalled } from './shops'

const TWICE = /扣了?.{0,4}[两2]|(?<!点了)[两2][次遍回笔道]|重复[扣付收]|付重|多刷|又扣|成两道|又从/

export const troubles: Rather[] = [
  [/券[^ ]*(?:还给|退回|退给|还能用|还有吗|回来)/, '券用掉了又退货，券还给不给我', '用掉的券退不回来：退款按你实付的退，肯不肯补一张，问店家。'],
  [/转错|付错|付给隔壁|给错钱/, '付错钱了怎么办', '马上联系收到钱的人，把付款记录给他看，请他退回来；他不肯退，可以打 110 请民警帮忙联系。', myPayments],
  [TWICE, '刚才付款扣了我两次钱', '“交易记录”里有两笔“已完成”，就截图给店家，让他退一笔；只有一笔的，去微信账单里看另一笔是谁收的，再找他退。', myPayments],
  [/便宜[了六]?|降价|降了|差价|买贵|原价|打[八九]|几折|八八折|九折|多收|多算|多扣|少找|退.{0,4}(?<!多)少|对不上/, '找钱少找了我五块', '拿小票、菜单和付款记录找店家对，算错了、折扣没打，让他退差价；买完才降价的，退不退由他定。'],
  [/退[^ ]{0,6}(?:多久|几天|什么时候|几时|到账|到帐|没到|去哪|到哪|影子|了没|没有|还没)|还(?:没|不)退|推款|已退款/, '退款三天了还没到账', '店家点了退款，钱会回到你付款时用的地方：微信零钱一般当天到，银行卡要一到三个工作日。过了还没到，问店家退了没有、退在哪一笔，再看微信账单。', myPayments],
  [/没弹|没跳|再付一次|没下成|没有?成功|没有?订单|没单|没生成|没有?生成|没到账|没收到钱|没买东西|没有?买|扣了我?(?:钱|我)|转圈/, '钱扣了没到账', '先看“交易记录”：“已完成”就是店家收到了，拿给他看；“待支付”就是没付成，微信真扣了的，把账单截图给店家查。不认得的一笔，在微信账单里点开，能看到是谁收的。', myPayments],
  [/自动续费|每个?月扣|会员.*还扣|会员费|被扣了/, '退了会员,为什么还扣我这个月的钱', '这里不会自动扣钱：在微信“我”→“服务”→“钱包”→“支付设置”→“自动续费”里能看到是谁扣的，也能关掉。'],
  [/定金|押金|订金/, '人不舒服去不了了,预约的定金退不退', '定金、押金退不退，看当初怎么说好的：店家做不了，就该退给你；是你不去了，和他商量，早说好说话。收据和聊天留好，说不通打 12315。'],
  [/卡.*退|退.*卡|储值|充的钱|充错|没用完|团购|套餐|券|剩下的/, '充的钱想退', '没用完的能不能退、退多少，由店家定：带着付款记录和他商量，赠送的那部分一般不退。不让退又说不出道理，打 12315。'],
  [/磕|碰坏|打碎|打破|摔坏|弄坏|敲裂|短路|剪坏衣|刮花|掉色|缩水|染成|洗坏|弄脏|毯/, '搬家东西弄坏了赔不赔', '先拍照，别急着收拾，当面或打电话和店家说清楚是谁弄的、值多少钱，把买的记录找出来，让他修或者赔。说不通打 12315。'],
  [/骑手|小哥|运费|配送/, '汤洒了是赔客人还是骑手赔', '是店家叫来送的，找店家就行：东西的问题让他补送或退钱，运费谁出也和他说好。'],
  [/剪|烫|染|按完|做完|打扫|修好|修完|又坏|又漏|又不转|返工|重新(?:剪|做|来|弄)|没修|不干净|装歪|头发|睫毛|指甲/, '修完又坏了找谁', '没做好的，让店家免费返工：拍张照片，尽快打电话约时间，越早越好说。他不肯，再谈退钱，说不通打 12315。'],
  [/大了|小了|小了?一码|尺码|换[大小一个]|换码|能换|想换|换货|不合适|颜色|不想要|不喜欢|吊牌|后悔/, '衣服不合适能换吗', '能不能换、几天内能换，先问店家：吊牌和包装留着，别穿、别洗，带上付款记录。'],
  [/退[款钱货掉订了吗]|怎么退|要退|能退|申请|还我钱|赔我/, '东西坏了能退吗', 'App里没有退款的按钮，要店家来退：打电话说清楚是哪一单、为什么。他不肯又说不出道理，打 12315。'],
]
const USUAL = '拍张照片，东西先别扔，马上打电话给店家，让他补送、换一份或者退钱；说不通打 12315。'

/** Where they were last: it is mostly about that. */
const lastShops = ({ store, member }: Own, count: number) =>
  store.all(footprints, { memberId: member.id }, { order: '-lastAt', limit: count }).flatMap(({ shopId, lastAt }) => {
    const shop = store.find(shops, shopId)
    return shop ? [{ shop, day: dayOf(lastAt) }] : []
  })

const SOON = 30

/** The same sum twice on one day at one shop: then they see at once that they are right. */
function paidTwice({ store, member }: Own): string {
  const paid = store.all(payments, { memberId: member.id, state: 'success' }, { order: '-paidAt' }).filter(({ paidAt }) => paidAt && dayOf(paidAt) >= dayAfter(dayOf(), -SOON))
  const twice = paid.find((one, at) => paid.some((other, index) => index > at && other.shopId === one.shopId && other.amount === one.amount && dayOf(other.paidAt!) === dayOf(one.paidAt!)))
  return twice ? `我看到了：${dayOf(twice.paidAt!)}在${shopCalled(store, twice.shopId)}有两笔${inYuan(twice.amount)}元。` : `近${SOON}天的交易记录里，没有同一天付给同一家的两笔一样的钱。`
}

/** What shops promise whoever isn't content. */
const PROMISE = /包赔|照赔|赔两|包退|可换|返工|免费修|免费换|保修|不收钱|不合适就换/

export const adviceOn = (question: Question): string => (ratherIn(question, troubles) ?? told(USUAL)).text

export function makeGood(asker: Own, { said: { about }, shop, rather, written }: Asked): Answer {
  const meant = shop([])
  const answer = rather(troubles) ?? told(USUAL)
  const promise = meant && (written(meant.shop) ?? linesOf(meant.shop, asker.town).map(({ text }) => text).find(line => PROMISE.test(line)))
  const whom = meant ? `${meant.named ? '' : '要是这家的：'}${reach(meant.shop, asker)}。${promise ? `店里写着“${promise}”。` : ''}` : '是哪家店？说出店名，我把电话给你。'
  return {
    text: `${TWICE.test(about) ? paidTwice(asker) : ''}${answer.text}\n${whom}`,
    suggestions: [...callShops([meant?.shop]), ...answer.suggestions, myOrders],
  }
}

/** "耳机掉在奶茶店了" speaks of the shop behind 在, not of the one that sells earphones. */
const PLACE = /(?:[落忘丢掉放留存摘]|是不是|可能).{0,3}在(.+)|在(.+?)(?:[吃洗喝做剪玩按]|[落忘丢掉])/

export function findLeftBehind(asker: Own, { said: { about }, shop }: Asked): Answer {
  const place = PLACE.exec(about)
  const meant = shop([], place ? place[1] ?? place[2] : about.replace(/.*(?=去|到)/, ''))
  const last = meant ? [] : lastShops(asker, 2)
  return {
    text: `我不能替你去问，赶快打个电话，请店里先收着：${meant ? `${reach(meant.shop, asker)}。` : last.length ? `说出店名我就给你电话。你最近去过${last.map(({ shop, day }) => `${shop.name}（${day}${shop.phone ? `，${shop.phone}` : ''}）`).join('、')}。` : '说出店名，我把电话给你。'}也可以看看社区里有没有人捡到；证件和值钱的东西，再去派出所问一声。`,
    suggestions: [...callShops(meant ? [meant.shop] : last.map(({ shop }) => shop)), asks('有人捡到东西吗'), myFootprints],
  }
}

export const opinions: Rather[] = [
  [/积分|几分/, '我评价完才看到可以得积分,现在补照片还来得及吗', '写一条评价得10积分，审核过了才加；积分只算等级。'],
  [/返现|好评.{0,4}(?:给|才|送)|该不该删|让我删/, '好评返现是不是犯规', '不用听他的：好评换钱是不许的，差评也不用为了谁删，照实写就好。他一直缠着你，就打 12315。'],
  [/不是我写/, '我名下有条差评根本不是我写的!', '先改微信密码，再截图发到平台的邮箱，请他们撤下来。', asks('怎么联系客服')],
  [/被.{0,4}删|删了吗|怎么不见|不见了|没有了|看不到|还不显示|发不出|灰色|不能评/, '为什么我不能评价,只有灰色的按钮', '评价要审核过才看得到；一直不出来，就写短一点、别写电话和骂人的话，再发一次。'],
  [/匿名|不显示|不好意思|怕见面|找上门|名字/, '评价里能不能不显示我名字', '不能匿名，评价上有你的昵称和头像，没有电话和地址；可以先在“会员档案”里换个昵称。', myProfile],
  [/照片|图|拍/, '评论怎么加图', '能放照片，最多九张：写完点“上传图片”。'],
  [/删|撤|改|写错|更正|回负|四星|手滑|冲动|追加|再加/, '评价可以改吗', '发出去的评价，自己还改不了也删不掉：可以再写一条说清楚。要撤下来，截图发到平台的邮箱，问我“怎么联系客服”就有。', asks('怎么联系客服')],
  [/帮我写|就说|帮我带|替我/, '帮我写个好评,就说菜好吃,上得也快', '我不能替你发，点下面的店，把这句话写进去就行。'],
]

/** "我写过几条评价", "我给慢桥打了几分" */
function tellReviews({ store, member }: Own, shop?: Shop): Answer {
  const all = store.all(reviews, { memberId: member.id, ...shop && { shopId: shop.id } }, { order: '-id' })
  const told = all.slice(0, 3).map(({ shopId, score, content, replies, published }) => `${shopCalled(store, shopId)}${score}分${content && `“${content}”`}${published ? '' : '（审核中）'}${replies.length ? `，店家回：“${replies[0]}”` : ''}`).join('；')
  return { text: all.length ? shop ? `${all[0].score}分：“${all[0].content}”` : `${all.length}条：${told}${all.length > 3 ? '等' : ''}。` : `你还没有评价过${shop?.name ?? '哪家店'}。`, suggestions: [myFootprints] }
}

/** The shops that they may speak of are a tap away. */
export function writeReview(asker: Own, { said: { about }, shop, rather }: Asked): Answer {
  const meant = shop()
  if (/(?:写|评|打|给)过|打了几|给了几|[写评]了(?:几|多少|什么|啥)|评价[^ ]*(?:回复|[人家]回|回我)/.test(about)) return tellReviews(asker, meant?.shop)
  const visited = meant?.sure ? [meant.shop] : lastShops(asker, 3).map(({ shop }) => shop)
  const answer = rather(opinions)
  return {
    text: answer?.text ?? (visited.length ? `点一下要评价的店，就能打星、写几句、放照片，好的坏的都可以写。${/师傅|阿姨|小哥|小妹|小伙|姑娘|老板|店员|[夸表]扬?/.test(about) ? '想夸哪一位，把他的名字写进去，店里看得到。' : ''}` : '打开那家店的页面，就能看评价、写评价。'),
    suggestions: [...answer?.suggestions ?? [], ...visited.map(({ id, name }) => opens(`评价${name}`, `/pages/mall/review-create?business_id=${id}&business_name=${encodeURIComponent(name)}`))],
  }
}
