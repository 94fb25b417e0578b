/** What a text is to be about, also where the shop doesn't sell it. */
import { needOf } from '../../../tools/hearing/needs'
import { isRare, wordsIn } from '../../../tools/hearing/words'
import { festivalIn } from '../advice/festivals'

/** Where a text appears, whom it is for, when, how it should sound, and the shop itself are no thing that it is about. */
const NO_THING = /抢购|预告|喝|券|朋友圈|抖音|小红书|短信|微信|海报|社区|视频|广告|文案|活动|宣传|新品|新款|招牌|节日|我们|怎么|什么|客人|会员|老客|菜单|店里|促销|优惠|开业|店庆|天气|[今明雨冬夏春秋]天|商品|新菜|[我的写编想帮给来要别怕改换太代有没爱修洗剪]|一[点段句条]|到了|[店铺馆摊用起发些年了]$/

/** Some word of it stands in no table, as 甘露 does, or is something to eat, drink or buy: not half a sentence. */
export const isThing = (word: string) => word.length <= 6 && !NO_THING.test(word) && !festivalIn(word) && wordsIn(word).some(part => isRare(part) || Boolean(needOf(part)))

/** "写句杨枝甘露的广告", "卖橘子的" and "夸夸我家的豆腐". */
const ABOUT = [
  /(?:叫做?|名字是)([\p{Script=Han}]{2,8}?)(?:的|[，,。 ]|$)/u,
  /新(?:品|款|菜|口味|出的?|上的?)(?:是|叫)?([\p{Script=Han}]{2,8}?)(?:的|[，,。 写编想]|$)/u,
  /(?:写|编|来|想)\S{0,3}?(?:[句条段个]|一下)?(?:关于|推荐|介绍)?卖?([\p{Script=Han}]{2,8}?)的?(?:广告|文案|朋友圈|介绍|宣传|海报)/u,
  /(?:卖|推荐|介绍|夸夸?|新到了?|上新了?|新鲜的?|新出的?|今天有)(?:一下)?(?:我们?家?的?|我屋里的?|我们?店里?的?)?([\p{Script=Han}]{1,6}?)(?:的|[，,。 ]|$|[写编想配拍])/u,
]
/** "写个介绍，土鸡汤": alone at the end stands only what one can buy. */
const LAST = /\S[，, ](?:提一?[下到]|主?推|带上|说说)?([\p{Script=Han}]{2,6}?)的?$/u

/** What nobody knows yet. */
export const NEW = /新(?:品|款|菜|口味|产品|出|上)|上新|上市/

export function thingIn(said: string): string | undefined {
  const last = LAST.exec(said)?.[1]
  return ABOUT.map(about => about.exec(said)?.[1]).find(word => word && isThing(word)) ?? (last && isThing(last) && (NEW.test(said) || needOf(wordsIn(last).at(-1)!)) ? last : undefined)
}
