/**
 * What people need of a town, also what this one lacks. To teach the assistant a new need, add a row: how people say it, and the words by which shops have it.
 * A thing that is bought, mended, cleaned or carried stands in `things`: what is done with it decides who helps.
 */
import { Glossary, listed } from '../hearing/words'
import type { CategoryId } from '../shops/categories'

export interface Need {
  /** As an answer calls it. */
  name: string
  /** What is done with it. What is bought shows products, everything else shops. */
  verb: '吃' | '喝' | '买' | '找'
  /** Words in the name, tags or menu of a shop. A need without them is content with everything in its categories. */
  found: string[]
  categories?: CategoryId[]
  /** Words in what neighbours offer each other. */
  neighbours: string[]
  /** Where to look while the town has none. */
  instead?: string
  /** What comes closest while the town has none. */
  kin?: string
}

interface Row {
  /** Its names, and what is said by nobody who wants anything else. */
  said?: string
  /** Ways to put it that count only where nothing is named. */
  hints?: string
  /** Single goods that such a shop may have though it doesn't list them. */
  goods?: string
  found?: string
  categories?: CategoryId[]
  neighbours?: string
  instead?: string
  kin?: string
}

const MAP = '手机地图查得准'

const food: CategoryId[] = [17]

const rows: Record<Need['verb'], Record<string, Row>> = {
  吃: {
    早餐: { said: '早餐 早点 早饭 过早 早点铺 早饭店 早茶 早市摊 包子 豆浆 油条 豆皮 面窝 蛋酒 烧麦 肉包 豆腐脑 糯米鸡 馒头 蒸饺 煎饼 鸡蛋灌饼 生煎 花卷 早餐店 早点摊', hints: '吃早', found: '过早 早点 热干面 豆皮', categories: food },
    夜宵: { said: '夜宵 宵夜 深夜食堂 夜市 大排档 宵夜摊', hints: '半夜吃 大半夜吃 半夜饿 凌晨吃 通宵吃 夜里吃', found: '夜宵 烧烤 夜市 凌晨' },
    火锅: { said: '火锅 涮肉 涮锅 鸳鸯锅 串串 涮羊肉 麻辣烫 打边炉 牛油锅 毛肚 羊肉锅 暖锅 涮菜 冒菜 干锅', found: '火锅' },
    烧烤: { said: '烧烤 烤串 撸串 烤肉 羊肉串 烤翅 吃串 烧烤摊 串儿 烤羊 烤茄子 烤生蚝 烤鸡翅', found: '烧烤 烤串 羊肉串' },
    粉面: { said: '面条 吃面 面馆 拉面 吃粉 嗦粉 粉面 米线 面 粉 米粉 牛肉面 热干面 汤面 粉馆 牛肉粉 汤粉 牛杂粉 刀削面 炸酱面 小面 臊子面 面食 凉面 炒面 炒粉 宽粉 面摊 面店 粉店 兰州拉面 重庆小面', found: '热干面 汤面 米粉 牛杂粉', categories: food },
    螺蛳粉: { said: '螺蛳粉 螺丝粉 螺狮粉', found: '螺蛳粉', kin: '粉面' }, 酸辣粉: { said: '酸辣粉', found: '酸辣粉', kin: '粉面' },
    小龙虾: { said: '小龙虾 龙虾 虾子 油焖虾', found: '小龙虾' },
    鱼: { said: '吃鱼 鱼馆 江鲜 河鲜 烤鱼 鱼 武昌鱼 鱼丸 水煮鱼 酸菜鱼 鱼火锅', found: '鱼', categories: food }, 海鲜: { said: '海鲜 螃蟹 虾蟹 大闸蟹 生蚝 扇贝', found: '海鲜 蟹', kin: '鱼' },
    粥: { said: '粥 稀饭 白粥 喝粥 皮蛋粥', found: '粥 稀饭', kin: '早餐' }, 饺子: { said: '饺子 水饺 馄饨 煎饺 抄手 云吞', found: '饺 馄饨' },
    披萨: { said: '披萨 比萨 意大利面 西餐 牛排 西餐厅', found: '披萨 牛排 西餐' }, 炸鸡汉堡: { said: '汉堡 炸鸡 薯条 肯德基 麦当劳 鸡排 华莱士', found: '汉堡 炸鸡 鸡排', kin: '烧烤' },
    日韩料理: { said: '寿司 日料 日本料理 韩国料理 韩餐 韩料 泰国菜 石锅拌饭 刺身', found: '寿司 日料 韩国 泰国' }, 自助餐: { said: '自助餐 自助', found: '自助', kin: '火锅' }, 清真菜: { said: '清真 回民', found: '清真' },
    素食: { said: '素食 素菜 吃素 斋饭 素菜馆 不吃肉', found: '素馅 素食 素拼 时蔬 竹笋 红菜薹', categories: food }, 卤味: { said: '鸭脖 卤味 卤菜 鸭头 周黑鸭 凉菜 熟食 烤鸭 绝味', found: '鸭脖 卤味 卤菜 熟食' },
    家常菜: { said: '家常菜 湖北菜 本地菜 特色菜 炒菜 农家菜 中餐 土菜 下馆子 小炒 红烧肉 土菜馆 菜馆 农家乐 下饭菜 地道菜 当地菜 地方菜 小饭馆 盖浇饭 炒饭 米饭 藕汤馆', hints: '当地特色 地道 家常味道 招待外地', found: '湖北菜 家常 热菜', categories: food },
    辣的: { said: '川菜 湘菜 重口味 麻辣 香辣 川湘菜', hints: '辣 吃辣', found: '火锅 小龙虾 烧烤 酸辣', categories: food },
    清淡的: { said: '清淡 养胃 好消化', hints: '不辣 不吃辣 不能吃辣 不要辣 养生 牙口 牙不好 软和 软烂 不油腻 肠胃不好 减肥餐 减脂餐 减肥期间 低脂 轻食 沙拉 牙 血糖 三高', found: '鸡汤 藕汤 汤面 清蒸 清炒 豆腐', categories: food },
    热乎的: { hints: '热乎 暖和 热的 暖胃 暖身 热腾腾 热乎乎 驱寒 天冷', found: '火锅 鸡汤 藕汤 热干面', categories: food },
    甜品: { said: '甜品 甜点 糖水 冰淇淋 冰激凌 下午茶 甜食 豆花 烧仙草 雪糕 绿豆汤 双皮奶 布丁 蛋挞 芋圆 糖水铺 西米露 冰粉 冰棍 仙草 甜汤 甜品店', hints: '甜的 甜 嘴馋', found: '糖水 蛋糕房 点心 豆花' },
    好吃的: { said: '好吃 美食 吃的 吃什么 吃点 吃饭 吃个饭 饭店 餐厅 餐馆 馆子 小吃 午饭 午餐 中饭 晚饭 晚餐 快餐 饭馆 盒饭 便饭 工作餐 大餐 点餐 餐饮 食堂 饭 吃东西 吃饭的 下厨 伙食 打牙祭 宵夜吃什么 外卖', hints: '饿 饿了 肚子饿 吃 好饿 吃一顿 搓一顿 填饱 管饱 垫肚子 订桌 订位 订座 订桌子 订位子 桌 不想做饭 懒得做饭 开饭', categories: food },
  },
  喝: {
    汤: { said: '喝汤 煲汤 炖汤 热汤 鸡汤 藕汤 排骨汤 煨汤 汤 老鸭汤 土鸡汤 羊肉汤', found: '鸡汤 藕汤 煨汤', categories: food },
    奶茶: { said: '奶茶 果茶 柠檬茶 珍珠奶茶 奶茶店 柠檬水 果汁 鲜榨 水果茶 奶盖 茶饮 茶饮店 蜜雪冰城 瑞幸', found: '奶茶 果茶' },
    咖啡: { said: '咖啡 拿铁 美式 咖啡店 咖啡馆 咖啡厅 咖啡豆 卡布奇诺 澳白 手冲 星巴克', found: '咖啡' },
    喝的: { said: '喝的 饮料 饮品 喝什么 热饮 冷饮 冰饮', hints: '口渴 解渴 渴 渴了 喝点 喝杯 喝', found: '奶茶 果茶 咖啡' },
    酒: { said: '喝酒 小酌 酒馆 酒吧 清吧 啤酒 扎啤', hints: '喝两杯 喝一杯', found: '酒水 米酒' },
  },
  买: {
    蛋糕: { said: '蛋糕 生日蛋糕 蛋糕店 慕斯 裱花 奶油蛋糕 双层蛋糕 蛋糕房 寿桃', found: '蛋糕' },
    面包: { said: '面包 吐司 面包店 烘焙 贝果 三明治 欧包 蛋黄酥 糕点 点心 桂花糕', found: '面包 吐司 点心 桂花糕' },
    水果: { said: '水果 果篮 水果店 鲜果 果切 水果捞 果盘', goods: '苹果 香蕉 葡萄 西瓜 橙子 桔子 橘子 梨 草莓 桃子 车厘子 榴莲 芒果 柚子 猕猴桃 荔枝 菠萝 李子 樱桃 甘蔗 哈密瓜 冬枣 蓝莓 柿子 火龙果 龙眼 山竹 杨梅', found: '水果 果篮' },
    鲜花: { said: '鲜花 花店 订花 送花 花束 花 花篮 插花 捧花 花束店 扎花 开业花篮', goods: '玫瑰 百合 康乃馨 向日葵 郁金香 满天星 菊花 玫瑰花', found: '花束 花篮' },
    绿植: { said: '绿植 盆栽 植物 绿萝 多肉 盆景 花盆 发财树', found: '绿植 绿萝 龟背竹' },
    菜和粮油: {
      said: '买菜 菜场 菜市场 蔬菜 生鲜 粮油 菜 农贸市场', found: '生鲜 粮油',
      goods: `大米 米 食用油 菜籽油 花生油 鸡蛋 土鸡蛋 青菜 油 盐 酱油 醋 生抽 老抽 料酒 食盐 鸡精 辣椒酱 挂面 萝卜 土豆 白菜 西红柿 番茄 葱 姜 蒜 猪肉 牛肉 羊肉 鸡肉 排骨 豆腐 面粉 糖 味精 蜂蜜 牛奶 鲜牛奶 酸奶`,
    },
    日用品: {
      said: '超市 便利店 杂货 日用品 杂货店 小卖部 生活用品 小超市 商店 百货 日用百货 零食店', found: '日用 粮油 生鲜',
      goods: `零食 方便面 泡面 矿泉水 水 饼干 薯片 瓜子 花生 可乐 火腿肠 榨菜 口香糖 巧克力 卫生纸 纸巾 抽纸 牙膏 牙刷 洗衣液 洗衣粉 洗洁精 垃圾袋 肥皂 香皂 毛巾 洗发水 沐浴露 卫生巾 洗手液 保温杯 杯子 碗 筷子 锅 盆 桶 菜刀 胶带 蜡烛 拖把 扫把 雨伞 伞 蚊香 衣架 保鲜膜 电池 打火机 灯泡 插线板 暖宝宝 暖贴
        热水袋 剪刀 指甲刀 梳子 镜子 晾衣架 购物袋 老鼠药 消毒液`,
    },
    衣服: {
      said: '服装店 衣服店 服装 女装 男装 男装店 女装店', goods: '帽子 袜子 围巾 手套 内衣 睡衣 秋衣 保暖衣 泳衣 皮带',
      found: '女装 男女同款', categories: [29],
    },
    鞋和包: { said: '鞋店 鞋包', goods: '背包 书包 手提包 布包 包包 行李箱', found: '鞋包 布包 帆布鞋', categories: [29] },
    母婴用品: {
      said: '小孩用品 婴儿用品 母婴 母婴店 母婴用品 玩具店 玩具', goods: '奶粉 奶瓶 尿不湿 纸尿裤 尿布 婴儿车 童装 婴儿米粉 米粉婴儿 辅食 积木 湿巾 奶嘴 吸奶器 隔尿垫 爬行垫 米糊 布书 婴儿推车 安全座椅 儿童车 毛绒玩具', found: '喂养 玩具 洗护', categories: [24],
    },
    书: { said: '书店 旧书 小说 书 书屋 图书 课外书 辅导书', goods: '文具 本子 笔 作业本 笔记本 铅笔', found: '书屋 旧书 文具' },
    茶叶: { said: '茶叶 砖茶 茶具 茶馆 青砖茶 红茶 绿茶 茶庄 喝茶 茶', found: '青砖茶 茶具 红茶罐装 青砖' },
    礼物: { said: '礼物 礼品 礼盒 伴手礼 见面礼 纪念品', hints: '送什么 送礼 送点什么 带什么去 看望 探望 探病 送 带礼 走亲戚 拜年 拜访 送人 带点什么 过节送 送长辈', found: '礼盒 花束 桂花糕 果篮 送礼 伴手礼' },
    特产: { said: '特产 土特产 土产 本地特产', found: '桂花糕 蜂蜜 青砖茶' },
    数码配件: { said: '数码 数码店 手机店 手机配件 数码产品', goods: '耳机 充电器 手机壳 充电宝 数据线 充电线 钢化膜 鼠标 键盘 U盘 充电头 手机膜 内存卡 音箱 蓝牙耳机 路由器 平板', found: '数码' },
    烟酒: { said: '白酒 红酒 茅台 烟酒店 烟酒 香烟 烟 买酒', found: '白酒 红酒 烟酒' },
    家具: { said: '家具店 家具 建材 五金店 五金 窗帘 灯具 瓷砖 油漆 床垫 螺丝 钉子 水泥 工具', found: '家具 五金 建材' },
    家电: { said: '家电城 电器店 买家电', found: '家电城 电器' },
    首饰和化妆品: { said: '首饰 黄金 金店 项链 戒指 珠宝 化妆品 口红 面膜 护肤品 香水 金戒指 手镯 金手镯', found: '首饰 珠宝 黄金 化妆品' },
    药: { said: '药 药店 药房 买药 感冒药 创可贴 口罩 退烧药 消炎药 止咳药 体温计 膏药 胃药 止痛药 眼药水 维生素 碘酒 纱布 酒精 血压计 大药房 中药 布洛芬 避孕药 避孕套', found: '药店 药房', neighbours: '取药', instead: '附近的药店手机地图查得准' },
    辅具: { said: '轮椅 拐杖 助听器 假牙 护膝 护腰 尿壶 成人尿布', found: '轮椅 助听器 医疗器械' },
    宠物用品: { said: '狗粮 猫粮 猫砂 宠物用品 宠物食品 狗绳 猫抓板 狗窝', found: '狗粮 猫粮 猫砂' },
    眼镜: { said: '眼镜 配眼镜 老花镜 眼镜店 隐形眼镜 近视镜 配镜', found: '眼镜' },
    电动车和自行车: { said: '电动车 摩托车 电瓶车 自行车 单车 买车 汽车店 4s店', found: '电动车 自行车' },
    体育用品: { said: '体育用品 篮球 足球 羽毛球拍 球拍 鱼竿 渔具 帐篷 跳绳', found: '体育用品 渔具' }, 花圈寿衣: { said: '寿衣 花圈 香烛 纸钱 殡葬', found: '寿衣 花圈 香烛' }, 烟花爆竹: { said: '鞭炮 烟花 爆竹 对联 春联 红灯笼', found: '鞭炮 烟花 对联' },
    彩票: { said: '彩票 彩票店 刮刮乐', found: '彩票' },
    好物: { said: '商品 好物 东西 买东西', hints: '买什么 买点什么 商城' },
  },
  找: {
    聚餐的馆子: { said: '酒席 年夜饭 团年饭 包桌 寿宴 满月酒 升学宴 大圆桌 订婚宴 宴席 生日宴 谢师宴 家宴 宴会厅 包席 办酒', hints: '请客 聚餐 聚会 一家人 一大家子 一家老小 接待 宴请 摆酒 饭局 团建 过寿 做寿 大寿 摆一桌 摆几桌 摆两桌 请吃饭 大桌 家庭聚会 请人吃饭 过生日 生日聚会 同学会', found: '包间 家宴', categories: food },
    坐坐的地方: { hints: '约会 坐坐 坐着 见个面 谈事 坐一会 看书 聊天的 谈生意 相亲 安静 歇脚 发呆 待一下午 坐一下午 情调 浪漫 氛围 二人世界 见网友 闺蜜 见面', found: '咖啡 河景' },
    理发: { said: '理发 剪头 剪发 烫头 烫发 染发 染头 发型 美发 剪头发 头发 理发店 剃头 剪刘海 洗剪吹 发廊 做头发 白发 洗头 发型师 刘海 剪短 拉直 接发 短发 寸头 护发 理发师 盘发 头皮 掉头发 胎毛 光头 挑染 烫个卷 烫卷 托尼 剪短发', found: '剪发 染烫' },
    美甲: { said: '美甲 做指甲 指甲 美甲店 手部护理 睫毛 卸甲 甲片 美睫 甲油', hints: '手干 手起皮', found: '美甲' },
    皮肤护理: { said: '美容 皮肤 护肤 做脸 祛痘 痘痘 美容院 美容店 补水 长痘 修眉 纹眉 洗脸 黑头 粉刺 毛孔 洁面 脱毛 祛斑 脸上长 脸干 洗面 皮肤管理', found: '皮肤管理 补水' },
    推拿: { said: '按摩 推拿 肩颈 颈椎 理疗 艾灸 拔罐 刮痧 正骨 盲人按摩 按摩师 头部按摩 全身按摩 推背 捏肩 热敷 针灸 采耳', hints: '腰疼 腰酸 肩膀 脖子 背疼 浑身酸 落枕 腰痛 捏一捏 按一按 腰酸背痛 腰不好 腿酸 肌肉酸 久坐 腰椎 背痛 筋骨 松骨 按按 僵硬 酸痛 全身酸 腰 背 肩', found: '推拿' },
    足浴: { said: '足浴 泡脚 洗脚 修脚 足疗 温泉 泡温泉 捏脚 足浴店 泡澡 洗澡 澡堂 足疗店 脚底按摩 洗脚城 汗蒸 桑拿 脚气 鸡眼 灰指甲', hints: '脚酸 脚累 脚疼 走累了 脚', found: '足浴' },
    健身: { said: '健身 瑜伽 私教 运动 健身房 跑步机 练瑜伽 健身卡 普拉提 哑铃 增肌 塑形 健身教练 器械 撸铁', hints: '减肥 锻炼 瘦身 拉伸 长胖 胖 练肌肉 体能 瘦', found: '健身 瑜伽' },
    游泳和打球: { said: '游泳 游泳馆 学游泳 泳池 羽毛球 篮球场 乒乓球 台球 打球 球馆 打篮球 足球场 滑冰 溜冰', found: '游泳 球馆 台球' },
    兴趣班: { said: '兴趣班 画画 学画 钢琴 学琴 美术 培训班 学音乐 画画班 学画画 学钢琴 二胡 特长班 油画 乐器 葫芦丝 美术班 素描 水彩 琴行 声乐 学唱歌 老年大学 艺术班 艺术课 绘画', found: '美术 钢琴', neighbours: '画画 二胡' },
    别的培训: { said: '舞蹈 跳舞 学跳舞 武术 跆拳道 围棋 书法 英语班 学英语 吉他 学吉他 编程班 编程 学书法 写字班 毛笔字 口才 主持 播音 考证', found: '舞蹈 跆拳道 书法 英语班 围棋 吉他' },
    家教: { said: '家教 补课 辅导 补习 补习班 辅导班 托管 晚托 数学老师 英语老师 一对一 小升初 中考 奥数 功课 补数学 补英语', hints: '成绩差 跟不上 数学 英语 作业没人管 初三 找老师 老师补', found: '家教', neighbours: '家教' },
    好玩的: { said: '好玩 玩的 去哪玩 哪里玩 去处 游玩 娱乐 休闲 好玩的', hints: '消遣 放松 解闷 玩 逛 打发时间 周末去哪 带老人去', categories: [23, 25] },
    小孩玩的地方: { said: '亲子 遛小孩 儿童活动', hints: '带小孩玩 小孩玩 带小孩去哪玩 带小孩去哪 带小孩去哪里 小孩去哪玩 带小孩去 带小孩逛', found: '美术 亲子 乐园 淘气堡' },
    游乐场和景点: { said: '游乐场 淘气堡 儿童乐园 游乐园 公园 景点 动物园 密室 剧本杀 滑滑梯 棋牌室 麻将 打麻将 钓鱼 采摘 旅游 下棋 桌游 蹦床 博物馆 爬山', found: '游乐 乐园 公园 密室 棋牌 采摘' },
    旅馆: { said: '旅馆 宾馆 酒店 住宿 民宿 住一晚 过夜 开房 客栈 招待所 住店 住处 短租 订酒店 订房 房间 住的地方 住哪', found: '旅馆 宾馆 酒店 民宿', instead: '订房的软件上更全' },
    KTV: { said: 'ktv 唱歌 唱k k歌 卡拉ok', found: 'KTV' }, 电影院: { said: '电影院 看电影 影院 电影 影城', found: '电影院 影城' }, 网吧: { said: '网吧 打游戏 网咖 电竞', found: '网吧 网咖' },
    照相馆: { said: '照相馆 照相 证件照 写真 婚纱照 摄影 全家福 一寸照 洗照片 摄影店 冲印 拍照片', found: '照相 摄影 证件照' },
    打印店: { said: '打印 复印 打印店 复印店 彩印 名片 传真 打印资料 扫描件', found: '打印 复印' },
    快递点: { said: '快递 快递点 寄快递 取快递 驿站 菜鸟 快递站 寄东西 寄件 邮局 取件 顺丰 包裹', found: '快递 驿站', instead: MAP },
    驾校: { said: '驾校 学车 考驾照 驾照 练车 学开车', found: '驾校' },
    修车店: { said: '修车 洗车 补胎 轮胎 汽修 修车店 机油 洗车店 爆胎 拖车 汽车美容 打蜡 汽车保养 车胎 刹车 搭电 车漆', found: '洗车 汽修 补胎', instead: MAP },
    加油站: { said: '加油站 加油 没油 充电站 充电桩 停车场 加气', found: '加油站', instead: MAP },
    干洗店: { said: '干洗 洗衣店 干洗店 洗衣服 熨衣服 洗地毯 洗窗帘', found: '干洗 洗衣店' },
    修鞋修表的: { said: '修鞋 补鞋 擦鞋 鞋跟 修伞 修表 鞋底 修眼镜 换表带', found: '修鞋 修表' },
    修手机的: { said: '修手机 手机维修 手机屏幕 碎屏 换屏幕 手机贴膜 贴膜 换电池 修电脑 电脑维修 装系统', found: '修手机 手机维修 电脑维修', kin: '数码配件' },
    修自行车电动车的: { said: '修自行车 修电动车 修单车 修摩托 修电瓶', found: '修自行车 修电动车 电动车维修' },
    修家具的: { said: '修沙发 修家具 修桌子 修椅子 木匠', found: '修家具 木工' },
    学校和幼儿园: { said: '幼儿园 学校 托儿所 小学 早教 中学 早教班 托班 高中 职校', found: '幼儿园 托儿所 早教', instead: '可以问问当地的教育局和社区' },
    养老院: { said: '养老院 敬老院 养老', found: '养老院' }, 图书馆: { said: '图书馆 自习室 阅览室', found: '图书馆 自习' },
    缴费的地方: { said: '话费 充话费 交电费 交水费 缴费 水费 电费 燃气费 交话费 煤气罐 换煤气 送煤气 送水 桶装水', found: '桶装水 液化气', instead: '水电费和话费在支付软件里就能交' },
    医院: { said: '医院 诊所 牙医 看牙 牙科 看医生 看病 卫生院 卫生所 急诊 打针 拔牙 补牙 洗牙 体检中心 中医 儿科 疫苗 打疫苗 量血压', found: '诊所 牙科', neighbours: '医院', instead: MAP },
    宠物医院: { said: '宠物医院 兽医 绝育', found: '宠物医院 兽医' },
    银行: { said: '银行 取款机 atm 取钱 自动取款 存款', found: '银行', instead: MAP },
    办事的地方: { said: '派出所 公厕 洗手间 公交站 车站 地铁 火车站 高铁站 汽车站 卫生间 公厕 政务 办证 身份证 居委会 社保局 民政局 法院 律师 法律 打官司 公证 机场', found: '律师', instead: MAP },
    中介和金融: { said: '会计 代账 保险 贷款 借钱 中介 房产中介 婚介 典当', found: '会计 中介' },
    婚庆: { said: '婚庆 司仪 婚礼 租婚车 婚车 婚纱 主持人', found: '婚庆 司仪' }, 算命: { said: '算命 风水 看相', found: '算命' }, 纹身: { said: '纹身 刺青', found: '纹身' }, 刻章: { said: '刻章 印章 做招牌 广告牌 印刷', found: '刻章 印刷' },
    收废品的: { said: '废品 收废品 收破烂 卖废品 纸箱子 废纸 收旧家电 旧手机回收 回收', found: '废品 以旧换新' },
    装修: { said: '装修 刷墙 贴瓷砖 木工 泥瓦工 防水 铺地板 刮腻子 纱窗 瓦工 宽带 网线 补漏 漏雨 墙面 墙漏水 墙 屋顶 天花板 墙皮 粉刷 窗户坏', found: '装修 刷墙 补漆 防水', categories: [21, 31] },

    保洁: { said: '保洁 打扫 家政 钟点工 擦玻璃 搞卫生 大扫除 阿姨 收拾屋子 打扫卫生 做卫生 擦窗户 开荒 保洁阿姨 拖地 做家务 家务 清洁工 收拾房子 收拾家 钟点阿姨 收拾', hints: '太脏 油污 除尘 卫生 脏死了', found: '保洁', neighbours: '保洁' },
    家电维修: { said: '家电维修 加氟 修家电 移机 空调清洗 电器维修 不制冷', found: '家电', neighbours: '空调' },
    水电维修: { said: '跳闸 电工 装灯 换灯 水电 修灯 水电工 插座 电路 短路 吊灯 电线 电闸 空开 灯管 开关坏 漏电 换灯泡 电灯 灯 灯泡坏 开关', hints: '没电 不亮 断电 停电了 灯闪 没电了 一闪一闪', found: '水电', neighbours: '水电' },
    水管维修: { said: '水管 水龙头 龙头 爆水管 花洒 角阀 水压 水表 水阀 水槽 水管工 水管爆', hints: '漏水 滴水 渗水 没水 漏水了', found: '水龙头 水管', neighbours: '水电 管道' },
    管道疏通: { said: '马桶 下水道 疏通 地漏 管道 通下水道 通马桶 反水 洗菜池 返味 返水 下水 洗碗池 厕所堵 厕所不通 坑', hints: '堵 堵了 堵住 堵死 堵死了 堵塞 不通 下不去', found: '疏通', neighbours: '管道' },
    搬家: { said: '搬家 拉货 搬东西 搬运 搬家公司 货车 面包车 拖东西 运东西 拉东西 搬宿舍 小货车 租货车 搬上楼 搬重物', hints: '搬 搬到 搬去 搬走 运 抬 拉走', found: '搬家', neighbours: '搬家' },
    开锁: { said: '开锁 换锁 门锁 锁芯 指纹锁 配钥匙 锁匠 钥匙断 换锁芯 智能锁 密码锁 保险柜 锁 钥匙 防盗门 门打不开 打不开门 反锁 锁在门外 锁坏', hints: '进不了门 进不去门 进不去家 进不去', found: '开锁' },
    月嫂育婴: { said: '月嫂 育婴 育儿嫂 坐月子 月子 保姆 带小孩阿姨 看小孩 通乳 月子中心 催乳 育婴师 新生儿 产后 月子餐 照看小孩 带小孩的阿姨 照顾小孩', hints: '刚出生 找人带小孩 帮忙带小孩 没人带小孩 产妇 奶少', found: '月嫂' },
    照顾老人的: { said: '护工 陪护 看护 照看老人 伺候老人 陪床 照顾病人 老人护理 住家阿姨 照顾老人', hints: '老人没人管 老人没人照顾', found: '护工 陪护', neighbours: '陪老人' },
    改衣服: { said: '改衣 换拉链 改裤 裤脚 裤长 裁缝 改衣服 改裤子 拉链 缝衣服 做衣服 裁剪 锁边 扣子 缝扣子 裤腿 缝纫 改短', hints: '不合身 破了个洞 破洞', found: '改衣 改长短', neighbours: '改衣' },
    跑腿: { said: '跑腿 取药 陪诊 代办 陪老人看病 排队挂号 挂号 代买 跑个腿 陪看病 代购 代取 代排队 带老人看病 陪我去医院 陪着去医院 陪去医院', hints: '帮忙取 没人陪 有人陪 帮忙买 送东西 帮忙跑', found: '跑腿', neighbours: '跑腿' },
    上门做饭: { said: '上门做饭 做饭阿姨 厨师 上门厨师 烧饭阿姨 煮饭阿姨 做饭的 请人做饭 阿姨做饭', hints: '做饭 没人做饭 做一桌菜 会做饭 做顿饭', found: '上门做饭', neighbours: '上门做饭' },
    上门师傅: { said: '师傅 上门服务 维修 修东西 修理 上门师傅 师傅上门 便民服务', hints: '修 帮忙', categories: [31], neighbours: '上门 师傅 维修 保洁 搬家 管道' },
    宠物洗护: { said: '宠物 宠物店 宠物美容 泰迪 金毛 布偶 宠物洗澡', found: '宠物洗护 犬洗澡' },
    照看宠物的: { said: '遛狗 喂猫 寄养 宠物寄养 宠物照看', found: '宠物寄养', neighbours: '遛狗 喂猫' },
    好店: { said: '好店 店铺 商家 商户 逛街 新店 店 什么店 商城店', hints: '推荐 随便 逛逛 服务', categories: [4, 17, 18, 19, 22, 23, 24, 25, 28, 29] },
  },
}

