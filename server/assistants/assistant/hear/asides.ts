/** What somebody says besides what they look for. */

const cautions: [asked: RegExp, words: string][] = [
  [/帮我?[^ ]{0,4}[订约定]|[订约](?:个|一个|一下|明|今|后|周)|想[订约]|(?<![要用能])预[订约]/, '我不能替你订，进店点“立即预约”，或者直接打电话。'],
  [/怀孕|孕妇|坐月子|手术后|刚手术|高血压|心脏病|糖尿病/, '身体特殊的时候能不能做、能不能吃，先问医生，也和店家说清楚。'],
  [/自取|自提|自己[来去过]+[取拿]/, '可以自己去拿：下单时选“到店自取”。'],
  [/[灶炉锅](?:[^，。 不没]{0,4}着|[^，。 ]{0,3}没关)/, '灶上一冒烟，马上打119。'],
  [/过敏|忌口|咖啡因/, '配料我看不到，过敏的事点单前一定要和店家说清楚。'],
]

const PLACE = /(店|超市|馆|市场)(?!.*(多少钱|卖))|在哪|几点|怎么走|电话|地址/

/** "书店几点关" and "24小时便利店" are about the shop, not about its goods. */
export const isOfPlace = (text: string) => PLACE.test(text)

/** What the records can't answer for, in words. */
export const cautionsIn = (text: string) => cautions.flatMap(([asked, words]) => asked.test(text) ? words : [])
