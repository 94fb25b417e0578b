/** How the shop stands: what people say, how it does beside others, who works for it, what the app does by itself. */
import { sql } from 'drizzle-orm'
import { staff } from '../accounts/tables'
import { quotaOf } from '../ai-usage/quota'
import { byCruise, effectsOf } from '../autopilot/letters'
import { kinds } from '../autopilot/rules'
import { cruiseRules } from '../autopilot/tables'
import { aheadOf } from '../figures'
import { dimensions, healthOf } from '../health'
import { numberOf } from '../hearing/numbers'
import { notices } from '../notices/tables'
import { products } from '../products/tables'
import { type Review, reviews } from '../reviews/tables'
import { figuresOf } from '../staff/figures'
import type { Store } from '../store'
import { DAY, dayAfter, dayOf, startOf } from '../town-time'
import { type Abilities, type Asked, money, sentences, within } from './ability'
import { nameOf } from './named'

const lastMonth = () => new Date(Date.now() - 30 * DAY).toISOString()
const POOR = 3
const MOST = 3

const sides = { member_activity: '会员活跃', revenue_growth: '营收增长', new_customer: '拉新', repurchase_rate: '复购', reputation: '口碑', ai_usage: 'AI使用' }

const quoteIn = (store: Store) => ({ score, content, anonymous, memberId }: Review) => `${anonymous ? '匿名客人' : nameOf(store, { memberId })}${score}分：“${content}”`

/** The good ones, the bad ones, or those that speak of something. */
function tellReviews({ store, shop, question }: Asked): string {
  const told = store.all(reviews, { shopId: shop.id, published: true }, { order: '-createdAt' })
  if (!told.length) return '还没有人评价过。'
  const quote = quoteIn(store)
  const all = `店铺评分${shop.score}分，共${told.length}条评价。`
  const stars = /([1-5一二三四五])[分星]/.exec(question)?.[1]
  if (stars) {
    const same = told.filter(({ score }) => score === numberOf(stars))
    return `${numberOf(stars)}分的评价有${same.length}条${same.length ? `：${same.slice(0, MOST).map(quote).join('；')}` : ''}。`
  }
  const poor = told.filter(({ score }) => score <= POOR)
  const tellPoor = poor.length ? `${POOR}分以下的有${poor.length}条：${poor.slice(0, MOST).map(quote).join('；')}。` : '没有差评。'
  if (/差评|骂|坏话|投诉|不满|不好|抱怨|吐槽|低分|嫌|意见/.test(question)) return `${tellPoor}${all}`
  const good = told.filter(({ score }) => score > POOR)
  if (/好评|夸|表扬|满意/.test(question)) return `${good.length}条是好评${good.length ? `，比如${good.slice(0, MOST).map(quote).join('；')}` : ''}。${all}`
  return `${all}最近的：${told.slice(0, MOST).map(quote).join('；')}。${poor.length ? tellPoor : '没有差评。'}`
}

/** Says nothing of what is asked. */
const COMMON = /[有没的我们你您能不可以吗怎么回咋说是用什在这那了呢吧人家客问会要答该几点\s，,。？?]/g
const signsOf = (text: string) => new Set(text.replace(COMMON, ''))

/** What the shop says of itself answers what its customers ask. */
function tellClients({ store, shop, question }: Asked): string {
  if (/[开关]门|营业|几点/.test(question) && shop.hours) return `可以这样回：“我们${shop.hours.replace('-', '到')}都在，欢迎您来。”`
  const wanted = signsOf(question.replace(/.*?问/, ''))
  const onShelf = store.all(products, { shopId: shop.id, onSale: true, deletedAt: null }).map(({ name, description }) => `${name}：${description}`)
  const lines = [...shop.tags, ...shop.profileTags, ...`${shop.intro}。${shop.story}`.split(/[。！；\n]/), ...onShelf].filter(Boolean)
  const shared = (line: string) => { const signs = signsOf(line); return [...wanted].filter(sign => signs.has(sign)).length }
  const best = lines.toSorted((a, b) => shared(b) - shared(a))[0]
  return best && wanted.size && shared(best) >= wanted.size / 2 ? `可以照店铺资料回：“${best.replace(/。$/, '')}。”`
    : '店铺资料里没写这个，照实回他就行。常有人问的，写进商户中心的“SEO画像”，小管家以后能替你答。'
}

