/**
 * What merchants speak of, and what they want done with it, however they call it.
 * A fixed answer is known by these and by both together, beside its words: "小丸子先藏起来" is like "怎么下架商品".
 */
const things: Record<string, RegExp> = {
  coupon: /券|满减|代金|满.{1,3}减/, packet: /红包/, card: /会员卡|储值|次卡|杯卡|充值卡|办卡|开卡|卡里|这张卡|的卡/, recharge: /充值?(?:[\d一二两三四五六七八九]|值|钱|了)/, letter: /站内信|短信|群发|消息|通知|写?封信/, post: /帖|动态|自媒体|社区/,
  staff: /员工|店员|小工|兼职|店长|服务员|师傅/, poster: /海报|推广码/, voice: /播报|声音|响|报钱/, code: /收款码|二维码|付款码|的码|扫码/, order: /订单|预[订约定]|下单|约[了的]|订了|单子|接单/, review: /评价|差评|好评|评分|星/,
  product: /商品|奶茶|柠檬茶|菜|饮料|小[吃丸]|新品|这款|哪款|东西/, category: /分类|类别|[这那]一类/, stock: /库存|份数/, price: /价|涨|降|便宜|贵/, hours: /营业时间|开门|关门|打烊|几点|早关|晚开/, member: /会员|入会/, regular: /[老熟常]客|回头客|老顾客/, newcomer: /新[人客]|新会员/,
  bank: /银行|到账|提现|结算/, login: /密码|登录?|账号/, page: /店名|地址|电话|简介|头像|照片/, cruise: /自动|巡航|机器人/, delivery: /外卖|配送|送货|送到/, fee: /多少钱|手续费|抽成|收费/, points: /积分|等级/, birthday: /生日/,
}
const deeds: Record<string, RegExp> = {
  stop: /停|关掉|关了|下架|藏|撤|先不|不卖|别让|取消|不想要?让/, change: /改|换|调[成到低高]|变成/, make: /建|添加|加[个上一]|新增|[弄搞做][个张一]|录|设置?/, delete: /删|去掉|清掉/, give: /发|送/, find: /看|查|在哪|找/, back: /退/, limit: /只[给想让能限在卖]|限|仅|不给/,
  again: /恢复|重新|再[上开卖放]|回来/, later: /定时|到时|过后|以后再|过完/, prolong: /延|过期|到期/, pass: /转|给别人|给朋友|过户/, join: /合并|叠加|一起用|同时用/, write: /写|编|拟|想[句几两]/,
  why: /为[什啥何么]|怎么(?:没|老|会|还|都|不|越|突然)|回事|怎么.{1,8}(?:没|不|少|差)/, ought: /要不要|该不该|值[不得]|划[得不算]|还是|哪个好|行不行|好不好/, which: /哪[张个款种样天]/, may: /能不能|可不可以|可以|能.{1,9}[吗不]/, how: /怎么|如何|咋/,
}

const saidIn = (words: Record<string, RegExp>, text: string) => Object.keys(words).filter(name => words[name].test(text))

export function deedsIn(text: string): string[] {
  const [meant, wanted] = [saidIn(things, text), saidIn(deeds, text)]
  return [...meant, ...wanted, ...meant.flatMap(thing => wanted.map(deed => `${deed} ${thing}`))]
}
