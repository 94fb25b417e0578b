/** What people say to an assistant besides asking for something. */
import { clockText } from '../../../src/utils/format'
import type { Asker } from '../asker'
import { asks } from '../suggestions'
import { type Ability, says } from './ability'

export const openers = [asks('附近有什么好吃的'), asks('今天有什么优惠'), asks('找师傅上门')]

const greetings: [until: number, words: string][] = [[5, '这么晚还没睡呀'], [11, '早上好'], [13, '中午好'], [18, '下午好'], [24, '晚上好']]
const greet = ({ now }: Asker) => greetings.find(([until]) => now.getHours() < until)![1]

const clock: Ability = {
  answer: ({ now }) => ({ text: `现在是${now.getMonth() + 1}月${now.getDate()}日星期${'日一二三四五六'[now.getDay()]}，${clockText(now)}。`, suggestions: [] }),
}

export const talk = {
  greeting: {
    answer: (asker: Asker) => ({ text: `${greet(asker)}！想找吃的、找师傅上门，还是看看今天的优惠？说一句就行。`, suggestions: openers }),
  },
  thanks: says('不客气，有需要随时叫我。'),
  goodbye: says('回头见，路上慢点。'),
  agreed: says('好嘞，想起什么再问我。'),
  who: says('我是 Vorlane 的本地小管家。我不是大模型，是按规则去翻本地商家、优惠、邻居服务和社区帖子，翻到什么说什么，翻不到也会直说。', ...openers,
  ),
  abilities: says('找店、比价、看谁还开着、领券、叫师傅上门、看招聘和二手，都可以问我；你的订单、券、会员卡和余额也能查。比如“晚上十二点还开着的烧烤”，或者“第一家的电话”。', ...openers,
  ),
  weather: says('天气我这儿查不到，手机自带的天气更准。不想出门的话，可以找能送货上门的店。', asks('能送货上门的店')),
  clock,
  fun: says('讲笑话我不在行，听你说两句可以。想出去散散心的话，泡脚、画画、喝杯咖啡，都能帮你找。', asks('附近有什么好玩的'), asks('社区有什么新鲜事')),
  scolded: says('抱歉，没帮上忙。换个说法告诉我想找什么，我再翻一遍。', ...openers),
  outside: says('这个我答不上来。找店、比价、叫师傅、领券，这些我在行。', ...openers,
  ),
}
