/** How the shop stands: what people say, how it does beside others, who works for it, what the app does by itself. */
import { staff } from '../accounts/tables'
import { quotaOf } from '../ai-usage/quota'
import { byCruise, effectsOf } from '../autopilot/letters'
import { kinds } from '../autopilot/rules'
import { cruiseRules } from '../autopilot/tables'
import { aheadOf } from '../figures'
import { dimensions, healthOf } from '../health'
import { reviews } from '../reviews/tables'
import { figuresOf } from '../staff/figures'
import { DAY } from '../town-time'
import { type Abilities, type Asked, money, sentences } from './ability'

const lastMonth = () => new Date(Date.now() - 30 * DAY).toISOString()
const POOR = 3

const sides = { member_activity: '会员活跃', revenue_growth: '营收增长', new_customer: '拉新', repurchase_rate: '复购', reputation: '口碑', ai_usage: 'AI使用' }

function tellReviews({ store, shop }: Asked): string {
  const told = store.all(reviews, { shopId: shop.id, published: true }, { order: '-createdAt' })
  if (!told.length) return '还没有人评价过。'
  const poor = told.filter(({ score }) => score <= POOR)
  const [newest] = told
  return `店铺评分${shop.score}分，共${told.length}条评价。最近一条${newest.score}分：“${newest.content}”${poor.length ? `${POOR}分以下的有${poor.length}条${poor[0] === newest ? '。' : `，最近的说：“${poor[0].content}”`}` : '没有差评。'}`
}

export const standing = {
  reviews: {
    asked: `客人给我打了几分/评分多少/评价怎么样/口碑怎么样/店铺评分/有多少条评价/最近有新评价吗/大家怎么说我的店/客人满意吗/好评率多少/有人评论吗/最近评价怎么样/客人评价好不好
      有差评吗/有没有人投诉/谁给了差评/客人不满意什么/差评说了什么/哪里被吐槽了/有没有不好的评价/为什么有差评/有没有人给差评/有人投诉吗/客人有什么意见/最低分的评价/客人对我们店印象怎么样/有人说我们不好吗
      有没有新评论/四星以下的有几个/客人都怎么评价我/最近有人夸我吗/好评多吗/店里口碑如何/谁评价了我/客人反馈怎么样/我的评分高吗/多少个好评/有没有人骂我/大家对我店满意吗/看看评论
      这个月有几个差评/都说了什么/五星好评有多少/最近有没有人说奶茶太甜/客人怎么评价的/有没有人说我们慢/谁写了差评/好评有几个/有没有新的差评/客人嫌什么/给我看看差评/客人对味道满意吗/最近口碑有没有变差/评分为什么掉了/大家喜欢我们什么
      有人给了三星是为什么/谁给了低分/哪里扣的分
      最近差评多吗说啥了/客人说了啥/有没有人夸/几颗星/想让客人写好评/怎么让客人写好评/没人评价怎么办/谁说我坏话
      最近的好评念给我听听/有没有人抱怨等太久/有几条差评/客人打几星/评价好的多吗/谁夸我们了/有没有说服务不好的/说味道不好的多吗/客人最不满意什么`,
    answer: tellReviews,
  },
  health: {
    asked: `健康度多少/经营健康度/店铺健康吗/店里经营状况打几分/健康分怎么这么低/经营得好不好/会员健康度怎么样/健康度为什么低/健康度怎么算的/经营体检
      店里哪方面最差/我的店经营得怎么样/店铺得分多少/给我的店打个分/经营分数/各项指标怎么样
      我的店健康吗/经营得分/哪里最弱/哪项分数低/店铺体检/健康度怎么提高/经营分是多少
      我这个店能打多少分/店铺状况/经营好不好打个分/分数怎么样/哪一项拖后腿
      我这店还行不行/我的店咋样/店里整体怎么样`,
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
      和旁边店比我怎么样/我比隔壁强吗/咱们店排名/附近店里我算第几/本地前几名`,
    answer: ({ store, shop }) => `近30天的收款超过了本地${aheadOf(store, shop.id, 'takings', lastMonth())}%的店，新增会员超过${aheadOf(store, shop.id, 'newMembers', lastMonth())}%。别家的具体数字我看不到。`,
  },
  views: {
    asked: `多少人看过我的店/店铺浏览量/有多少人关注我/粉丝有几个/多少人收藏了店铺/店铺访问量/有几个人点赞/今天多少人看了我的店/有多少人看了我的店/曝光量怎么样
      我的店有人看吗/多少人点进来看过/今天有多少人浏览/有几个粉丝/关注的人多吗/多少人点赞了/店铺热度怎么样
      有人看我的店吗/多少人收藏/粉丝涨了吗/有多少人进过我的页面/浏览的人多吗/昨天多少人看过/店铺人气
      有没有人收藏我/看的人多不多
      有多少人看到我/今天几个人看了店铺/收藏数`,
    answer: ({ shop }) => `店铺页面一共被看过${shop.viewCount}次，有${shop.followCount}人关注、${shop.likeCount}人点赞。这里只有总数，没有每天的。`,
  },
  cruise: {
    asked: `巡航效果怎么样/自动巡航带来多少/巡航发了几封信/自动发的信有用吗/巡航有效果吗/AI巡航转化效果如何/自动巡航赚了多少/自动发的券有人用吗/AI营销带来多少生意
      有哪些巡航规则/规则有几条/巡航规则是什么/自动规则开了哪些/巡航是干嘛的/自动巡航是什么/巡航规则分别是什么怎么配置/自动巡航怎么开/巡航怎么设置/生意Marrowind的17条巡航规则分别是什么怎么配置/自动发消息怎么弄
      自动巡航要不要开/巡航关掉会怎样/自动发券怎么弄/能不能自动给客人发消息/AI帮我做了什么/自动营销是什么/巡航规则怎么改
      自动巡航有没有用/自动给客人发了什么/AI自动发的券/巡航开着吗/巡航是什么意思/自动营销怎么开/能帮我自动发券吗/自动召回怎么弄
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
      一天能问你几次/能问几次/问你有次数限制吗`,
    answer: ({ store, shop }) => {
      const { remaining, total } = quotaOf(store, shop.id, 'ai_chat')
      return `这个月还能问我${remaining}次（共${total}次），答不上来的不算。其他AI功能的次数在“AI消费明细”里，用完了可以在那里买加量包。`
    },
  },
  staff: {
    asked: `有几个员工/员工都有谁/哪个员工拉的人最多/店员业绩怎么样/谁推广得最好/员工推广效果/今天几个员工上班/员工带来多少会员/哪个技师最受欢迎
      陈师傅这个月做了几个钟/哪个员工业绩好/店员推广了多少人/谁拉的客最多/员工表现怎么样/哪个师傅生意好/谁做得最多
      员工谁最能干/哪个师傅业绩最好/店员带来多少客人/我有几个店员/谁最会拉客/员工提成怎么算/小李这个月业绩
      师傅不够用了/有哪些员工/哪个店员最勤快
      店员小桃拉了几个客/周师傅这个月做了多少/哪个店员好/员工带了几个会员`,
    answer: ({ store, shop: { id: shopId } }) => {
      const team = store.all(staff, { shopId, removedAt: null }).map(person => ({ name: person.name, brought: figuresOf(store, person).new_member_count })).sort((a, b) => b.brought - a.brought)
      return team.length ? `登记了${team.length}位员工：${team.map(({ name, brought }) => `${name}（带来${brought}位新会员）`).join('、')}。排班和技师的业绩没有记录。` : '还没有登记员工。排班和技师的业绩也没有记录。'
    },
  },
} satisfies Abilities
