/** Those who work in the shop, and those who might. */
import { gt } from 'drizzle-orm'
import { dayOf } from '../../../core/town-time'
import { staff } from '../../../identity/accounts/tables'
import { type Promotion, promotions } from '../../../loyalty/invites/tables'
import { shopMembers } from '../../../loyalty/members/tables'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { type Abilities, during } from '../ability'
import { onTerms, says } from '../fixed'
import type { Question } from '../question'

const NOT_THEN = '员工账号不能只在…登得上。不想让人登的时候，自己点“停用”，到时候再点“启用”：'

const EACH = new RegExp(`(?:一个|每个?|人头).{0,4}?(${NUMBER})[元块]`)
/** So much for each whom they brought. */
function tellBonus(asked: Question): string {
  const { store, shop, words, worker, said: { days } } = asked
  const { name, from, to } = days[0] ?? { name: '到现在', from: dayOf(shop.createdAt), to: dayOf() }
  const each = numberOf(EACH.exec(words)?.[1] ?? '零')
  const onlyBuyers = /[买消]\S{0,2}过/.test(words)
  const counts = ({ memberId }: Promotion) => !onlyBuyers || store.has(shopMembers, [{ shopId: shop.id, memberId }, gt(shopMembers.purchases, 0)])
  const sums = store.all(staff, { shopId: shop.id, removedAt: null }).filter(person => !worker || person.name === worker)
    .map(person => ({ ...person, brought: store.all(promotions, [{ staffId: person.id, isNew: true }, during(promotions.at, { from, to })]).filter(counts).length }))
    .filter(({ brought }) => worker || brought)
  return `${sums.map(({ name: who, brought }) => `${brought * each}元：${who}${name}拉来${brought}位${onlyBuyers ? '买过东西的' : ''}，每位${each}元`).join('；') || `${name}没有员工拉来会员`}。App里发不了工资，要自己转给员工。`
}

export const peopleWays = {
  howStaff: says({
    怎么添加员工: '在商户中心点“员工推广”，右上角“+添加”：填姓名和手机号，会给出登录账号和初始密码。员工在“我的”→“员工服务”里选“商家员工”登录，就能核销订单、看自己的推广业绩，看不到店里的账。',
    员工密码忘了怎么办: '员工的密码改不了：在商户中心点“员工推广”，把他删除后重新“+添加”，会给出新的初始密码。先看看他是不是在“员工服务”里登的，商户登录那里进不去。',
    '店员走了，客人加的是她的微信': '客人是店里的会员，不是她的：名单、卡和消费都还在“会员列表”里。给他们发条站内信，说清楚以后找谁、加哪个微信；再把她的账号点“停用”。',
    请假的店员怎么停掉账号: '在“员工推广”找到那位员工，点“停用”，回来再点“启用”：账号、推广码和业绩都还在。别点“删除”，删了就找不回来。',
    两个员工共用一个账号行不行: '登得上，但是谁拉的会员就分不清了。一人加一个最好，加员工不收钱：“员工推广”右上角“+添加”。',
    员工删了还能恢复吗: '删掉的恢复不了，要重新“+添加”，登录账号和推广码都是新的；以前拉来的会员不受影响。只是暂时不来，点“停用”，回来再点“启用”。',
    怎么删掉员工: '在商户中心点“员工推广”，找到他：点“删除”就再也登不进来，只是暂时不用就点“停用”，回来再点“启用”。',
    员工换手机号了: '员工的姓名和手机号改不了：在商户中心点“员工推广”，把他删除后重新“+添加”。',
    家里人想在他的手机上看账: '员工账号看不到店里的账。家里人要看账，就用你的商户账号在他手机上登，两部手机能同时用；不过他什么都改得了，信得过的人才给。',
    员工的推广码在哪: '在商户中心点“员工推广”，点那位员工的“海报”：保存下来发给客人，或者打印出来放在收银台，扫了就是本店会员。',
    员工海报上能改字吗: '海报上有店名、头像、员工的名字和入会的码，不能改字，也加不了地址和电话。店名和头像在“店铺设置”里改，海报跟着变；别的打印出来自己写。',
    '员工的海报被扫了几次，在哪看': '在商户中心点“员工推广”：每位员工那一行写着扫码几次、拉新几人，点“统计”更细。也可以问我“员工谁拉的人多”。',
  }, {
    date: '不能定时。走的那天自己点“停用”，回来再点“启用”：',
    kept: '拉来的会员都还在店里，一个也不会少；推广码跟着账号，停了就扫不了。要停掉登录，点“停用”就登不进来，业绩也留着；点“删除”就找不回来了：',
    way: '在商户中心点“员工推广”，找到那位员工。',
  }),
  staffSees: says({
    不想让员工看到营业额: '登你的商户账号就什么都看得到、改得了，所以别把它给店员。在“员工推广”里给她单独添加一个员工账号：她只能看自己的推广业绩、核销订单和跨店报单，看不到店里的流水。',
    '店交给店员，要让她看得到营业额': '没有只能看、不能改的账号：员工账号看不到营业额，登你的商户账号就什么都看得到、也改得了，信得过才给；回来请帮你入驻的合伙人换个密码。',
    员工权限怎么设: onTerms({ weekdays: NOT_THEN, hours: NOT_THEN }, '权限不能一项一项设：员工账号都一样，只能核销订单、看自己的推广业绩和跨店报单，看不到流水，也改不了价、退不了款。在“员工推广”里给他添加一个，别用你的商户账号。'),
    员工能改价格吗: '不能：员工账号改不了价，也不能打折、退款和充值，只能核销订单、看自己的推广业绩和跨店报单。要便宜谁，得你自己来；他要是用你的商户账号，就什么都能改。',
    员工能看到什么: '看不到，只要他用的是员工账号：里面只有核销订单、自己的推广业绩和跨店报单，没有营业额、会员资料和价钱。登你的商户账号就什么都看得到，别给他。',
  }),
  noStaffTools: says({
    怎么给员工排班: 'App里没有排班、考勤和工资的功能，只记每位员工带来多少会员。排班和请假先写在纸上或微信群里；想知道哪个时段忙、该多安排人，可以问我“几点最忙”。',
    '提成按拉来的人算，一个人三块': tellBonus,
    工资能在这里算吗: 'App里算不了工资和提成，也发不了，要自己算好转给他。每位员工带来多少会员有记录，可以拿来定奖金，问我“员工谁拉的人多”。',
  }),
  howHire: says({
    在哪里发招聘: '回到居民首页，打开社区点“发布”，选“发招聘”，写一句让AI补全就行，填上电话，想来的人会直接打给你。社区里也有人发求职，可以先翻一翻。',
    '人招到了，招聘帖子怎么撤': '在社区的“我的”里找到那条招聘，点删除就行。',
  }),
  applicants: says({
    有人来应聘吗: '想来的人是直接打招聘上留的电话，App不记有几个人问过。自己发的招聘在社区的“我的”里看和删除；谁在找工作，看社区招聘里的“求职”。',
  }),
} satisfies Abilities
