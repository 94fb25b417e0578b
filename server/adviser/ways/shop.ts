/** The shop itself: what it shows of itself, when it is closed, a second one, and its end. */
import { standingOf } from '../../cards/record'
import { cards } from '../../cards/tables'
import { type Abilities, leads, money } from '../ability'

/**
 * Apart from howClose, which looks into the shop's cards, these are fixed texts. They quote
 * buttons and headings word for word, so renaming one in the app means changing it here too. The
 * pattern for pictures ignores case, so LOGO is found as well.
 */
export const shopWays = {
  howRest: leads('App里没有“休息中”的开关，关门时客人还是能下单。可以这样：在“店铺设置”的简介最前面写上哪天到哪天休息；在“商品管理”把商品先“下架”，就没人能点了；再给会员发条站内信（“生意Marrowind”→“标签”→“精准营销”）。',
  ),
  howShop: leads('在商户中心点“店铺设置”：店名、头像、简介、电话、地址、营业时间和封面都在里面，改完点“保存修改”。',
    [
      [/营业时间|[开关]门|打烊|点[才关开]|凌晨/, '在商户中心点“店铺设置”，往下拉到“地址与营业”，改好开门和关门的时间，点“保存修改”。每天是同一个时间，不能按星期分开设。'],
      [/地址|搬|导航|地图|位置|换地方/, '在商户中心点“店铺设置”，在“地址与营业”里重新定位、改好地址，点“保存修改”，地图和导航就跟着变。'],
      [/电话|号码|打不通/, '在商户中心点“店铺设置”，“联系信息”里的“客服电话”是客人看到的，改完点“保存修改”。'],
      [/图|照片|封面|门[头脸]|头像|logo/i, '在商户中心点“店铺设置”：最上面换“店铺Logo”，最下面换“店铺封面”，再点“保存修改”。'],
    ],
  ),
  howLicence: leads('证件到期、变更或补办，去当地政务服务大厅（市场监管窗口）；健康证去疾控中心或指定医院。App里没有更换证件的页面，新证办好后发给帮你入驻的合伙人，请他替你更新。',
  ),
  howSecondShop: leads('一个商户账号管一家店，新店要另外申请：先在商户中心最下面点“退出登录”，回到居民首页，在“我的”里点“商户入驻”，填新店资料，再设一个新的登录账号。两家店的账和会员是分开的。',
  ),
  howClose: {
    answer({ store, shop }) {
      // Adds up what customers still have on their cards. The standing is worked out by
      // standingOf, so it is filtered here and not in the query. Balances of 5000 and 3000 with
      // status 1 and 2000 with another status make 8000. No cards make 0.
      const held = store.all(cards, { shopId: shop.id, disabled: false }).filter(card => standingOf(card).status === 1).reduce((sum, { balance }) => sum + balance, 0)
      // The clause about paying back or taking over the cards appears only if some balance is
      // left.
      return `注销和转让在App里点不了，要请帮你入驻的合伙人办。先办两件事：${held ? `客人的会员卡里还有${money(held)}，退给他们，或者和接手的人说好继续认；` : ''}和房东说好能不能转租。想找人接手，可以在社区发个帖子。`
    },
  },
  howIndustry: leads('商户中心的“业态设置”决定有哪些功能：选对行业，会员卡、次卡、充值方案就会出现。列表里写着“未开通”的由平台授权，请联系帮你入驻的合伙人。',
  ),
  howSeo: leads('在商户中心点“SEO画像”，点“一键AI丰满”，再把招牌、设施（包间、停车、插座）和适合谁写清楚：居民搜索和问小管家时，就是按这些找到你的。固定排在第一位的办法没有。',
  ),
  howSeeShop: leads('回到居民首页，搜你的店名点进去，看到的就和客人一样，点“分享”就能转给别人。带二维码的海报在“员工推广”里，点员工那一行的“海报”，客人扫了就成为会员。',
  ),
} satisfies Abilities
