/** What people say to an assistant besides asking for something. */
import { clockText } from '../../../src/utils/format'
import type { Asker } from '../asker'
import { asks } from '../suggestions'
import { type Ability, says } from './ability'

export const openers = [asks('附近有什么好吃的'), asks('今天有什么优惠'), asks('找师傅上门')]

const greetings: [until: number, words: string][] = [[5, '这么晚还没睡呀'], [11, '早上好'], [13, '中午好'], [18, '下午好'], [24, '晚上好']]
const greet = ({ now }: Asker) => greetings.find(([until]) => now.getHours() < until)![1]

const clock: Ability = {
  asked: '几点了/现在几点/今天几号/今天星期几/今天什么日子/现在几点钟',
  answer: ({ now }) => ({ text: `现在是${now.getMonth() + 1}月${now.getDate()}日星期${'日一二三四五六'[now.getDay()]}，${clockText(now)}。`, suggestions: [] }),
}

export const talk = {
  greeting: {
    asked: '你好/您好/在吗/在不在/早上好/晚上好/喂/有人吗/嗨/下午好/hi/hello/你好呀/哈喽',
    answer: (asker: Asker) => ({ text: `${greet(asker)}！想找吃的、找师傅上门，还是看看今天的优惠？说一句就行。`, suggestions: openers }),
  },
  thanks: says('谢谢/谢谢你/多谢/辛苦了/太感谢了/谢谢啊/谢谢你啊小管家/谢谢你的帮助', '不客气，有需要随时叫我。'),
  goodbye: says('再见/拜拜/晚安/走了/下次再聊/我先走了', '回头见，路上慢点。'),
  agreed: says('好的/知道了/行/明白了/没事了/算了/嗯/不用了/ok/可以/好/你真棒/太厉害了/真聪明/不错/太好了/哈哈', '好嘞，想起什么再问我。'),
  who: says(
    '你是谁/你叫什么/你是机器人吗/你是真人吗/你是ai吗/谁做的你/你多大了/你是机器人还是人/你是什么模型/你是哪家公司的',
    '我是 Vorlane 的本地小管家。我不是大模型，是按规则去翻本地商家、优惠、邻居服务和社区帖子，翻到什么说什么，翻不到也会直说。', ...openers,
  ),
  abilities: says(
    '你能干什么/你会什么/有什么功能/能帮我做什么/怎么用你/你能干嘛/我能问什么/你可以做什么/你能帮我干啥/帮助/你懂什么/这个软件是干嘛的',
    '找店、比价、看谁还开着、领券、叫师傅上门、看招聘和二手，都可以问我；你的订单、券、会员卡和余额也能查。比如“晚上十二点还开着的烧烤”，或者“第一家的电话”。', ...openers,
  ),
  weather: says('今天天气怎么样/明天下雨吗/现在多少度/冷不冷/要不要带伞/周末天气好吗/明天要穿厚点吗/今天冷不冷/明天会下雪吗', '天气我这儿查不到，手机自带的天气更准。不想出门的话，可以找能送货上门的店。', asks('能送货上门的店')),
  clock,
  fun: says('讲个笑话/好无聊/陪我聊聊天/唱首歌/讲个故事/心情不好/陪我聊会/随便聊聊/讲个段子听听/今天好烦/失恋了/好孤单啊', '讲笑话我不在行，听你说两句可以。想出去散散心的话，泡脚、画画、喝杯咖啡，都能帮你找。', asks('附近有什么好玩的'), asks('社区有什么新鲜事')),
  scolded: says('你真笨/真没用/垃圾/你听不懂吗/答非所问/你们这什么破玩意/太差劲了/一点用都没有/什么都不知道', '抱歉，没帮上忙。换个说法告诉我想找什么，我再翻一遍。', ...openers),
  outside: says(
    `美国总统是谁/股票怎么样/1加1等于几/帮我写作业/世界杯谁赢了/帮我翻译一下/红烧肉怎么做/今天油价多少/中国首都在哪/写首诗/去北京的火车票/帮我写作文/高考几号/特朗普多大了/帮我算下38乘以15/怎么减肥最快/房价会跌吗/推荐一部电影看/怎么炖鸡汤好喝/孩子不听话怎么办`,
    '这个我答不上来。找店、比价、叫师傅、领券，这些我在行。', ...openers,
  ),
}
