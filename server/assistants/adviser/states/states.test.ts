/** How settings and letters stand is answered from the records, in the first words; who asks for a way or advice gets that. */
import { expect, test } from 'vitest'
import { shops } from '../../../catalog/shops/tables'
import { openTown } from '../../../runtime/town'
import { answerFor } from '../answer'

const store = openTown()
const shop = store.find(shops, 1)!
const ask = (question: string) => answerFor({ store, shop, question }, { asked: [], answer: '' }).text

test.each([
  ['新会员进来送的是什么，多少钱以上能用', /3元券.*另送1元零钱，满10元才能用/], ['生日券提前几天发，满多少能用', /^生日前3天自动发，满30元才能用/], ['消费满多少自动送券', /^现在不会自动发，这条规则暂停了/],
  ['饿了么怎么断了', /^饿了么（外卖平台乙）连接出错了，12月20日以后没再同步/], ['美团连上了吗', /^美团还没有连接/], ['昨晚系统维护影响收款没有', /^没有影响/],
  ['维护会不会影响核销', /^有影响.*核销/], ['有客人说伞丢店里了，回了他没有', /^还没回：桂花糕不加糖今天/], ['半夜饿了那条差评我是怎么回的', /^回过了.*加了一个人手/], ['少糖的那几个人是谁', /^有2位/], ['打了少糖标签的是哪几个人', /^有2位/], ['小满还能不能登录，我记得把她停了', /^不能登录/],
  ['我那个专业版几时到期，续一年多少钱', /11月1日买的.*599元/], ['AI军师这个月还能问几次，用完了怎么办', /^AI军师还剩188次.*加量包/], ['充五百送一百五那个活动还开着没', /^停着/], ['奶茶红包哪天到期，还剩几个没领', /^奶茶红包12月29日结束.*还剩286个/],
  ['半年没来的发几块钱的券，满多少用', /^180天没来的自动发，送的是15元券，满40元/], ['说等了二十五分钟的那条评价我回了没', /^回过了/], ['养猫的小满是不是打了少糖标签', /^没有/], ['充五百的那个方案客人怎么选不到', /^停着/],
  // These want something else of the same things.
  ['怎么设置生日自动发券', /^在|^打开/], ['生日券用了几张', /用/], ['充五百送一百五划不划算', /折/], ['小满不做了，怎么停掉她的登录', /点“停用”/],
])('%s', (question, says) => expect(ask(question)).toMatch(says))