type Deed = '买' | '修' | '洗' | '搬' | '改' | '剪' | '看' | '病' | '通' | '陪' | '探' | '玩'

/** What is done to a thing, or is wrong with it. */
export const deeds = new Glossary<Deed>(Object.entries({
  修: '修 维修 修理 坏 坏了 不转 不亮 不冷 不热 不动 不凉 没反应 响 异响 碎 碎了 裂 摔 摔坏 黑屏 充不进 充不进电 打不着 打不着火 不制冷 不出水 没声音 故障 失灵 断 断了 花屏 屏幕 不了 不工作 死机 安装 装 移机 罢工 不出热水 没热水 漏 掉了',
  洗: '洗 清洗 脏 脏了 清洁 刷 干洗 洗洗 擦 发霉 油 好多油 油腻 除味 洗澡', 搬: '搬 运 拉 抬 拖 搬走 搬到 搬上楼 搬下楼', 改: '改 改短 改长 长了 大了 小了 破 破了 洞 缝 补 太长 太大 太小 不合身 短一点 松了 紧了',
  通: '堵 堵了 堵住 堵死 堵死了 堵塞 不通 下不去 反水 冲不下去 冲不动 返味', 陪: '陪 陪着 能陪 有人陪 没人陪 代 代买 帮买 帮忙买 帮忙取 取 跑一趟 跑腿 拿', 探: '看望 探望 探病 送 带点什么 带什么 带过去',
  剪: '剪 剪毛 剃 剃毛 剪指甲 毛太长 美容 造型', 看: '喂 遛 照看 寄养 没人喂 出差 没人管 托管 照顾', 病: '病 生病 疫苗 打疫苗 打针 不吃东西 吐 不舒服 绝育', 买: '买 购买 要买 买到 卖 想买', 玩: '玩 逛 去哪玩 周末去哪 消遣 放电',
} satisfies Record<Deed, string>).map(([deed, words]) => [deed as Deed, listed(words)] as const))