export const standing = {
  askedByClients: {
    asked: `客人问起店里的事怎么回
      客人问有没有无糖的我咋回/客人问能不能带狗进来怎么说/人家问我们用的什么奶/客人问珍珠是不是现煮的/有人问可不可以停车/客人问有没有包间/顾客问孕妇能不能喝/客人问能刷医保卡吗/人家问要不要预约/客人问有没有儿童椅/有客人问我们几点关门怎么回/客人问糖能不能少放/人家问有没有wifi/客人问东西新不新鲜怎么答/有人问能不能开到十二点/客人问你们有什么特色/问我能不能外带
      客人老问有没有热的/我们家商品名是国产的还是进口的
      客人问商品名热量多少/人家问商品名是几个人的量`,
    answer: tellClients,
  },
  reviews: {
    asked: `客人给我打了几分/评分多少/评价怎么样/口碑怎么样/店铺评分/有多少条评价/最近有新评价吗/大家怎么说我的店/客人满意吗/好评率多少/有人评论吗/最近评价怎么样/客人评价好不好
      有差评吗/有没有人投诉/谁给了差评/客人不满意什么/差评说了什么/哪里被吐槽了/有没有不好的评价/为什么有差评/有没有人给差评/有人投诉吗/客人有什么意见/最低分的评价/客人对我们店印象怎么样/有人说我们不好吗
      有没有新评论/四星以下的有几个/客人都怎么评价我/最近有人夸我吗/好评多吗/店里口碑如何/谁评价了我/客人反馈怎么样/我的评分高吗/多少个好评/有没有人骂我/大家对我店满意吗/看看评论
      这个月有几个差评/都说了什么/五星好评有多少/最近有没有人说奶茶太甜/客人怎么评价的/有没有人说我们慢/谁写了差评/好评有几个/有没有新的差评/客人嫌什么/给我看看差评/客人对味道满意吗/最近口碑有没有变差/评分为什么掉了/大家喜欢我们什么
      有人给了三星是为什么/谁给了低分/哪里扣的分
      最近差评多吗说啥了/客人说了啥/有没有人夸/几颗星/想让客人写好评/怎么让客人写好评/没人评价怎么办/谁说我坏话
      最近的好评念给我听听/有没有人抱怨等太久/有几条差评/客人打几星/评价好的多吗/谁夸我们了/有没有说服务不好的/说味道不好的多吗/客人最不满意什么
      网上有没有人说我坏话/大家夸我们什么/人家给我打几颗星/最近有人评论没/客人对我们有啥看法/差评写了些什么/我们口碑怎样/说我们服务不好的多吗/哪个给的低分/念几条评论听听/有没有人嫌我们慢/客人觉得我们哪里好
      三星的那条说什么了/有没有人讲我们家不干净/看看别人写的评语/客人留的评论念给我听/给高分的多不多/我评分掉了吗为什么/有人说服务差吗/最新的评价是什么/客人说得最多的毛病是啥/有没有夸小桃的/几个五星/谁说我们坏话了
      给我打三分的是嫌啥/有个三分的评价我想补他一杯他叫啥/最近客人怎么说/评论里提到排队了吗/大家嫌弃我们什么/网上口碑行不行/有没有新的点评/我的星级是多少/谁给了五星
      哪个产品评分最低/大众点评上有人说我们卫生不好/哪些东西一直没人评价
      我家店评分怎么才四点几/有没有客人说我们好/最近一条评论是什么时候/客人都夸哪一款/有人说态度差吗/看看最近谁评价了/四分那条怎么说的/客人对价钱有意见吗
      有没有新差评/客人留了什么话/评价里说什么最多/我们得几分`,
    answer: tellReviews,
  },
  health: {
    asked: `健康度多少/经营健康度/店铺健康吗/店里经营状况打几分/健康分怎么这么低/经营得好不好/会员健康度怎么样/健康度为什么低/健康度怎么算的/经营体检
      店里哪方面最差/我的店经营得怎么样/店铺得分多少/给我的店打个分/经营分数/各项指标怎么样
      我的店健康吗/经营得分/哪里最弱/哪项分数低/店铺体检/健康度怎么提高/经营分是多少
      我这个店能打多少分/店铺状况/经营好不好打个分/分数怎么样/哪一项拖后腿
      我这店还行不行/我的店咋样/店里整体怎么样
      给我的店把把脉打个分/我这店体质怎么样/店里短板在哪/综合评个分/给店铺做个体检
      我店的健康分/给我打几分/这店经营得及格吗/哪一项最拖后腿
      我的店铺健康不健康/六项分别多少分/经营分为什么上不去`,
    answer: ({ store, shop }) => {
      const { score, summary, dimensions: scores } = healthOf(store, shop.id)
      return score ? `健康度${score}分，${summary}。六项里${dimensions.toSorted((a, b) => scores[a] - scores[b]).map(name => `${sides[name]}${scores[name]}`).join('、')}。` : `${summary}。`
    },
  },
  rank: {
    asked: `我在同行里排第几/和别的店比怎么样/我比别家生意好吗/同行卖得怎么样/在镇上排第几名/附近的店生意怎么样/隔壁店生意怎么样/跟别的店比我排第几/我们店在本地算好的吗/别人家卖多少
      我们店算好的吗/在本地排多少/超过了多少店/跟其他店比生意如何/附近同类店生意怎么样/我和隔壁谁生意好/全镇第几
      我的店在附近排第几/比同行强吗/本地算生意好的吗/在咸宁排第几/附近哪家生意最好/跟同行差多少/超过多少同行
      谁是我最大的竞争对手/同行有哪些
      我排老几/生意在镇上算好吗
      隔壁蜜雪一天卖多少杯/对面那家生意是不是比我好/别人家一天能收多少/隔壁店昨天卖了多少钱/对门火锅店有多少会员/旁边那家评分多少/我跟对面比哪个强/他们家一个月赚多少
      和旁边店比我怎么样/我比隔壁强吗/咱们店排名/附近店里我算第几/本地前几名
      斜对面那家面馆一天卖几碗/我们店在这条街上算好的吗/人家生意是不是比我好/全城奶茶店我排老几/隔壁一个月做多少/别的理发店收多少客人/对面今天几单/旁边新开的那家卖得怎样/同行这个月都怎么样
      同街的奶茶店都卖得怎么样/别人家有多少会员啊/隔壁家一天几单/对面的评分比我高吗/全县做得最好的是哪家/我在同行里算什么水平/他家卖得好还是我卖得好/附近哪家店最赚钱/那几家理发店客人多不多/别的店一个月收多少
      一条街上谁家最旺/别家奶茶店一天卖几多/我们排名靠前吗/对面理发店生意好不好/同行平均一天收多少/谁家会员比我多
      这条街上我排第几/附近奶茶店谁最火/隔壁今天生意怎么样`,
    answer: ({ store, shop }) => `别家卖多少我看不到，只知道名次：近30天你的收款超过了本地${aheadOf(store, shop.id, 'takings', lastMonth())}%的店，新增会员超过${aheadOf(store, shop.id, 'newMembers', lastMonth())}%。`,
  },
  shopFacts: {
    asked: `我店登记的电话和时间/我店里留的电话是多少/我们营业时间写的几点/我店的地址怎么写的/我的店铺编号是多少/我的店是哪天开通的/我店开了多久了/我们店介绍写了什么/app上我几点开门/我们人均写的多少/店名现在叫什么
      我在app上写的是几点关门/客人看到的电话是哪个号/我们地址登记的是哪条路/我什么时候加入的/店名登记的是什么
      客人看到的我们地址是哪里/我们写的几点开门/店里登记的号码是哪个/我的店现在叫什么名字/在app上我们开了几年
      客人打的是哪个电话/我店地址怎么写的来着/登记的营业时间是几点到几点`,
    answer: ({ shop }) => `${shop.name}：${[shop.hours && `营业时间${shop.hours}`, shop.phone && `电话${shop.phone}`, shop.address && `地址${shop.address}`, `${dayOf(shop.createdAt)}开通`].filter(Boolean).join('，')}。要改，在商户中心点“店铺设置”。`,
  },
  views: {
    isNow: true,
    asked: `多少人看过我的店/店铺浏览量/有多少人关注我/粉丝有几个/多少人收藏了店铺/店铺访问量/有几个人点赞/今天多少人看了我的店/有多少人看了我的店/曝光量怎么样
      我的店有人看吗/多少人点进来看过/今天有多少人浏览/有几个粉丝/关注的人多吗/多少人点赞了/店铺热度怎么样
      有人看我的店吗/多少人收藏/粉丝涨了吗/有多少人进过我的页面/浏览的人多吗/昨天多少人看过/店铺人气
      有没有人收藏我/看的人多不多
      有多少人看到我/今天几个人看了店铺/收藏数
      有几个人收藏了我们/有没有人点开看我的店/我们的主页有人逛吗/点赞的有几个/关注我们的人多不多
      今天几个人点开过我们的店/粉丝多少了/我们店有没有人关注/多少人逛过我的主页
      多少人看到过我的店/收藏我的有几个/有没有人点赞`,
    answer: ({ shop }) => `店铺页面一共被看过${shop.viewCount}次，有${shop.followCount}人关注、${shop.likeCount}人点赞。这里只有总数，没有每天的。`,
  },
  letters: {
    asked: `发的消息有几个人看了/我给会员发了消息他们看到没有/昨天发的通知有人读吗/站内信发出去多少/群发的消息有没有效果/通知有几个人点开/上次那条通知大家收到没/我发过几条站内信/客人看没看我发的消息`,
    answer: within('近30天', ({ name, from, to }, { store, shop }) => {
      const sent = store.all(notices, [{ shopId: shop.id }, sql`${notices.at} >= ${startOf(from)} and ${notices.at} < ${startOf(dayAfter(to, 1))}`])
      return sent.length ? `${name}给会员发出${sent.length}封站内信，${sent.filter(({ read }) => read).length}封有人看了。` : `${name}没有给会员发过站内信。`
    }),
  },
  cruise: {
    asked: `巡航效果怎么样/自动巡航带来多少/巡航发了几封信/自动发的信有用吗/巡航有效果吗/AI巡航转化效果如何/自动巡航赚了多少/自动发的券有人用吗/AI营销带来多少生意
      有哪些巡航规则/规则有几条/巡航规则是什么/自动规则开了哪些/巡航是干嘛的/自动巡航是什么/巡航规则分别是什么怎么配置/生意Marrowind的17条巡航规则分别是什么怎么配置
      AI帮我做了什么/自动营销是什么
      自动巡航有没有用/自动给客人发了什么/AI自动发的券/巡航开着吗/巡航是什么意思
      AI会不会乱发消息/自动发消息会不会打扰客人
      自动发的消息都发了什么/巡航今天干了什么
      自动营销效果/自动发的信有人看吗/巡航带来几单`,
    answer: ({ store, shop: { id: shopId } }) => {
      const { letters, used, revenue } = effectsOf(store, shopId, lastMonth(), byCruise)
      const rules = store.all(cruiseRules, { shopId })
      return sentences(
        letters ? `自动巡航近30天发出${letters}封站内信，带回${used}次用券，收款${money(revenue)}。` : '自动巡航会按规则替你给会员发站内信和券，近30天还没有发过。',
        rules.length && `本店有${rules.length}条规则：${rules.map(({ kind, enabled }) => `${kinds[kind].name}${enabled ? '' : '（已暂停）'}`).join('、')}。`,
        '在“生意Marrowind”里点“自动巡航”旁边的“设置”，可以开关和修改。',
      )
    },
  },
  quota: {
    asked: `AI次数还剩多少/额度用完了怎么办/我还能问你几次/AI额度还有多少/提问次数剩多少/这个月AI用了多少次/问你要钱吗/加量包怎么买
      问你问题要花钱吗/还剩几次提问/AI用完了怎么办/怎么买次数/你收费吗/免费次数有多少
      还能问你几个问题/问你一次多少钱/AI还能用几次/次数用完了/AI要钱吗/次数怎么买
      一天能问你几次/能问几次/问你有次数限制吗
      问你一次扣钱吗/我还能问你几回/跟你说话要不要花钱/次数不够了怎么加/AI的次数还有多少
      这个月还能问几个问题/跟你聊天收不收费/怎么多买几次/问多了会扣钱吗`,
    answer: ({ store, shop }) => {
      const { remaining, total } = quotaOf(store, shop.id, 'ai_chat')
      return `这个月还能问我${remaining}次（共${total}次），答不上来的不算。其他AI功能的次数在“AI消费明细”里，用完了可以在那里买加量包。`
    },
  },
  staff: {
    asked: `有几个员工/员工都有谁/哪个员工拉的人最多/店员业绩怎么样/谁推广得最好/员工推广效果/今天几个员工上班/员工带来多少会员/哪个技师最受欢迎
      陈师傅这个月做了几个钟/哪个员工业绩好/店员推广了多少人/谁拉的客最多/员工表现怎么样/哪个师傅生意好/谁做得最多
      员工谁最能干/哪个师傅业绩最好/店员带来多少客人/我有几个店员/谁最会拉客/小李这个月业绩
      有哪些员工/哪个店员最勤快
      店员小桃拉了几个客/周师傅这个月做了多少/哪个店员好/员工带了几个会员
      员工名拉了几个会员来/哪个店员拉人最厉害/小妹推广了几个/店员谁最卖力/我这几个伙计哪个最能干/登记的员工有谁
      员工名这个月拉了多少人/哪个伙计带来的客人多/我这都登记了哪些员工/小姑娘们谁推得好/员工名业绩怎么样/员工名手机号多少他今天没来上班/员工名这个月卖了多少单我要给她算提成/员工名电话/员工名这个月做了几个钟/员工名人呢怎么联系
      员工名带来几个客人/谁是推广冠军/我请的几个人表现怎么样/员工名的号码给我/店员都叫什么
      员工名和员工名谁拉的人多
      员工名拉新多不多/谁带来的会员多
      昨天我不在员工名收了多少钱/员工名今天卖了多少`,
    answer({ store, shop, question }) {
      const team = store.all(staff, { shopId: shop.id, removedAt: null }).map(person => ({ ...person, brought: figuresOf(store, person).new_member_count })).sort((a, b) => b.brought - a.brought)
      const [one, ...others] = team.filter(({ name }) => question.includes(name))
      if (others.length) return `${[one, ...others].map(({ name, brought }) => `${name}带来${brought}位新会员`).join('，')}。`
      if (one) return `${one.name}的电话是${one.phone}，带来${one.brought}位新会员。卖了多少、上了几天班，App里不记。`
      return team.length ? `登记了${team.length}位员工：${team.map(({ name, brought }) => `${name}（带来${brought}位新会员）`).join('、')}。排班和各人卖了多少没有记录。` : '还没有登记员工。排班和各人卖了多少也没有记录。'
    },
  },
} satisfies Abilities
