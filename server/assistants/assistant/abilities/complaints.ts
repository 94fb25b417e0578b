/** Something went wrong between people: who settles it. */
import { operator } from '../../../../src/legal/operator'
import { onShop } from '../own/trouble'
import { myOrders } from '../tell/pages'
import { opens } from '../tell/suggestions'
import { says } from './ability'

const mail = operator.email

export const complaints = {
  complaining: says({
    我要投诉: onShop('先和店家说：打开那张订单点“联系商家”，或者打他的电话。说不通就打 12315 消费者热线。'),
    你们推荐的那个师傅来了开口就要三百: `对不起。我按店家自己登记的资料来说，他没改，我就说错了：把店名发到 ${mail}，请他们核对。`,
    '商家一直让我加他微信付钱,这靠谱吗': '多半是骗子：别点链接、别扫码，别转钱，也别说出验证码。拿不准打 96110；钱已经转了，马上打 110。',
    这家店骗人找谁: '这要找警察：打 110，把经过和记录告诉他们。',
    投诉了三天没人理我: `投诉的结果我查不到：打过 12315 的，再打去问；写信给平台的，再回一封催一下：${mail}。`,
    老板跑路了: ['先给店里打电话；找不到人，就打 12315。卡里还有多少，看“我的会员卡”。', opens('我的会员卡', '/pages/my/my-cards')],
    怎么举报帖子: `App里还没有举报的按钮：截个图，写清楚是哪一条、哪个账号，发到 ${mail}，请他们来处理。`,
    怎么联系客服: `我是按规则回答的小管家，这里没有人工客服，${operator.company}也没有公开的电话：App的事写信到 ${mail}。要找店家，说出店名，我把电话给你。`,
    怎么反馈问题: `谢谢你肯说：写信到 ${mail}，说清楚是哪一页、怎么不好用。`,
  }, myOrders),
}
