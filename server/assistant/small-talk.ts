/** What people say to an assistant besides asking for the town. */
import type { ChatSuggestion } from '../../src/types/chat'
import { clockText } from '../../src/utils/format'
import type { Answer } from './answer'
import { asks, calls, opens } from './suggestions'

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
    said: /救命|晕倒|中毒|着火|起火|走丢|走失|失踪|被骗|报警|抢劫|急救|[打拨](120|119|110)/,
    answers: ['先别等我：急救拨 120，火警拨 119，找人、报警拨 110。人安全了，有什么要跑腿、修理的再叫我。'],
  },
  gas: { said: /(煤气|燃气).{0,2}(味|漏)/, answers: ['先开窗、关掉阀门，别碰任何开关，到屋外再打 119。'] },
  despair: {
    said: /(想|要)(死(?!你)|自杀)|不想活|活不下去|活着没意思/,
    answers: ['听你这么说，我很担心。别一个人扛着：12356 是全国的心理援助热线，现在就有人听你说。有危险马上拨 120 或 110。'],
    suggestions: [calls('12356', '12356')],
  },
  unwell: {
    said: /肚子疼|腿疼|牙疼|发烧|头疼|头晕|胸口|流血|过敏了|拉肚子|看医生/,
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
  agreed: { said: /^(好|好的|好吧|好嘞|嗯+|哦+|ok|行|知道了|明白了?|收到|不错|真棒|厉害|哈+|算了|不用了|取消|没事了?)$/, answers: ['好嘞，想起什么再问我。', '嗯，我在这儿。'] },
  who: {
    said: /你是谁|你叫什么|你是.{0,4}(ai|机器人|真人|人工|大模型)|什么模型|介绍一下你|你(多大|几岁)|谁(开发|做|造|写|发明)/,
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
  clock: { said: /^(现在)?几点[了啦钟]?[呀啊]?$|^今天是?(几号|星期几|周几)/, answers: ['现在是{now}。'] },
  fun: {
    said: /讲.{0,3}(笑话|故事)|唱.{0,2}歌|好无聊|陪我聊/,
    answers: ['讲笑话我不在行，找地方解闷倒可以：泡脚、画画、喝杯咖啡，想要哪种？'],
    suggestions: [asks('附近有什么好玩的'), asks('社区有什么新鲜事')],
  },
  scolded: {
    said: /^你?(是不是|真|好|太|个)*(笨|傻|蠢|没用|垃圾|废物|白痴|滚|操)(蛋|开|软件|了|啊|吧|呀|死了)*$|[傻煞][逼比b]|他妈|^妈的|操你/,
    answers: ['抱歉，没帮上忙。换个说法告诉我想找什么，我再翻一遍。'],
  },
  foreign: {
    said: /^[a-z'’]{5,}$/,
    answers: ['Sorry, I only understand Chinese. Tap one of these to look around.'],
    suggestions: [asks('Food nearby', '附近有什么好吃的'), asks('Coffee', '哪里有咖啡'), asks('Offers today', '今天有什么优惠')],
  },
  mapped: {
    said: /(?<!代跑|陪.{0,3}|[家店]里?)(医院|诊所|药店|药房|牙医|银行|取款机|派出所|加油站|厕所|洗手间|公交|地铁|火车|高铁)(?!附近|旁边|对面|门口)/,
    answers: ['医院、银行、车站、厕所这些我没有登记，手机地图查得准。要人跑一趟的话，我可以找邻居。'],
    suggestions: [asks('找人跑腿')],
  },
  letters: {
    said: /(字|字体|字号)(太|有点|能不能|调|变|改)*[大小]|[大小]字(体|号)?$/,
    answers: ['可以换成大字：选“简约明亮”，再打开大字体。'],
    suggestions: [opens('去换大字', '/pages/settings/theme')],
  },
  human: { said: /人工客服|转人工|找人工|投诉|客服电话|^客服$/, answers: ['我这里没有人工坐席。和商家有关的事，进店点“客服”就能直接跟店家说。'] },
  coupons: { said: /我的.{0,3}(券|红包|卡包)|我有(哪些|什么|几张|多少).{0,3}(券|红包)|券在哪|领的券/, answers: ['领到的券都在卡包里。'], suggestions: [opens('去卡包看看', '/pages/my/my-coupon')] },
  cash: { said: /红包.{0,3}(提现|取出|余额|在哪|去哪)/, answers: ['领到的红包都在余额里。'], suggestions: [opens('看看余额', '/pages/my/balance-detail')] },
  refund: {
    said: /退(款|货|钱)/,
    answers: ['退款要和店家说：打开那张订单，就能联系到店家。'],
    suggestions: [opens('我的订单', '/pages/my/my-order')],
  },
  orders: { said: /我的.{0,2}(订单|预约)|我有(哪些|什么|几个)(订单|预约)|订单在哪/, answers: ['订单和预约在这儿看。'], suggestions: [opens('我的订单', '/pages/my/my-order')] },
  login: { said: /怎么(登录|注册)|^(登录|注册)$/, answers: ['点下面就能登录，没有账号会顺手建一个。'], suggestions: [opens('去登录', '/pages/login/login')] },
  joining: { said: /入驻|我想开店|怎么开店|成为商家/, answers: ['欢迎开店。准备好营业执照和身份证，照着步骤填就行。'], suggestions: [opens('申请入驻', '/pages/merchant/apply')] },
  posting: { said: /怎么发(帖|动态|布)/, answers: ['写好点“发布”就行，街坊都能看到。'], suggestions: [opens('去发布', '/pages/community/publish')] },
  leaving: { said: /退出登录/, answers: ['在个人中心的最下面。'], suggestions: [opens('个人中心', '/pages/my/my')] },
  unnamed: { answers: ['说的是哪一家？告诉我店名，或者先让我找几家。'], suggestions: openers },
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
