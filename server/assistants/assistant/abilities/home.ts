/** What somebody does at home, with their body or with their children the assistant doesn't know: it says so, and who here may help. */
import { inYuan } from '../../../billing/money/amounts'
import { type Asker, districtOf } from '../asker'
import { MEALS } from '../find/choose'
import { waresAt } from '../find/wares'
import { waresLike } from '../hear/wanted'
import { toNeighbours } from '../tell/pages'
import { asks } from '../tell/suggestions'
import { says } from './ability'

const COOKING = /腌.{0,3}几天|怎么(?:做|炖|煮|腌|炒|蒸|烧|包饺|泡)|学做|做法|菜谱|想吃|拿手|好喝|好吃|教我做|泡多久|上汽/

/** The same dish, ready to eat. */
function readyMade(asker: Asker, words: string): string {
  const near = asker.town.shops.filter(shop => shop.open && shop.categoryId === MEALS && districtOf(shop) === asker.district)
  const [dish] = waresLike(waresAt(asker, near), words.replace(/怎么|好吃|好喝/g, ' '))
  return dish ? `想吃现成的，${dish.seller}有${dish.name}${inYuan(dish.price)}元。` : ''
}

export const home = {
  caring: says({
    手机掉水里了咋办: (asker, { words }) => ({ text: COOKING.test(words) ? `做法我不会。${readyMade(asker, words)}` : '这个我不懂，不乱教；可以在社区问问街坊。', suggestions: [] }),
    老公打呼噜怎么办: '身体上的事我不敢乱说，请问医生；很难受就马上去医院。',
    奶茶里的珍珠小孩子能吃不: '还能不能用、能不能吃，我判断不了；吃的拿不准就别吃。',
    孩子不肯睡觉怎么办: '带孩子的事我不懂，问问老师、医生，或者带过孩子的街坊。',
    家里那盆绿萝叶子黄了: ['养花种菜我不懂，花店的人懂。', asks('花店')],
    尤加利猫能碰吗: ['养宠物我不懂，问问宠物店；它不吃不动，就去看宠物医生。', asks('宠物洗护')],
    鸽子天天在我空调架子上拉屎: ['电器怎么弄，说明书上最准；弄不好就请师傅来看。', asks('修家电')],
    衣服上的油渍怎么洗: ['怎么弄干净我没有把握，可以请做保洁的来看看。', asks('找保洁')],
  }, toNeighbours),
}
