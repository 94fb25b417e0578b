/** What merchants say besides, and what no record of the shop can answer. */
import { clockText } from '../../src/utils/format'
import { type Abilities, says } from './ability'

export const CANT = '这个本店的记录回答不了。营业额、会员、商品、优惠券、预订和评价可以问我，功能在哪里、生意怎么做也可以。'

export const talk = {
  hello: says('你好/在吗/您好/早上好/晚上好/嗨/喂/有人吗/你好呀/下午好', '在的，想了解店里的哪一块？'),
  thanks: says('谢谢/谢谢你/多谢/好的/知道了/明白了/再见/辛苦了/行/没事了/收到/好的谢谢/拜拜', '不客气，随时问我。'),
  who: says('你是谁/你能做什么/你会什么/你叫什么/你是机器人吗/怎么用你/有什么功能/我能问什么/你都会些啥/你是人还是机器', '我是本店的AI助手，按规则查本店的记录：营业额、会员、会员卡、商品、优惠券、预订、评价；也能告诉你功能在哪里，生意不好时出出主意。'),
  clock: { asked: '现在几点/今天几号/今天星期几/几点了/今天什么日子', answer: () => `现在是${new Date().getMonth() + 1}月${new Date().getDate()}日星期${'日一二三四五六'[new Date().getDay()]}，${clockText(new Date())}。` },
  profit: says('利润多少/净赚多少/成本多少/毛利率多少/扣掉房租赚多少/这个月亏了吗/纯利润有多少/要交多少税/这个月赚了还是亏了/水电费花了多少/赚的钱够不够本', '成本、房租、工资和税本店的记录里没有，所以算不出利润和亏赢。收款多少可以问我。'),
} satisfies Abilities

/** Heard so that they aren't taken for something else: to these he says that he can't. */
export const outside = {
  outside: says(
    `隔壁老板姓什么/房租涨了怎么办/这家店还能撑下去吗/水电太贵怎么办/今天天气怎么样/会不会下雨/讲个笑话/股票怎么样/美国总统是谁/帮我订个外卖/附近有什么好吃的/1加1等于几/帮我写作业/唱首歌/房租怎么谈/明天会下雨吗/世界杯谁赢了/怎么减肥/我头疼/推荐一部电影/隔壁老王是谁/怎么做红烧肉
      请个律师多少钱/茶叶从哪里进货/供应商电话/员工工资该发多少/要不要开分店/这个月目标能完成吗/天气影响生意吗/店面怎么装修/合同怎么写/租金要涨怎么办/孩子上学怎么办/珍珠哪里进货便宜/房东要涨租我该怎么办/工资怎么发/营业执照怎么办/健康证去哪办/贷款怎么贷`, CANT,
  ),
} satisfies Abilities
