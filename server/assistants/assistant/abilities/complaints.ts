/** Something went wrong between people: who settles it. */
import { operator } from '../../../../src/legal/operator'
import { shopsNamed } from '../hear/names'
import { reach } from '../own/shops'
import { myOrders } from '../tell/pages'
import { opens } from '../tell/suggestions'
import { type Ability, type Rather, ratherIn, told } from './ability'

const mail = operator.email

const matters: Rather[] = [
  [/推荐的|你说的那家|信息.{0,6}更新/, '你们推荐的那个师傅来了开口就要三百', `对不起。我按店家自己登记的资料来说，他没改，我就说错了：把店名发到 ${mail}，请他们核对。`],
  [/中奖|一等奖|链接|自称|说是你们客服|是不是骗|骗子|二维码|有风险|加[我他她]?微信付|验证码|靠谱吗|先(?:交|打|付)[^ ]{0,4}(?:钱|押金|\d)/, '商家一直让我加他微信付钱,这靠谱吗', '多半是骗子：别点链接、别扫码，别转钱，也别说出验证码。拿不准打 96110；钱已经转了，马上打 110。'],
  [/骗|拉黑|偷|少了一包|被拿|骚扰|跟到|威胁|打人|找到我/, '这家店骗人找谁', '这要找警察：打 110，把经过和记录告诉他们。'],
  [/(?:投诉|反映|处理|受理).*(?:结果|怎么样|没有|到底|第.天|没人理)|几小时内/, '投诉了三天没人理我', `投诉的结果我查不到：打过 12315 的，再打去问；写信给平台的，再回一封催一下：${mail}。`],
  [/跑路|倒闭|转让|搬走|店关|关门|不认了|充了|卡里/, '老板跑路了', '先给店里打电话；找不到人，就打 12315。卡里还有多少，看“我的会员卡”。', opens('我的会员卡', '/pages/my/my-cards')],
  [/举报|骂我|说我|造谣|冒[充用]|照片|差[评平]|一星|假消息|发假|广告|侵权|帖子|群里|账号|封了|禁言|黑名单/, '怎么举报帖子', `App里还没有举报的按钮：截个图，写清楚是哪一条、哪个账号，发到 ${mail}，请他们来处理。`],
  [/人工|真人|客服|机器|公司|领导|平台.{0,4}(?:电话|在哪)|你们的电话|联系方式|跟人/, '怎么联系客服', `我是按规则回答的小管家，这里没有人工客服，${operator.company}也没有公开的电话：App的事写信到 ${mail}。要找店家，说出店名，我把电话给你。`],
  [/建议|意见|反馈|反映|不好用|软件|按钮|开发|界面|抽奖|大数据/, '怎么反馈问题', `谢谢你肯说：写信到 ${mail}，说清楚是哪一页、怎么不好用。`],
]

export const complaints = {
  complaining: {
    rows: matters,
    answer(asker, question) {
      const [named] = shopsNamed(asker.town, question.text)
      const answer = ratherIn(question, matters) ?? told('先和店家说：打开那张订单点“联系商家”，或者打他的电话。说不通就打 12315 消费者热线。')
      return {
        text: named ? `${answer.text}\n${reach(named.shop, asker)}。` : answer.text,
        suggestions: [...answer.suggestions, myOrders],
      }
    },
  } satisfies Ability,
}
