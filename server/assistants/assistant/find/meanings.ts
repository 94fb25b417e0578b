/** What people ask of a shop and what shops write, where both mean the same in other words. */

import { amenities, type Amenity } from '../../../tools/hearing/conditions'
import { hoursIn } from '../../../tools/hearing/hours'
import { type Kind, measuresIn } from '../../../tools/hearing/measures'
import type { Line } from './lines'

export interface Topic {
  said: RegExp
  /** Whether a line tells of it. */
  told: (line: Line) => boolean
  /** It is no subject, but how the answer must look: so long, so many, somebody. */
  isForm?: true
  /** Where no line tells of it, the opening hours do. */
  mayLack?: true
  /** What a thing or a place should have. */
  isWish?: true
  /** Speaks for a line, though others may answer without. */
  isAside?: true
}

/** What is asked about, and not only how long or for whom. */
export const isSubject = ({ isForm, isAside }: Topic) => !isForm && !isAside

/** The same words serve for the question and for the line that answers it. */
/** Whether it is there in time. */
const IN_TIME = /(?:今天|今晚|明天)[取拿](?=吗)|(?:今天|今晚|明天|现在|马上|立刻|点)[^ ]{0,6}(?:[取拿到吃喝做])[^ ]{0,2}[得到上好]|来得及|来得快|快不快|多久[^ ]{0,2}[到来]|几分钟[^ ]{0,2}[到来]|什么时候到/
const rows: Record<string, RegExp | [said: RegExp, told: RegExp]> = {
  酒后: /[喝饮][^，。 ]{0,3}酒|酒后|醉/,
  怀孕: /怀[了着]?孕|孕[期妇]|怀[了着](?=小|宝|$| )/,
  饭后: /饭后|吃[完过][^，。 ]{0,3}饭|刚吃/,
  伤病: /手术|开刀|术后|骨折|绝育/,
  过敏: /过敏|敏感|皮肤测试/,
  停车: /停[^，。 ]{0,6}车|车[^，。 ]{0,3}停|停车|车位/,
  包赔: /赔|(?<![会不最弄])坏(?!境)|烂|碎/,
  退换: /退(?!休|役)|[能可给还]换(?!成)|换[人货]|换一/,
  返工: /不满意|不干净|返工|没[弄做打]?[^，。 ]{0,2}(?:好|干净)|免费修|修剪一次|觉得不对|再堵|又堵|剪坏|不合适/,
  保修: /保修|又坏|还管/,
  送货: /送(?:货|到|达|上[门楼]|不送(?=$|[ 货得到上过去来外家])|过来|过去|去|来|家)|配送|(?<!寄)送(?= |$)|免费送|包邮|邮寄|寄/,
  宠物: /宠物|狗|猫|犬/,
  自带: /自带|自备|自己[^ ]{0,2}[准备带买]|要准备|我[们]?(?:准备|带)|[要用请]带|包(?=[锁料工配])|提供|给不给|免费借|我们带|由[^，。 ]{1,5}准备/,
  预订: /(?<!勿)预[订约定]|提前[^，。 ]*[订约]|订(?:位|座|桌|得|个|整|好|$)|先[^ ]{0,4}[订约]|直接[过来]?去|直接来/,
  取消: /取消|退订|不[来去]了/,
  证件: /证[件明书]|有[^，。 ]{0,3}证|证(?=$|[ 挂吗不没])|身份证/,
  付款: /现金|扫码|刷卡|微信|支付宝/,
  洗澡: /淋浴|冲澡|洗(?:个|完)?澡|冲凉/,
  打包: /打包|外带|带走|带[^，。 ]{0,4}回/,
  卫生: /干净|卫生|消毒|一[客人]一|一次性|套一|换一套/,
  吃辣: /辣/,
  甜度: /糖(?!水)|甜/,
  插座: /插[座头]|充电(?!器)/,
  排队: /排队|高峰|人(?!均)[^ ，]{0,2}(?:多(?!少)|挤)/,
  手重: /手重|力气大|重一点|重点|大力/,
  损伤: /弄坏|不伤|伤[^，。 ]{0,2}锁/,
  切好: /切(?:好|盒|片|块|一下|开)/,
  接送: /接送|[来去门][^ ]{0,3}接(?!受|待|单)/,
  试用: /试[听喝用穿吃]|先听|先[尝喝吃试用][^，。 ]{0,3}再[买付订]|尝一/,
  手轻: /手轻|力道轻|轻一点|轻点|怕疼/,
  零基础: /零基础|新手|第一次(?!半)|没有?(?:学|[练做])过|没基础/,
  发票: /发票/,
  加价: [/加价|乱收|坐地起价|宰客/, /一口价|不加钱|最后价|明码/],
  包场: /包场/,
  包间: /包间|包厢|雅间|单人间/,
  赶上: [IN_TIME, /提前.{1,4}(?:小时|天)|小时.{0,5}[取送]|(?:分钟|小时)[送可]?到/],
  不成: [/[修弄搞通开查]不[好了通开掉]/, /[修弄搞通开查]不[好了通开掉]|不通|报价|报了价/],
  冷藏: /冷藏|[放存留][^，。 ]{0,4}天|当天吃完|隔夜|保质|存放|放哪|怎么放/,
  办卡: /办[年季月]?卡|年卡/,
  电梯: /电梯/,
  另算: [/另外?[^ ]{0,2}[算收付买]|(?:含|包)不(?:含|包)|包含/, /含|另算|自备|另收|全包/],
  指定: /指定|[选挑]师傅|约谁|可约发型师|面试|见一?[见面]/,
  当天: /当天[约来]|今天[^ ]{0,3}来[得吗不]|马上[^ ]{0,2}来/,
  点单: [/点得[到上]|[还能]点[单餐菜]|停止点/, /点单|点餐/],
  限量: /限量|卖完|售罄|还有没有|还有得?[^ ]{0,5}[吗不没]$/,
  新鲜: /新鲜|当天现|现[做切磨杀炸]|饲料|放养/,
}

