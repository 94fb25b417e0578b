/** Why something went as it did: what the shop's own records tell of it, and what usually causes it. */
import { payments } from '../../../sales/payments/tables'
import { during, money } from '../ability'
import type { Telling } from '../fixed'
import { nameOf } from '../named'
import { daysMeant, isMeant, type Question } from '../question'

/** "怎么收了0块" */
function whyNothing(asked: Question): string | undefined {
  // No record is marked as a payment of 0: it is worked out from the discount reaching or passing
  // the amount. Goods for 800 fen with a discount of 1000 count, goods for 2000 with 500 off do
  // not.
  const { store, shop } = asked
  // Only successful payments are read, newest first, so the answer tells them in that order. The
  // days are narrowed in the query, while the discount and isMeant are checked on the rows that
  // come back.
  const found = store.all(payments, [{ shopId: shop.id, state: 'success' }, during(payments.paidAt, daysMeant(asked, '近30天'))], { order: '-paidAt' })
    .filter(({ amount, discount, paidAt }) => amount <= discount && isMeant(asked, paidAt!))
  // Every payment found gets its own sentence, run together without a separator because each ends
  // in a full stop. When none is found the joined text is empty, and || turns it into undefined,
  // so a caller can tell that there is nothing to explain.
  return found.map(({ memberId, amount, discount }) => `${nameOf(store, { memberId: memberId! })}买了${money(amount)}的东西，用券抵了${money(discount)}，所以收了0元。`).join('') || undefined
}

/** By the questions that name them. What stands in braces is asked of the records. */
export const reasons = {
  怎么有一笔收了0块: whyNothing,
  怎么一个评价都没有: '{评价有几条}多半是没人开口请他们写：客人满意的时候说一句“麻烦您在App里给我们写一句”。',
  店里怎么没有商品: '{在售的商品有几款}要加，在商户中心点“AI建品”，拍张照、说一句名字和价钱就能建好；下架的在“商品管理”里点“上架”。',
  红包怎么没人抢: '{正在发的红包还剩多少}要在你选的距离以内、打开App才看得到。领得慢，就把距离放远一点，或者每个多放一点：在商户中心点“红包管理”。',
  老客怎么都不来了: '客人为什么不来，没有记录，要问他们自己。能看到的：{沉睡会员有几位}{差评有哪些}在“生意Marrowind”→“标签”→“精准营销”里问一句“好久不见”，比猜管用。',
  怎么没人入会: '多半是没人请他们扫码：客人要扫员工的推广码才会入会。{近7天入会的会员有几位}把“员工推广”里的海报放在收银台，结账时说一句“扫一下就是会员”。',
  怎么没人办卡: '多半是一次要付的太多：{近30天平均每笔收多少}愿意先存钱的是常客，结账时先问他们，或者在“卡模板管理”加一张小一点的卡。',
  会员怎么变少了: '{近30天退出的会员有几位}{一共有多少位会员}',
  '看的人多，买的人少': '谁看了没买，没有记录，多半是看完直接到店里买。{没有照片的商品有哪些}想让人当场就下单，放一张{券}到广场，写明“提前订，到店就拿”。',
  '客人说付了钱，我这边没响': '没响不等于没到账：“收款播报”那一页没开着、手机静音，都不响。看到账要看这里：{近30天最近一笔收款}',
  评分怎么掉了: '评分是所有评价平均出来的，条数少，一条低的就拉下来：{差评有哪些}多几条5分就上去了。',
  员工怎么一个人都没拉到: '{员工名拉了几位会员}多半是码没拿出来：把“海报”打印出来放在手边，结账时说一句“扫一下就是会员”。账号停用了，码也扫不了。',
  怎么标着沉睡: '“沉睡”就是超过60天没来消费的会员，来买一次就变回来。',
  为什么看不到客人的手机号: '客人没同意把手机号给你，就看不到。请他下次来打开App，在你的店铺页面点一下授权；急着找他，在“精准营销”里单独发条站内信。',
  帖子怎么没人看: '多半是没有照片、开头不抓人。从居民首页的社区发，能带9张照片；第一句写最想让人知道的，中午和下班后发，看的人多。多少人看、多少人赞，在“AI自媒体”的“我的帖子”里。',
  给会员发消息为什么没人回: '多半是没打开App：站内信在客人App的消息里，不是手机短信，关了“消息推送”就没有提示。标题先说好处，比如“送您一杯小的”，中午和傍晚发，看的人多。',
  首页的今日预定怎么是0: '“今日预定”数的是今天下的单。昨天就下了、约在今天来拿的不算在里面，往下拉列表能看到。',
  新品怎么没人买: '多半是客人还不知道：新东西排在后面，没人往下翻。在“商品分类”里单独建一类“新品”放到最前面，拍张照在“AI自媒体”发出来，老客来了送一小口尝。',
  海报上的码怎么扫不了: '多半是那个员工的账号停用了，或者删掉重新加过：旧海报上的码就没用了。在“员工推广”点“启用”，或者重新打印一张“海报”。',
  '自动发的关了，怎么还在发': '关掉以后就不再发了。客人现在收到的，多半是关掉以前发的，或者是“新人券”：那个要在商户中心的“新人券”里另外关。',
  生日券怎么没发给客人: '多半是条件没到：生日是提前三天发，客人入会时填了生日才有；最近刚收到过的先不发。再看看“自动巡航”和那条规则是不是都开着。',
} satisfies Record<string, Telling>
