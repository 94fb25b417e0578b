/** What people say to an assistant besides asking for something. */
import { operator } from '../../../src/legal/operator'
import { clockText } from '../../../src/utils/format'
import { plainly } from '../../hearing/words'
import { dayOf } from '../../town-time'
import type { Asker } from '../asker'
import { lunarWords, tellDay } from '../calendar'
import { reckon } from '../reckon'
import { asks, opens } from '../suggestions'
import { type Ability, leads, type Rather, ratherIn, says, told } from './ability'

/**
 * Answers small talk, moods, questions about the assistant itself, and whatever it cannot help
 * with. Most entries are fixed texts or tables of patterns, each with a text to say instead of the
 * general one; greeting, clock and jokes also depend on the asker's time. These openers are the
 * suggestions offered wherever the talk has no subject yet.
 */
export const openers = [asks('附近有什么好吃的'), asks('今天有什么优惠'), asks('找师傅上门')]

/**
 * Hours run up to but not including `until`, and the rows must stay in rising order because the
 * first that fits is taken: 11:00 is no longer below 11 and gets 中午好. The last row, 24, lies above
 * any hour, so `greet` can rely on finding one.
 */
const greetings: [until: number, words: string][] = [[5, '这么晚还没睡呀'], [11, '早上好'], [13, '中午好'], [18, '下午好'], [24, '晚上好']]
const greet = ({ now }: Asker) => greetings.find(([until]) => now.getHours() < until)![1]

const clock: Ability = {
  answer({ now }, question) {
    const text = plainly(question)
    const today = dayOf(now)
    // Asked before `tellDay`, because a question such as "国庆宜搬家吗" also names a feast and would
    // otherwise be answered with its date alone.
    if (/宜|吉日|哪天好|选哪天|讲究/.test(text)) return told('黄历上的宜忌我不懂，问问家里的长辈，或者翻翻黄历。定好了日子，要订酒席、搬家、订花，告诉我就行。')
    if (/闰|立[春夏秋冬]|节气|数九|三伏|入伏|出伏|头七|寒假|暑假/.test(text)) return told('这个日子我没有记，手机自带的日历里查得准；学校放假问老师。')
    // Undefined when no feast or other day is recognised; then the present date and time are told.
    const day = tellDay(text, today)
    if (day) return told(/放.{0,3}假|几天假|调休|上班/.test(text) ? `${day}放几天、怎么调休，看国务院办公厅每年公布的安排。` : day)
    // `getDay` gives 0 for Sunday, which is why the string of weekdays begins with 日.
    return told(`现在是${now.getFullYear()}年${now.getMonth() + 1}月${now.getDate()}日星期${'日一二三四五六'[now.getDay()]}${lunarWords(today)}，${clockText(now)}。`)
  },
}

const jokes = [
  '顾客问：“老板，你这热干面怎么是凉的？”老板说：“热的是我的心。”',
  '妈妈问：“晚上想吃什么？”我说：“随便。”妈妈端上来一盘菜，名字就叫随便。',
  '去理发，我说：“剪短一点点。”师傅听成了：“只留一点点。”',
  '猜个谜语：生在水里，住在泥里，切开全是洞，煨汤最好喝。——洪湖的藕。',
]

const places = [asks('附近有什么好玩的'), asks('哪里能坐坐')]

/** He tells how he is: that is answered before anything is offered. */
const moods: Rather[] = [
  [/嫁给我|结婚吗|喜欢你|爱你/, '谢谢你，我是个程序，只会帮你找店。想给喜欢的人送束花，我倒是在行。', asks('买束花')],
  [/喜欢上|暗恋|表白|不敢说|谈恋爱|相亲/, '先约出来坐坐，喝杯东西、走一走，聊得来再说；真心话挑个安静的时候讲，别怕。要找地方、要买花，我帮你。', asks('适合约会的地方'), asks('买束花')],
  [/走了|去世|没了|离婚|分手|失恋|想哭|哭了|总是哭|崩溃|难过|难受|伤心|孤单|空落|没.{0,3}记得|一个人过|心慌|惊醒|撑不|什么都不想|外[头面]有人|没人说话|怕(?!老)|想家|难不难/, '听你这么说，心里一定不好受。先喝口热水，给信得过的人打个电话，别一个人扛；想找人说说话，随时可以打 12356 心理热线，一直有人听，不收钱。', ...places],
  [/吵|婆媳|生气|冷战|不让我|偷吃|骂我|被骂|骂了|批评|不理我/, '换谁都会生气。先各自静一静，别在气头上说重话；等缓过来，说说自己为什么难受，比争对错管用。带点他爱吃的回去，话就好开口了。', asks('买束花'), asks('附近有什么好吃的')],
  [/累|困|烦|压力|倒霉|气死|无聊|不开心|不高兴|不想做饭|没考好|考砸|亏|吃土|不想上班|不想回家|睡不着|好想睡|闲不住|又忘了/, '辛苦了，先歇一歇。泡个脚、喝杯热的、到淦河边走两圈，都能松快一点，想去哪样我帮你找。', asks('哪里可以泡脚'), ...places],
  [/开心|高兴|升职|考上|第一次|生了|良性|绝了|好吃|好看|赢了|恭喜|喜欢/, '真好，听着都替你高兴！想庆祝一下，吃顿好的、买束花，我帮你找。', asks('附近有什么好吃的'), asks('买束花')],
  [/唱|放首歌|听歌|学狗叫|背/, '我只会写字，不会出声，放歌要用手机上的音乐软件。'],
  [/陪我|聊|说说话|跟我说话/, '好呀，你说，我听着。我最熟的是镇上的店和街坊的事，想知道哪家新开了、哪里热闹，也可以问我。', asks('社区有什么新鲜事'), ...places],
]

