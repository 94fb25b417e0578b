/** Names for what is new, from what it is made of. */
/** "红枣姜茶想个名字", "新品桑葚酸奶", "跟藕有关的". */
const THINGS = [/有([\p{Script=Han}]{2,3})[和跟有]/u, /新品(?!叫|取|起|名|怎)([\p{Script=Han}]{2,6}?)(?:之类|这种|你|想|取|起|[，,。 ]|$)/u, /(?:跟|和|用)([\p{Script=Han}]{1,5}?)(?:有关|做)/u, /^(?:帮我|给我|请)?给?(?:我们?家?的?)?([\p{Script=Han}]{2,6}?)(?:配\S+|的)?[，, ]*(?:想|取|起|搞|叫)/u]
/**
 * A word caught by the patterns above that holds any of these is part of the request, not a
 * product.
 */
const NO_THING = /新品|新菜|套餐|商品|五个|菜名|店|活动|帮我|怎么|什么|能不能|我们|给我|请|[想取起名写]/

export function namesFor(said: string): string {
  const three = (names: string[]) => `三个名字你挑：${names.join('、')}。`
  if (/店名|名号|[给帮].{0,3}店/.test(said)) return `${three(['老街__铺', '__（你的姓）记', '巷口__'])}空着的写你的姓或卖的东西。挑叫得顺口、一听就知道卖什么的；定了先查一下有没有人注册过。`
  if (/活动/.test(said)) return three(['街坊开心日', '老板请客周', '来了就有份'])
  if (/套餐|双人|拼盘|搭/.test(said)) return three(['老街双人份', '全家福', '老板的拿手几样'])
  // The patterns run in order and the first catch that passes `NO_THING` wins: "红枣姜茶想个名字" gives
  // 红枣姜茶, hence 老街红枣姜茶. With none left, the names are general ones.
  const thing = THINGS.map(named => named.exec(said)?.[1]).find(word => word && !NO_THING.test(word))
  return `${thing ? three([`老街${thing}`, `今日份${thing}`, `${thing}小满足`]) : three(['今日小确幸', '老街一口鲜', '下午第一份'])}把用的料留在名字里，客人一看就懂。`
}
