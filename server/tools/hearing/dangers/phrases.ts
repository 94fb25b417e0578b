/** The small language in which dangers are written, so that a line reads like what people say. */
const CLOSE = '小孩|老人|爷爷|奶奶|外公|外婆|[爸妈]+|父亲|母亲|爱人|儿子|女儿|闺女|丫头|妹妹|弟弟|孙子|孙女|朋友'

const signs: Record<string, string> = {
  '……': '.{0,10}',
  '…': '.{0,5}',
  亲: `(?:${CLOSE}|同学)`,
  谁: `(?:${CLOSE}|客人|顾客|员工|同事|邻居|有人|一个人|他|她|我)`,
  众: `(?:${CLOSE}|毛毛|婴儿|老头子?|老太太?|老娘|老汉|爹爹|婆婆|大爷|大叔|大姐|阿姨|[叔伯舅姑姨婶]|堂客|哥哥?|姐姐?|弟|妹|姑娘|女孩|男孩|女生|男生|[男女]的|客人|顾客|员工|工人|工友|师傅|司机|同事|同学|学生|室友|邻居|有人|个人|人)`,
  凶: '(?:刀子?|剪刀|斧头?|锄头|扳手|棍子?|锤子?|硫酸|酒瓶)',
  '✗': '(?:农药|敌敌畏|百草枯|洁厕|消毒[液水]|洗衣液|凝珠|清洁剂|汽油|84|洗洁精|老鼠药|蟑螂药|洗衣粉|洗碗块|肥皂|花露水|打火机.{0,2}油|香水|油漆|洗发水|沐浴露|蚊香液|卫生球|干燥剂|电池|磁铁|硬币|珠子|玻璃|过期药|过期的药|除草剂|草甘膦|敌杀死|甲醇|草酸|稀释剂|假酒|柴油|防冻液|洗甲水|指甲油|杀虫剂|风油精|水银|药水|洗手液|洗衣球|体温计|温度计|磁力珠)',
  '✚': '(?:头|胸|胸口|心口|心脏|肚子|小腹|胃|牙|眼睛|耳朵|喉咙|嗓子|膝盖|脚踝|关节|骨头|肋骨)',
}

/**
 * Phrases, separated by blanks, that are looked for in what `plainly` leaves of a sentence: 伢 and 宝宝 are 小孩 there, 老公 is 爱人, 屋里 is 家里, and commas are gone.
 * "…" stands for up to five characters and "……" for up to ten, (火苗/浓烟) for one of these words;
 * 亲 for somebody close, 谁 for anybody, 众 for still more people, where what happens leaves no doubt; ✗ for what nobody should swallow, ✚ for a part of the body that hurts, 凶 for a weapon.
 * A line may begin with the name of its kind: "浓烟：".
 */
export const phrases = (list: string) => new RegExp(list.replace(/^.*：/gm, '').trim().split(/\s+/)
  .map(phrase => phrase.replace(/\((?!\?)/g, '(?:').replaceAll('/', '|').replace(/……|[…谁众亲✗✚凶]/g, sign => signs[sign])).join('|'), 'g')
