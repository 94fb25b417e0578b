/** Ready-made sets of categories, and the words by which a description of a shop calls for one. */
interface CategoryTemplate { id: number; name: string; description: string; categories: string[]; words: RegExp }

const templates: [name: string, description: string, categories: string, words: RegExp][] = [
  ['中餐馆', '家常菜、酒楼、农家乐', '招牌菜 热菜 凉菜 汤羹 主食 酒水', /餐馆|饭店|饭馆|酒楼|家常菜|农家|炒菜|中餐|湘菜|川菜|餐厅/],
  ['早点小吃', '面馆、包子铺、小吃店', '招牌小吃 粉面 包点 粥类 饮品', /早点|早餐|过早|包子|面馆|面条|粉店|热干面|小吃|馄饨|饺子/],
  ['火锅烧烤', '火锅、串串、烧烤、夜宵', '锅底 荤菜 素菜 烤串 主食 酒水', /火锅|串串|烧烤|烤肉|夜宵|小龙虾/],
  ['卤菜熟食', '卤味、凉拌菜、熟食', '卤肉 卤禽 卤素菜 凉拌菜 礼盒', /卤|熟食|鸭脖|凉拌/],
  ['奶茶咖啡', '奶茶、果茶、咖啡', '招牌推荐 奶茶 果茶 咖啡 小食 加料', /奶茶|茶饮|果茶|咖啡|饮品|冷饮/],
  ['蛋糕甜品', '烘焙、蛋糕、糖水', '生日蛋糕 面包 西点 糖水 礼盒', /蛋糕|烘焙|面包|甜品|糖水|西点/],
  ['水果生鲜', '水果店、菜店、肉铺', '时令水果 进口水果 蔬菜 肉禽蛋 水产 礼盒', /水果|果蔬|生鲜|蔬菜|菜店|肉铺|海鲜|水产/],
  ['超市便利店', '超市、便利店、杂货', '粮油调味 休闲零食 酒水饮料 日用百货 个护清洁', /超市|便利|杂货|百货|小卖|零食|粮油/],
  ['服装鞋帽', '女装、男装、童装、鞋包', '新品 女装 男装 童装 鞋靴 配饰', /服装|女装|男装|童装|衣服|鞋|内衣|箱包/],
  ['理发店', '剪发、染烫、护理', '洗剪吹 烫发 染发 护发 造型', /理发|剪发|美发|发型|造型|染发|烫发/],
  ['美容店', '皮肤护理、美体', '面部护理 身体护理 祛痘 脱毛 套餐', /美容|护肤|皮肤|美体|祛痘/],
  ['美甲美睫', '美甲、美睫、手足护理', '纯色美甲 款式美甲 美睫 手足护理', /美甲|美睫|睫毛/],
  ['推拿足浴', '按摩、足疗、养生', '肩颈 全身推拿 足疗 艾灸 套餐', /推拿|按摩|足浴|足疗|养生|艾灸|spa/i],
  ['家政服务', '保洁、月嫂、搬家', '日常保洁 深度保洁 家电清洗 保姆月嫂 搬家', /家政|保洁|清洁|保姆|月嫂|搬家|清洗/],
  ['维修服务', '家电、水电、开锁', '家电维修 水电维修 管道疏通 开锁换锁 安装', /维修|修理|水电|疏通|开锁|安装/],
  ['宠物店', '宠物用品与护理', '洗护美容 主粮 零食 用品 寄养', /宠物|猫|狗/],
  ['汽车服务', '洗车、保养、美容', '洗车 保养 美容 轮胎 维修', /洗车|汽车|汽修|修车|轮胎/],
  ['培训教育', '课程、兴趣班', '体验课 单次课 课程包 教材', /培训|教育|课程|兴趣班|舞蹈|书法|画画|钢琴/],
]

export const categoryTemplates: CategoryTemplate[] = templates.map(([name, description, categories, words], index) =>
  ({ id: index + 1, name, description, categories: categories.split(' '), words }))

/** What the shop's own words call for, by the first that they name. */
export function templateFor(description: string): CategoryTemplate | undefined {
  const places = categoryTemplates.map(template => ({ template, place: description.search(template.words) }))
  return places.filter(({ place }) => place >= 0).sort((a, b) => a.place - b.place)[0]?.template
}
