/** A condition of how, why or whether is answered with the rest, or it is said that the app can't do it. */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { shops } from '../../catalog/shops/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { answerMerchant } from './answer-merchant'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

test.each([
  // What they want it only for comes first, and then where to do it.
  ['柠檬茶只在周末涨两块，可以设吗', /^不能只在周末.*改“售价”/], ['做一张满30减5的券，每人限领两张', /填减多少、满多少能用/], ['优惠券能不能只发给老会员，新客人不给', /没有“只限老会员”的开关/],
  ['红包只想让三公里以内的人领到，在哪设', /^可以，“领取距离范围”/], ['小满不做了，怎么停掉她的登录，但是拉的会员要留到', /^拉来的会员都还在.*“停用”/], ['会员卡下架了，以前买的客人还能刷不', /不受影响/],
  // Reasons come from the records where they show one.
  ['为什么满减券没什么人用', /门槛高了.*平均每笔收款/], ['客人买了二十块，见面券怎么没减', /买不满、买的不是能用的商品，都不会减/], ['我换了店铺照片，客人怎么还看到旧的', /退出来/],
  // Advice heeds what they rule out, and tells what their shop's records have of it.
  ['下午没人，不发券怎么办', /^不发券、不打折也有办法(?!.*发一张)/], ['饮料里只能砍一款，砍哪个好', /^到现在卖得最少的是/], ['早上能不能十点再开门，会不会少好多钱', /几点收得最少|最少的是.*9点到10点（\d+元）/], ['元旦想搞个活动，最多让两百块', /“发行总量”乘以每张减的钱/],
  // What to heed with a price or an offer is told; whether it is good they judge.
  ['柠檬茶从14涨到16行不行，老客不涨', /涨一成以内.*提前几天说一声/], ['小丸子和柠檬茶一起卖，定多少', /几样一起卖，比分开买便宜半成到一成/], ['柠檬茶500毫升的卖14，两杯装定多少', /几样一起卖，比分开买便宜半成到一成/], ['买十送一还是打九折', /买十送一9\.1折/],
  // What they tell stands in the text.
  ['写个年货预订的文案，满100送小丸子，28号截止', /年货预订.*满100送小丸子.*28号截止/], ['写条短信告诉老客，新茶到了，十五块一两', /新茶到了，十五块一两/], ['写句卡片上的话，送老师的', /^“.*老师/], ['客人说珍珠太硬，怎么回', /不好意思/],
  // What the app can't check is checked at the counter, and two wishes get two answers.
  ['想给学生打八折，只在周一到周四，怎么弄', /不能只限周一到周四.*“礼品券”，核销时由你把关/], ['生日券减得太多，改成减5怎么弄', /“自动巡航”.*“生日关怀”.*改减多少/], ['给两个月没来的老客发张券，莫超过十块', /填减多少.*“精准营销”/], ['想给怀德路木木一个人发个红包，不发给别人，怎么弄', /^红包不能只发给怀德路木木/],
  ['收款播报晚上十点以后不要响，白天声音小一点，怎么弄', /免打扰时段.*音量/s], ['自动发红包关了吗，怎么开', /关着.*打开“自动发红包”/s], ['客人说见面券用不了，他点了一杯柠檬茶一份小丸子，怎么回事', /过期没有、够不够门槛、是不是限定了商品/],
  // Who asks isn't complaining, and no price or present that they tell gets lost.
  ['客人问能不能便宜点，怎么回', /^(?!.*对不起)/], ['写条朋友圈，元旦不打烊，柠檬茶八八折', /元旦不打烊，柠檬茶八八折/], ['满200减30会不会亏，成本四成', /满200减30等于8\.5折.*高过材料成本就不亏/],
  // A figure and what to do about it are answered one after the other, and the second speaks of whom the first told.
  ['差评有几条，能不能删', /差评的评价有1条.*评价不能删/s], ['员工有几个，怎么加一个新的', /员工有3位.*员工推广/s], ['储值卡余额最多的是谁，他多久没来了', /胖胖的月亮上次来/], ['会员有多少人，给他们写条圣诞祝福', /会员有33位.*圣诞节快乐(?!.*多少)/s],
  ['哪个员工拉的会员最多，怎么奖励他', /小桃.*帮不上/s], ['晚上九点以后还有没有生意，值不值得开到十点半', /^有，.*\n看晚上收了多少：占\d+%/],
  // The order to write is no part of the text.
  ['天冷了，柠檬茶卖不动，要不要降价', /先别改标价，发张小券试两周/], ['抹茶芋圆奶茶是不是该降点价', /售价18元/], ['想涨价，珍珠奶茶从15涨到16，怎么跟老客说，写几句', /^各位客人：珍珠奶茶从15涨到16/], ['写个招聘，要晚班的，包住，工资面议', /要晚班的，包住，工资面议/],
])('%s', (question, says) => {
  const { store } = backend
  expect(answerMerchant({ store, shop: store.find(shops, 1)!, question }, []).text).toMatch(says)
})
