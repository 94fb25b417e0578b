/** What somebody does at home, with their body or with their children the assistant doesn't know: it says so, and who here may help. */
import { inYuan } from '../../../billing/money/amounts'
import { type Asker, districtOf } from '../asker'
import { MEALS } from '../find/choose'
import { waresAt } from '../find/wares'
import { waresLike } from '../hear/wanted'
import { toNeighbours } from '../tell/pages'
import { asks } from '../tell/suggestions'
import { type Ability, type Rather, ratherIn, told } from './ability'

/** What can do harm comes before what a shop could help with. */
const careful: Rather[] = [
  [/怀孕|孕妇?|哺乳|喂奶|月子|血[压糖脂]|糖尿|痛风|医[院生]|药|消炎|头孢|疫苗|打针|手术|支架|发烧|感冒|咳|过敏|伤口|流血|疼|痛|痒|晕|肿|膝盖|失眠|睡不着|打呼|抽筋|溃疡|上火|贫血|减肥|戒[烟酒]|喝多|吃撑|吐奶|偏方|近视|月经|例假|烫[到伤]|拉肚子|中毒|不舒服/, '老公打呼噜怎么办', '身体上的事我不敢乱说，请问医生；很难受就马上去医院。'],
  [/能不能吃|还能不?能?[吃喝]|能吃[吗不]|吃不吃得|过期|隔夜|坏[了的]|发芽|变质/, '奶茶里的珍珠小孩子能吃不', '还能不能用、能不能吃，我判断不了；吃的拿不准就别吃。'],
]

const helpers: Rather[] = [
  [/小孩|孩子|宝宝|儿子|女儿|孙子|幼儿园|厌学|[伢娃]/, '孩子不肯睡觉怎么办', '带孩子的事我不懂，问问老师、医生，或者带过孩子的街坊。'],
  [/花(?!露水)|叶子|多肉|绿萝|烂根/, '家里那盆绿萝叶子黄了', '养花种菜我不懂，花店的人懂。', asks('花店')],
  [/狗|猫|仓鼠|乌龟|鱼缸/, '尤加利猫能碰吗', '养宠物我不懂，问问宠物店；它不吃不动，就去看宠物医生。', asks('宠物洗护')],
  [/空调|洗衣机|冰箱|热水器|洗碗机|燃气灶|吸尘器|净水器|微波炉|电视|插线板|排插/, '鸽子天天在我空调架子上拉屎', '电器怎么弄，说明书上最准；弄不好就请师傅来看。', asks('修家电')],
  [/洗|擦|污渍|垢|霉|臭|味道|异味|油腻|胶水|甲醛/, '衣服上的油渍怎么洗', '怎么弄干净我没有把握，可以请做保洁的来看看。', asks('找保洁')],
]

const COOKING = /腌.{0,3}几天|怎么(?:做|炖|煮|腌|炒|蒸|烧|包饺|泡)|学做|做法|菜谱|想吃|拿手|好喝|好吃|教我做|泡多久|上汽/

/** The same dish, ready to eat. */
function readyMade(asker: Asker, words: string): string {
  const near = asker.town.shops.filter(shop => shop.open && shop.categoryId === MEALS && districtOf(shop) === asker.district)
  const [dish] = waresLike(waresAt(asker, near), words.replace(/怎么|好吃|好喝/g, ' '))
  return dish ? `想吃现成的，${dish.seller}有${dish.name}${inYuan(dish.price)}元。` : ''
}

export const home = {
  caring: {
    rows: [...careful, ...helpers],
    answer(asker, question) {
      const { text, suggestions } = ratherIn(question, careful)
        ?? (COOKING.test(question.words) ? told(`做法我不会。${readyMade(asker, question.words)}`) : ratherIn(question, helpers))
        ?? told('这个我不懂，不乱教；可以在社区问问街坊。')
      return { text, suggestions: [...suggestions, toNeighbours] }
    },
  } satisfies Ability,
}