/** `otherwise` is what is meant when nothing is done to it. */
const things: [said: string, otherwise: string | undefined, needs: Partial<Record<Deed, string>>][] = [
  ['空调 冰箱 洗衣机 油烟机 抽烟机 抽油烟机 热水器 电视 电视机 微波炉 电饭煲 电饭锅 风扇 电风扇 饮水机 电磁炉 消毒柜 燃气灶 煤气灶 洗碗机 吸尘器 壁挂炉 烘干机 暖气 取暖器 浴霸 家电 电器', '家电维修', { 修: '家电维修', 洗: '家电维修', 买: '家电', 搬: '搬家' }],
  ['沙发 床 柜子 衣柜 桌子 书桌 椅子 茶几 餐桌 书架 鞋柜', '家具', { 买: '家具', 洗: '保洁', 搬: '搬家', 修: '修家具的' }],
  ['手机 电脑 笔记本电脑 相机', '数码配件', { 买: '数码配件', 修: '修手机的' }],
  ['衣服 裙子 连衣裙 外套 裤子 牛仔裤 毛衣 羽绒服 t恤 衬衫 大衣 棉袄 西装 短袖 长裤 卫衣 旗袍 夹克 校服 棉衣', '衣服', { 买: '衣服', 改: '改衣服', 修: '改衣服', 洗: '干洗店' }],
  ['鞋子 鞋 运动鞋 帆布鞋 皮鞋 布鞋 球鞋 凉鞋 拖鞋 靴子 高跟鞋 童鞋', '鞋和包', { 买: '鞋和包', 修: '修鞋修表的', 改: '修鞋修表的', 洗: '干洗店' }],
  ['被子 窗帘 地毯 床单 毛毯', '家具', { 买: '家具', 洗: '干洗店' }],
  ['车 车子 汽车 小车 轿车', '修车店', { 修: '修车店', 洗: '修车店', 买: '电动车和自行车' }],
  ['电动车 自行车 单车 摩托车 电瓶车', '电动车和自行车', { 买: '电动车和自行车', 修: '修自行车电动车的' }],
  ['狗 猫 狗狗 猫咪 小狗 小猫', '宠物洗护', { 洗: '宠物洗护', 剪: '宠物洗护', 看: '照看宠物的', 病: '宠物医院', 买: '宠物用品' }],
  ['窗户 玻璃 地板 厨房 房子 屋子 卫生间墙', '保洁', { 洗: '保洁', 修: '装修' }],
  ['带小孩 带着小孩 小孩', undefined, { 玩: '小孩玩的地方', 看: '月嫂育婴' }],
  ['厕所 卫生间 洗菜池 水槽 洗碗池 水池 浴室 下水', '办事的地方', { 通: '管道疏通', 修: '水管维修', 洗: '保洁' }],
  ['医院 医生 诊所 看病', '医院', { 陪: '跑腿', 探: '礼物' }],
  ['药', '药', { 买: '药', 陪: '跑腿' }],
  ['手表 包', '首饰和化妆品', { 买: '首饰和化妆品', 修: '修鞋修表的' }],
]

