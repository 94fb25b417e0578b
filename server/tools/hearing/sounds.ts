/** Names of people that were typed by their sound. */
import { isRare } from './words'

/** The first sign of each syllable, as dictionaries order them. */
const SYLLABLES = Array.from('吖哎安肮凹八掰扳邦勹卑奔崩逼边灬憋玢冫拨逋嚓猜参仓操册岑噌叉拆觇伥抄车抻柽吃充抽出揣巛疮吹春踔呲匆凑粗汆崔村搓哒呆丹当刀得灯氐掂刁爹丁丢东都嘟端堆吨多婀诶恩儿发帆匚飞分丰缶夫旮该甘冈皋戈给根庚工勾估瓜乖关光归丨呙哈咳顸夯蒿诃黑痕亨轰侯乎花怀欢肓灰昏耠丌加戋江艽阶巾京冂纠居娟噘军咔开刊康尻苛肯吭空抠刳夸蒯宽匡亏坤扩垃来兰啷捞仂勒塄哩俩奁良撩咧拎伶溜龙娄噜娈掠抡罗妈埋颟邙猫么没门虻咪宀喵乜民名谬摸哞毪拿乃囡囔孬疒馁恁能妮拈娘鸟捏您宁妞农耨奴暖疟挪喔讴趴拍潘乓抛呸喷怦丕偏剽氕姘乒钋剖仆七掐千呛悄且亲青邛丘区悛缺逡蚺禳娆惹人扔日戎柔如阮蕤闰若仨塞三桑搔色森僧杀筛山伤捎奢谁申升尸收书刷衰闩双水吮说厶忪嗖苏狻虽孙唆他胎坍汤涛忑疼剔天佻帖厅通偷凸湍推吞乇挖歪弯汪危温翁挝乌夕虾仙乡枭些心星凶休吁轩削勋丫恹央幺掖一因应哟佣优纡鸢曰晕匝灾糌赃遭则贼怎增扎斋沾张钊蜇贞争之中州朱抓拽专妆隹肫拙孜宗邹租钻嘴尊昨')
const { compare } = new Intl.Collator('zh')
const known = new Map<string, number>()
function soundOf(sign: string): number {
  if (!known.has(sign)) known.set(sign, SYLLABLES.findLastIndex(first => compare(first, sign) <= 0))
  return known.get(sign)!
}

/** 老许, 阿成, 汪姐 */
const CALLED = /[老小阿](?!顾?客)\p{Script=Han}|\p{Script=Han}[姐哥叔姨婶总]/gu

/** People as they are called, where nobody is called as it was typed, and only one sounds like it: 老徐 for 老许. */
export const namesMended = (text: string, namesOf: () => string[]): string => text.replace(CALLED, said => {
  const names = isRare(said) ? namesOf() : []
  if (names.some(name => name.includes(said))) return said
  const [typed, other] = said
  const like = new Set<string>()
  for (const name of names) {
    for (let at = 1; at < name.length; at++) {
      const [first, last] = [name[at - 1], name[at]]
      if (first === typed ? soundOf(last) === soundOf(other) : last === other && soundOf(first) === soundOf(typed)) like.add(first + last)
    }
  }
  return like.size === 1 ? [...like][0] : said
})
