/** What people say to an assistant besides asking for the town. */
import type { ChatSuggestion } from '../../src/types/chat'
import { clockText } from '../../src/utils/format'
import type { Answer } from './answer'
import { asks, opens } from './suggestions'

interface Talk {
  /** Absent when something else leads there. */
  said?: RegExp
  /** One of them is said. */
  answers: string[]
  suggestions?: ChatSuggestion[]
}

const openers = [asks('附近有什么好吃的'), asks('今天有什么优惠'), asks('找师傅上门')]

const talks = {
  urgent: {
    said: /救命|晕倒|中毒|着火|起火|煤气泄漏|报警|抢劫|急救|[打拨](120|119|110)/,
    answers: ['先别等我：急救拨 120，火警拨 119，报警拨 110。人安全了，有什么要跑腿、修理的再叫我。'],
  },
  unwell: {
    said: /肚子疼|发烧|头疼|头晕|胸口|流血|过敏了|拉肚子/,
    answers: ['身体的事我不敢乱说：厉害就拨 120，或者马上去医院。要人陪诊、买药，我可以找邻居帮忙。'],
    suggestions: [asks('找人跑腿取药')],
  },
  greeting: {
    said: /^(你好|您好|hi|hello|嗨|哈喽|哈啰|在吗|在不在|早上好|早安|早|中午好|下午好|晚上好|喂|有人吗)+[呀啊吗哦]?$/,
    answers: ['{greeting}！想找吃的、找师傅上门，还是看看今天的优惠？说一句就行。', '{greeting}，我在呢。今天想吃点什么，或者家里有什么要修？'],
    suggestions: openers,
  },
  thanks: {
    said: /^(好的?|嗯+|ok|行)?(太)?(谢谢|多谢|谢了|谢啦|感谢|辛苦).{0,4}$/,
    answers: ['不客气，有需要随时叫我。', '客气啦，去了觉得好，回来给店家留句评价吧。'],
  },
  goodbye: { said: /^(再见|拜拜|晚安|88|回见|走了)[啦了呀]?$/, answers: ['回头见，路上慢点。', '好嘞，下次再聊。'] },
  agreed: { said: /^(好|好的|好吧|好嘞|嗯+|哦+|ok|行|知道了|明白了?|收到|不错|真棒|厉害|哈+)$/, answers: ['好嘞，想起什么再问我。', '嗯，我在这儿。'] },
  who: {
    said: /你是谁|你叫什么|你是.{0,4}(ai|机器人|真人|人工|大模型)|什么模型|介绍一下你/,
    answers: ['我是 Vorlane 的本地小管家。我不是大模型，是按规则去翻本地商家、优惠、邻居服务和社区帖子，翻到什么说什么，翻不到也会直说。'],
    suggestions: openers,
  },
  abilities: {
    said: /你(能|会|可以)(做|干)?(什么|啥)|有什么功能|怎么用你|能帮我(做|干)什么|^帮助$/,
    answers: ['找店、比价、看谁还开着、领券、叫师傅上门、看招聘和二手，都可以问我。比如“晚上十二点还开着的烧烤”，或者“第一家的电话”。'],
    suggestions: openers,
  },
  weather: {
    said: /天气|下雨|气温|多少度|几度/,
    answers: ['天气我这儿查不到，手机自带的天气更准。不想出门的话，可以找能送货上门的店。'],
    suggestions: [asks('能送货上门的店')],
  },
  clock: { said: /^(现在)?几点[了啦钟]?[呀啊]?$|^今天(几号|星期几|周几)/, answers: ['现在是{now}。'] },
  fun: {
    said: /讲.{0,3}(笑话|故事)|唱.{0,2}歌|好无聊|陪我聊/,
    answers: ['讲笑话我不在行，找地方解闷倒可以：泡脚、画画、喝杯咖啡，想要哪种？'],
    suggestions: [asks('附近有什么好玩的'), asks('社区有什么新鲜事')],
  },
  scolded: { said: /^你?(真|好|太)?(笨|傻|蠢|没用|垃圾)(了|啊|吧|呀|死了)?$/, answers: ['抱歉，没帮上忙。换个说法告诉我想找什么，我再翻一遍。'] },
  human: { said: /人工客服|转人工|找人工|投诉/, answers: ['我这里没有人工坐席。和商家有关的事，进店点“客服”就能直接跟店家说。'] },
  coupons: { said: /我的.{0,3}(券|红包|卡包)|券在哪|领的券/, answers: ['领到的券都在卡包里。'], suggestions: [opens('去卡包看看', '/pages/my/my-coupon')] },
  orders: { said: /我的.{0,2}(订单|预约)|订单在哪/, answers: ['订单和预约在这儿看。'], suggestions: [opens('我的订单', '/pages/my/my-order')] },
  login: { said: /怎么(登录|注册)|^(登录|注册)$/, answers: ['点下面就能登录，没有账号会顺手建一个。'], suggestions: [opens('去登录', '/pages/login/login')] },
  joining: { said: /入驻|我想开店|怎么开店|成为商家/, answers: ['欢迎开店。准备好营业执照和身份证，照着步骤填就行。'], suggestions: [opens('申请入驻', '/pages/merchant/apply')] },
  miscounted: { answers: ['刚才没有列到那一个，说店名我也能找。'] },
} satisfies Record<string, Talk>

export type SmallTalk = keyof typeof talks

export const smallTalkIn = (text: string) => (Object.keys(talks) as SmallTalk[]).find(talk => talkAbout(talk).said?.test(text))

const talkAbout = (talk: SmallTalk): Talk => talks[talk]

export function chat(talk: SmallTalk, now: Date, turn: number): Answer {
  const { answers, suggestions = [] } = talkAbout(talk)
  const hour = now.getHours()
  const greeting = hour < 5 ? '这么晚还没睡呀' : hour < 11 ? '早上好' : hour < 13 ? '中午好' : hour < 18 ? '下午好' : '晚上好'
  const today = `${now.getMonth() + 1}月${now.getDate()}日星期${'日一二三四五六'[now.getDay()]}，${clockText(now)}`
  return { text: answers[turn % answers.length].replace('{greeting}', greeting).replace('{now}', today), suggestions }
}