export const needs: Need[] = Object.entries(rows).flatMap(([verb, named]) => Object.entries(named).map(([name, { found = '', neighbours = '', categories, instead, kin }]) =>
  ({ name, verb: verb as Need['verb'], found: listed(found), neighbours: listed(neighbours), categories, instead, kin })))

export const needCalled = (name: string) => needs.find(need => need.name === name)!

/** How closely a word names what is needed: a thing, a hint, or nearly anything. */
export interface Meaning { /** None where only a deed would make one. */ need?: Need; rank: 0 | 1 | 2; /** Such a shop may have it though it doesn't list it. */ isGood?: true; thing?: Partial<Record<Deed, string>> }

const eachRow = Object.values(rows).flatMap(named => Object.entries(named))
const isBroad = ({ found }: Row) => !found

const meanings: [Meaning, string[]][] = [
  ...things.map(([said, otherwise, thing]): [Meaning, string[]] => [{ need: otherwise === undefined ? undefined : needCalled(otherwise), rank: 2, thing }, listed(said)]),
  ...eachRow.map(([name, row]): [Meaning, string[]] => [{ need: needCalled(name), rank: isBroad(row) ? 0 : 2 }, [...listed(row.said ?? ''), name]]),
  ...eachRow.map(([name, row]): [Meaning, string[]] => [{ need: needCalled(name), rank: 2, isGood: true }, listed(row.goods ?? '')]),
  ...eachRow.map(([name, row]): [Meaning, string[]] => [{ need: needCalled(name), rank: isBroad(row) ? 0 : 1 }, listed(row.hints ?? '')]),
]

export const vocabulary = new Glossary(meanings)

/** Everything that can be looked for by name; `broad` is what could be anything. */
export const wordsFor = (kind: 'thing' | 'broad') => meanings.filter(([{ rank }]) => (rank === 0) === (kind === 'broad')).flatMap(([, words]) => words)
