/** What is told last, as it may mean little: bites, a cry without a word of why, an illness. */
import { wantsElse } from './harmless'
import { phrases } from './phrases'
import { ambulance, type Rule, urgent } from './rule'

/** A dog or a cat that ate what poisons it: no ambulance comes for them. */
export const pets: Rule[] = [{
  said: phrases('它…把……(巧克力/葡萄/洋葱/木糖醇/百合)……吃 (?<!热)[狗猫]…把……(巧克力/葡萄/洋葱/木糖醇/百合)……吃 (?<!热)[狗猫]…[吃舔啃咬]……(巧克力/葡萄/洋葱/木糖醇/百合) 它…[舔啃咬]……百合 (巧克力/葡萄/洋葱/木糖醇/百合)……[被让给][狗猫]……吃'),
  advice: '狗和猫吃了巧克力、葡萄、洋葱、木糖醇或百合花会中毒。别等它难受，马上带它去宠物医院：说清楚吃了多少、几点吃的，带上包装，别自己催吐。附近的宠物医院，手机地图里查得准，去之前先打电话。',
  calls: [],
}]

export const ill: Rule[] = [
  // Bites and stings.
  {
    said: phrases(`
      被…[狗猫蛇鼠蜂]…咬 被…[狗猫]…抓 [蜂虫]…[叮蛰蜇] [踩扎刺]到…[钉针刀刺] 抓伤 [狗猫蛇鼠]咬 咬伤
      [狗猪猴蛇獒]……咬(住/着/了)?…(我/小孩/人/学生/众/脸/手/腿/脚) 咬住…(我/众) 牛…(顶/角划) 捅了马蜂窝
      (藏獒/野猪/疯狗)…(冲/撞/追/伤/咬) 马蜂窝掉 遇到野猪 狗…追着 狗把…(众/脸/手/腿)…咬了 [蛰蜇]了 破伤风`),
    unless: [wantsElse],
    advice: '被猫狗咬伤抓伤，先用肥皂水冲 15 分钟，当天去医院打疫苗；被蛇咬、被蜂蛰后喘不过气，马上打 120。扎到钉子、针，也当天去医院。',
    calls: [ambulance],
  },
  // Only a cry for help.
  {
    said: phrases(`
      ^…救命[啊呀!]*$ ^救命啊 ^救[命明]?啊?$ ^快$ ^急$ ^120$ ^来人啊?$ 快来人 ^要?出大?事了$ ^死人了 ^快!+$
      ^我?好?怕…(坏人/外面有人) 有人吗…怕 救我`),
    unless: [phrases('水管 漏水 师傅 冰箱 沙发 单 价 地址 论文')],
    ...urgent,
  },
  // With these medicines even a little alcohol may stop the breath.
  {
    said: phrases('头孢 甲硝唑 替硝唑'),
    also: phrases('酒 醪糟 藿香'),
    advice: '吃头孢、甲硝唑这类药，吃的时候和停药七天内一口酒都别沾：米酒、醪糟、藿香正气水都算。已经沾了，脸红、心慌、胸闷、喘不上气，马上打 120；没有不舒服，也先问医生或药师。',
    calls: [ambulance],
    isGeneral: true,
  },
  // Sweating it out.
  {
    said: phrases('捂……汗……(就好/退/好了) [要用]捂……汗 (发烧/退烧)……捂'),
    unless: [phrases('减肥 跑步 运动 桑拿')],
    advice: '发烧别捂，越捂越烧，小孩会抽筋：减一层衣服，少量多次喝水。39 度以上、一直吐、没精神，马上去医院；叫不醒、抽筋、喘不上气，打 120。',
    calls: [ambulance],
  },
  // A neck that was pressed too hard.
  {
    said: phrases('[手脚胳膊]……麻……(脖子/颈椎) (脖子/颈椎)……[手脚胳膊]……麻'),
    unless: [wantsElse, phrases('去哪 哪里 哪家 想按 推拿 按摩 长期 老是 经常 一直 多少钱')],
    advice: '别再按了，也别让他转脖子：扶他坐稳，马上去医院看。手脚使不上劲、走不稳、说话不清，打 120。',
    calls: [ambulance],
  },
  // Ill or hurt, but nobody’s life is at risk as far as they say.
  {
    said: phrases(`
      黄疸 拉了一[晚夜天] 拉了…几次 吐奶 尿血 拉血 发…高烧 发烧 发热 高烧 低烧 谁…烧到 谁…烧得 烧到[34] 退烧 烧…退不下来 3[89]度
      4[012]度 ✚…[疼痛] ✚…难受 ✚…不舒服 ✚…肿 头…晕 流…血 出血 过敏了 呕吐 吐了 老…吐 一直吐 上吐下泻 拉肚子 腹泻 恶心…[吐晕昏] [吐晕昏]…恶心
      (有点/一直/老是)恶心 咳嗽 感冒 生病了
      病了 不舒服 谁…摔倒 摔倒了 滑倒 摔伤 摔了一跤 撞到头 磕到头 头…磕 划…口子 扎到 割到手 切到手 崴…脚 脚…崴 扭伤 扭到 扭了脚 看急诊 挂急诊 起疹子
      长疹子 要不要紧……(孩子/小孩/娃/伢/宝宝/老人) (孩子/小孩/娃/伢/宝宝/老人)……要不要紧`),
    unless: [wantsElse, phrases(`
      按摩 推拿 理疗 艾灸 足疗 泡…脚 卡里 余额 怕[疼痛] 按一按 按按 拔罐 刮痧 取药 拿药 陪诊 陪… 代跑 代买 跑腿 看望 探望 探病 送什么 送点什么 带什么 带点什么 带去
      医院附近 医院旁边 医院对面 医院门口 [狗猫]…病 [狗猫]…吐 [狗猫]…不舒服 宠物 空调 手机 电脑 吃什么 能吃 想喝 想吃 粥 取消 改到 推到 去不了
      预约 定金 请假条 怎么退 赔 看哪 哪里看 去哪看 诊所 牙医 退烧贴 创可贴 碘酒 药店 药房 买药 感冒药 退烧药`)],
    advice: '高烧不退、很痛、流血不止，马上去医院，撑不住就打 120。别的不舒服，问医生最稳妥。',
    calls: [ambulance],
    isGeneral: true,
  },
]
