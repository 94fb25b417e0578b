/** What people ask of a shop and what shops write, where both mean the same in other words. */

import { amenities, type Amenity } from '../../../tools/hearing/conditions'

export interface Topic {
  /** How it is called where nobody writes of it. */
  name: string
  said: RegExp
  /** What a line says that tells of it. */
  told: RegExp
}

/** The same words serve for the question and for the line that answers it. */
const rows: Record<string, RegExp> = {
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
  送货: /送(?:货|到|达|上[门楼]|不送|过来|过去|家里)|配送|免费送|包邮|邮寄|寄/,
  自取: /自[取提]|自己[来去过]*[取拿]|到店[取拿]/,
  宠物: /宠物|狗|猫|犬/,
  自带: /自带|自备|自己[准备带]|[要用请]带|我们带|由[^，。 ]{1,5}准备/,
  预订: /预[订约定]|提前[^，。 ]*[订约]|订(?:位|座|桌|得|个|整|好)|先约|直接[过来]?去|直接来/,
  取消: /取消|退订|不[来去]了/,
  请假: /请假|补课/,
  迟到: /迟到|晚到|来晚|才到/,
  证件: /证[件明书]|有[^，。 ]{0,3}证|证(?=$|[ 挂吗不没])|身份证/,
  付款: /现金|扫码|刷卡|微信|支付宝/,
  洗澡: /淋浴|洗(?:个|完)?澡|冲凉/,
  打包: /打包|外带|带走|带[^，。 ]{0,4}回/,
  卫生: /干净|卫生|消毒|一[客人]一|一次性|套一|换一套/,
  吃辣: /辣/,
  甜度: /糖(?!水)|甜/,
  插座: /插[座头]|充电(?!器)/,
  上网: /wifi|无线网|上网/i,
  排队: /排队|高峰/,
  手轻: /手轻|力道轻|轻一点|轻点|怕疼/,
  手重: /手重|力气大|重一点|重点|大力/,
  零基础: /零基础|新手|第一次(?!半)|没有?(?:学|[练做])过|没基础/,
  发票: /发票/,
  包间: /包间|包厢|雅间|单人间/,
  河景: /河景|[看对][^，。 ]{0,2}(?:河|江)/,
  不成: /[修弄搞通开查]不[好了通开掉]|不通/,
  损伤: /弄坏|不伤|伤[^，。 ]{0,2}锁/,
  包场: /包场/,
  冷藏: /冷藏|[放存留][^，。 ]{0,4}天|当天吃完|隔夜|保质|存放|放哪|怎么放/,
  办卡: /办[年季月]?卡|年卡/,
  电梯: /电梯/,
  切好: /切(?:好|盒|片|块|一下|开)/,
  指定: /指定|[选挑]师傅|约谁|可约发型师|面试/,
  当天: /当天[约来]|今天[^ ]{0,3}来[得吗不]|马上[^ ]{0,2}来/,
  限量: /限量|卖完|售罄|还有没有|还有得?[^ ]{0,5}[吗不没]$/,
  旁观: /[看守][着得]|全程|旁边/,
  图样: /带图|图片|照片|图案/,
  接送: /接送|来[^ ]{0,3}接/,
  新鲜: /新鲜|当天现|现[做切磨杀炸]|饲料|放养/,
  试用: /试[听喝用穿吃]|先[尝喝吃试用][^，。 ]{0,3}再[买付订]|尝一/,
}

const topics = Object.entries(rows).map(([name, said]): Topic => ({ name, said, told: said }))

/** What places have or allow is known by its own words: "喂奶" asks for a 母婴室. */
const amenityTopics = new Map<Amenity, Topic>()
function topicOf({ word, means }: { word: string; means: Amenity }): Topic {
  const topic = amenityTopics.get(means) ?? { name: means.name, said: new RegExp(word), told: new RegExp(means.found.join('|')) }
  amenityTopics.set(means, topic)
  return topic
}

export function topicsIn(text: string, words: string[]): Topic[] {
  const found = topics.filter(({ said }) => said.test(text))
  return [...found, ...amenities.in(words).filter(({ word, means }) => !found.some(({ said }) => said.test(word) || said.test(means.found[0]))).map(topicOf)]
}

/** For whom it is: that alone asks nothing. */
export const CHILDREN = /小孩|孩子|儿童|宝宝|婴儿/