/** What also speaks for a line. */
const asides: [said: RegExp, told: RegExp][] = [
  [/[要收加花给][^ ]{0,5}[钱费]|免费|跑腿费|服务费/, /免费|不[收加另]|\d元|收费|就免/], [/小孩/, /孩子|儿童|宝宝|婴儿/],
  [/送(?:货|到|达|上[门楼]|过来|过去|家里)|配送|运费|跑腿费/, /免费送|包邮|送货/],
  [/写[^ ]{0,4}(?:名字?|字|卡片?|祝福)/, /写|贺卡|卡片/],
  [/加[^ ]{0,2}钱|另外/, /加|另/],
]

const holds = (of: Kind) => ({ text }: Line) => measuresIn(text).some(measure => measure.of === of)
/** What a line must tell that answers "要多久" or "哪个师傅". */
const forms: [said: RegExp, told: (line: Line) => boolean][] = [
  [/[多几]久|要[^ ]{0,6}(?:小时|分钟|钟头)[吗不]|多长(?:时间|(?= |$))|几分钟|几天|几个?小时|多少(?:时间|分钟|天|年)/, holds('time')],
  [/几个人|多少人|几个小孩|多少个小孩|够几/, holds('people')], [/多大(?!的?[狗包])|几岁/, holds('age')], [/几辆|几台车/, holds('cars')],
  [/谁|擅长|有没有[^ ]*(?:师傅|老师|教练)|哪(?:个|一?位)(?:师傅|老师|技师|发型师|教练|阿姨)|哪个[^ ]{0,4}[手好]/, ({ from }) => from === 'people'],
  [/几点(?!钟?[^ ]{0,2}[开关没收]|以后)/, ({ text }) => hoursIn(text).all.length > 0],
  [/多少度|几度/, ({ text }) => text.includes('度')],
  [/哪[几一]?天|星期几|周几/, ({ text }) => /周[一二三四五六日]|星期|每天/.test(text)],
]

const topics: Topic[] = [
  ...Object.values(rows).map(row => {
    const [said, told] = Array.isArray(row) ? row : [row, row]
    return { said, told: ({ text }: Line) => told.test(text), ...said === IN_TIME && { mayLack: true as const } }
  }),
  ...asides.map(([said, told]) => ({ said, told: ({ text }: Line) => told.test(text), isAside: true as const })),
  ...forms.map(([said, told]) => ({ said, told, isForm: true as const })),
]

/** What places have or allow is known by its own words: "喂奶" asks for a 母婴室. */
const amenityTopics = new Map<Amenity, Topic>()
function topicOf({ word, means }: { word: string; means: Amenity }): Topic {
  const topic = amenityTopics.get(means) ?? { said: new RegExp(word), isWish: true as const, told: ({ text }: Line) => means.found.some(known => text.includes(known)) }
  amenityTopics.set(means, topic)
  return topic
}

export function topicsIn(text: string, words: string[]): Topic[] {
  const found = topics.filter(({ said }) => said.test(text))
  return [...found, ...amenities.in(words).filter(({ word, means }) => !found.some(({ said }) => said.test(word) || said.test(means.found[0]))).map(topicOf)]
}