const fun: Ability = {
  // The minute picks the joke: at 14 minutes past, 14 % 4 is 2, the third one. Jokes are tried
  // before moods, and the last text catches whatever fits neither.
  answer: ({ now }, question) => /笑话|段子|故事|谜|逗/.test(question) ? told(`${jokes[now.getMinutes() % jokes.length]}`, asks('再讲一个笑话'))
    : ratherIn(question, moods) ?? told('嗯，我听着呢。这种事我懂得不多，你可以在社区里和街坊聊聊；要找吃的、玩的、帮手，跟我说一句就行。', opens('和街坊聊聊', '/pages/community/publish?type=post'), ...places),
}

/** "38乘以15" and "五个人平摊四百一十二" are reckoned. */
const calculating = (otherwise: Ability): Ability => ({
  // A question that `reckon` makes nothing of goes on unchanged to the wrapped ability.
  answer: (asker, question) => {
    const sum = reckon(question)
    return sum ? told(sum) : otherwise.answer(asker, question)
  },
})

/**
 * The keys are the names under which the questions for each ability are kept, so one renamed here
 * has to be renamed there too. Only `outside` is wrapped in `calculating`: a sum is tried before
 * its excuses.
 */
export const talk = {
  greeting: {
    answer: (asker: Asker) => ({ text: `${greet(asker)}！想找吃的、找师傅上门，还是看看今天的优惠？说一句就行。`, suggestions: openers }),
  },
  thanks: says('不客气，有需要随时叫我。'),
  goodbye: says('回头见，路上慢点。'),
  agreed: says('好嘞，想起什么再问我。'),
  who: leads('我是 Vorlane 的本地小管家。我不是真人，也不是大模型，是按规则去翻本地商家、优惠、邻居服务和社区帖子，翻到什么说什么，翻不到也会直说。', [
    [/公司|单位|谁(?:做|开发|把你)|哪里来|从哪来/, `我是 Vorlane 的本地小管家，由${operator.company}运营，专门帮街坊找店、找师傅、看优惠。`],
    [/几岁|多大|结婚|男朋友|女朋友|男生|女生|男的|女的|住哪|哪里人|睡觉|做梦|累不累|喜欢什么|尝过|怕不怕/, '我是个程序，没有年纪，不吃不睡，也不结婚，白天晚上都在这里。镇上的事倒是知道不少，想找什么说一句就行。'],
    [/关门|倒闭/, '我没有听说要关。店里的卡和余额，早点去用掉总没错。'],
  ], ...openers),
  weather: says('天气我这儿查不到，手机自带的天气更准。不想出门的话，可以找能送货上门的店。', asks('能送货上门的店')),
  clock,
  reminders: leads('我不会响铃，也不会到时候来喊你：在手机自带的“时钟”里定个闹钟，或者在日历里记一笔，最靠得住。', [
    [/打折|降到|便宜|降价/, '我不会自己来告诉你：想起来就问我一句“今天有什么优惠”；关注了那家店，它发优惠会给你发通知。', asks('今天有什么优惠')],
    [/有货|开门|出炉|有位|开了/, '我盯不住店里：打个电话请店家留一份，到了通知你；说出店名，我把电话给你。'],
    [/预约|推拿|头发|理发|蛋糕/, '到时候我不会响，自己在手机上定个闹钟。约的是几点，随时问我“我的预约”。', asks('我的预约')],
  ]),
  fun,
  scolded: says('抱歉，没帮上忙。换个说法告诉我想找什么，我再翻一遍。', ...openers),
  outside: calculating(leads('这个我答不上来，手机上搜一搜更快。镇上的店、比价、叫师傅、领券，这些我在行。', [
    [/写|作文|作业|论文|报告|请假条|评语|文案|主持|祝福|早安|翻译|懂法语|[起取想].{0,2}名字?|合同模板|诗/, '写文章、翻译和起名字，我不会。只有在社区发帖的时候，AI能帮你把话写顺：说一句大意就行。', opens('去发帖', '/pages/community/publish?type=post')],
    [/随礼|礼金|彩礼|包多大|包多少(?:钱|合适|红包)|(?:红包|彩礼|过年).{0,8}(?:多少|多大)|红包合适|喜酒|吃席|头回上门|送.*合不合适/, '这看交情和当地的规矩，问问同去的亲戚朋友，和他们差不多就好。要买礼物、订花，我帮你找。', asks('买个礼物'), asks('买束花')],
    [/真假|真的假的|塑料|值钱|值多少|是真是假/, '我看不到东西，说不准真假和价钱：拿给卖这行的店当面看看，贵重的找正规的鉴定机构。'],
    [/数学|函数|英语|四级|考公|物理|历史|怎么记/, '功课和考试我教不了，问问老师最好；想请人来教，我帮你找家教。', asks('找家教')],
    [/wifi.*密码|无线密码/, '家里的 WiFi 密码在路由器背面，或者打宽带客服重设；店里的，问服务员就有。'],
    [/几天假|放假/, '放几天假，看国务院办公厅每年公布的安排，手机日历上一般也标着。'],
    [/快递/, '快递我查不到：在买东西的软件里点“查看物流”，或者打快递员的电话。'],
    [/新闻|地震|谁赢|比赛|彩票|开奖|油价|股票|房价|限号|限行|分数线|成绩|流星|电视|哪个台|市长|什么价|涨|跌/, '每天在变的消息我查不到，手机上搜一搜，或者看官方的公众号，最准。'],
    [/微信|手机|截图|视频通话|充电/, '手机和别的软件怎么用，我说不准。可以到手机店里请店员教，或者在社区问问街坊。', asks('修手机的店'), opens('问问街坊', '/pages/community/publish?type=post')],
  ], ...openers)),
}
