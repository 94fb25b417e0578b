import { choices, type SampleShop } from './sample-shop'

const sweetness = ['全糖', '七分糖', '三分糖', '不另外加糖']
const toppings = choices({ 黑糖珍珠: 200, 桂花冻: 200, 椰果: 100, 芋圆: 300, 芝士奶盖: 400 })
const spiciness = ['不辣', '微辣', '中辣', '特辣']
const noodleExtras = choices({ 卤蛋: 200, 卤干子: 150, 牛肉: 800, 加面: 200 })
const beans = ['热', '冰', '少冰']
const milks = choices({ 换燕麦奶: 400, 加一份浓缩: 500, 桂花糖浆: 300 })

export const foodShops: SampleShop[] = [
  {
    id: 1, name: '安家茶手作奶茶', sign: '安家', category: 18, front: 'milktea-1', districtCode: '421202', address: '咸宁市咸安区淦河大道118号',
    place: [29.8534, 114.3226], phone: '0715-5550101', hours: '09:30-22:30', openedDaysAgo: 820, averageSpend: 1600,
    tags: ['现萃茶底', '桂花系列', '可外带'],
    intro: '用咸宁桂花和青砖茶做底的手作奶茶。开在淦河边的小店，茶底每两小时现萃一次，珍珠每天分四锅煮。招牌桂花奶茶用的是本地秋天收的金桂，糖度可以一路减到不另外加糖。',
    notes: ['现点现做，高峰期约等10分钟', '冷饮建议30分钟内喝完', '含乳制品，过敏请提前告知'],
    menu: {
      招牌奶茶: [
        ['金桂珍珠奶茶', 1500, 'dish-milktea-1', 2360, '金桂乌龙配黑糖珍珠，香而不腻', { listPrice: 1800, tags: ['招牌', '热卖'], tastes: sweetness, addons: toppings }],
        ['青砖厚乳茶', 1700, 'dish-milktea-3', 980, '赤壁青砖茶慢煮，加厚牛乳', { tags: ['本地茶'], tastes: sweetness, addons: toppings }],
        ['抹茶芋圆奶茶', 1800, 'dish-milktea-5', 640, '石磨抹茶，手搓芋圆每天限量', { tastes: sweetness, addons: toppings }],
      ],
      鲜果茶: [
        ['满杯橙橙茶', 1900, 'dish-fruittea-4', 1120, '一整颗鲜橙捣出汁，茉莉绿茶打底', { listPrice: 2200, tags: ['鲜果现切'], tastes: sweetness }],
        ['手打柠檬茶', 1400, 'dish-fruittea-2', 1530, '香水柠檬捶打二十下，酸得清爽', { tags: ['解腻'], tastes: sweetness }],
        ['西柚桂花饮', 1900, 'dish-fruittea-1', 460, '红西柚果肉加桂花冻', { tastes: sweetness, addons: toppings }],
      ],
      小食: [
        ['桂花糯米小丸子', 900, 'dish-sweetsoup-1', 380, '热乎乎一小碗，配奶茶正好', { tags: ['新品'] }],
      ],
    },
  },
  {
    id: 2, name: '桂巷早点铺', sign: '桂巷', category: 17, front: 'buns-3', districtCode: '421202', address: '咸宁市咸安区北正街27号',
    place: [29.8556, 114.3189], phone: '0715-5550102', hours: '05:30-13:00', openedDaysAgo: 2900, averageSpend: 1000,
    tags: ['过早', '老街坊', '现炸现蒸'],
    intro: '天不亮就开门的老巷子早点。一家三口守着两口锅、六层笼屉。面窝现炸，豆皮现煎，蛋酒用自家酿的米酒冲，七点以后常要排队。',
    notes: ['早上六点到九点供应最全', '卖完即止，不接受隔夜预订'],
    menu: {
      现炸现煎: [
        ['三鲜豆皮', 800, 'dish-doupi-2', 1680, '糯米、香菇、鲜肉丁，绿豆皮煎到金黄', { tags: ['必点'] }],
        ['面窝（两个）', 400, 'dish-friedrings-4', 2210, '边脆心软，米浆里加了姜末和葱花'],
      ],
      笼屉: [
        ['鲜肉包', 250, 'dish-buns-3', 1960, '老面发酵，前腿肉馅带汤汁'],
        ['香菇青菜包', 200, 'dish-buns-4', 870, '素馅清爽，菜是当天早市买的'],
        ['烧麦（一笼）', 900, 'dish-buns-1', 520, '糯米重油烧麦，胡椒味足', { tags: ['冬季'] }],
      ],
      喝的: [
        ['米酒冲蛋', 400, 'dish-eggwine-0', 1340, '滚开的米酒冲土鸡蛋，撒几粒枸杞', { tags: ['暖胃'] }],
        ['现磨豆浆', 300, 'dish-sweetsoup-2', 1100, '黄豆泡一夜，早上五点开磨', { tastes: ['加糖', '不加糖'] }],
      ],
    },
  },
  {
    id: 3, name: '淦河岸老火锅', sign: '河岸', category: 17, front: 'hotpot-0', districtCode: '421202', address: '咸宁市咸安区滨河东街66号',
    place: [29.8502, 114.3251], phone: '0715-5550103', hours: '11:00-23:30', openedDaysAgo: 1240, averageSpend: 7800,
    tags: ['鸳鸯锅', '河景位', '有包间', '可停车'],
    intro: '看得见淦河的鸳鸯火锅。红锅用牛油和二荆条炒足四个小时，白锅是猪骨加老母鸡。二楼靠窗六张桌子正对淦河，周末请提前订位。',
    notes: ['锅底一次一换', '停车两小时内免费', '周末晚市请提前预订'],
    menu: {
      锅底: [
        ['牛油鸳鸯锅', 5800, 'dish-hotpot-0', 760, '一边牛油红汤，一边菌菇鸡汤', { tags: ['招牌'], tastes: spiciness }],
        ['番茄菌汤锅', 4800, 'dish-hotpot-1', 310, '番茄熬成沙，老人孩子都爱喝'],
      ],
      套餐: [
        ['双人暖锅套餐', 13800, 'dish-hotpot-3', 425, '锅底加两荤四素一主食，送酸梅汤', { listPrice: 18600, tags: ['省48元'], tastes: spiciness }],
        ['四人河景套餐', 26800, 'dish-hotpot-2', 188, '含毛肚、鲜切牛肉和手打鱼丸，优先安排靠窗位', { listPrice: 35800, tags: ['聚会'], tastes: spiciness }],
      ],
      涮品: [
        ['鲜切黄牛肉', 4200, 'dish-pork-1', 690, '当天屠宰，切得薄，涮八秒'],
        ['洪湖莲藕片', 1200, 'dish-lotus-0', 840, '脆藕现切，久煮也不散'],
        ['时蔬拼盘', 1800, 'dish-greens-3', 530, '五样当季青菜'],
      ],
    },
  },
  {
    id: 4, name: '樟树下热干面', sign: '樟', category: 17, front: 'noodles-5', districtCode: '421202', address: '咸宁市咸安区永安大道203号',
    place: [29.8571, 114.3207], phone: '0715-5550104', hours: '06:00-14:30', openedDaysAgo: 1980, averageSpend: 1100,
    tags: ['芝麻酱现磨', '十分钟吃完', '学生多'],
    intro: '老樟树底下的一碗热干面。店门口那棵樟树比店老得多。芝麻酱用黑白两种芝麻自己磨，碱水面过两道水，拌开了才香。',
    notes: ['面条现烫，请趁热拌开', '可以免费加一次萝卜丁'],
    menu: {
      面: [
        ['招牌热干面', 700, 'dish-noodles-0', 3260, '现磨芝麻酱、萝卜丁、酸豆角', { tags: ['招牌'], tastes: spiciness, addons: noodleExtras }],
        ['牛肉热干面', 1500, 'dish-noodles-1', 1490, '卤牛肉切厚片，浇一勺原汤', { listPrice: 1700, tastes: spiciness, addons: noodleExtras }],
        ['三鲜汤面', 1000, 'dish-noodles-2', 610, '骨汤清亮，适合不吃辣的人', { addons: noodleExtras }],
        ['牛杂粉', 1600, 'dish-ricenoodles-4', 720, '宽米粉，牛杂炖得软烂', { tastes: spiciness, addons: noodleExtras }],
      ],
      搭配: [
        ['绿豆汤', 300, 'dish-sweetsoup-6', 900, '夏天冰的，冬天热的', { tastes: ['冰', '热'] }],
        ['糊米酒', 400, 'dish-eggwine-6', 470, '酸甜口，带小汤圆'],
      ],
    },
  },
  {
    id: 5, name: '夜潮炭火烧烤', sign: '夜潮', category: 17, front: 'skewers-7', districtCode: '421202', address: '咸宁市咸安区双鹤路夜市C区12号',
    place: [29.8488, 114.3198], phone: '0715-5550105', hours: '17:00-02:00', openedDaysAgo: 540, averageSpend: 6500,
    tags: ['营业到凌晨', '果木炭', '露天座'],
    intro: '夜市里最晚收摊的炭火烧烤。果木炭慢烤，肉串当天下午现穿。露天座二十来张，夏天有小龙虾，冬天有热米酒，凌晨两点才收摊。',
    notes: ['露天座不接受预订', '凌晨一点半停止点单'],
    menu: {
      烤串: [
        ['羊肉串（10串）', 3800, 'dish-skewers-7', 1240, '肥瘦相间，撒孜然和芝麻', { tags: ['招牌'], tastes: spiciness }],
        ['牛油小串（20串）', 3200, 'dish-skewers-1', 860, '一口一串，滋滋冒油', { tastes: spiciness }],
        ['烤素拼', 1800, 'dish-skewers-3', 520, '韭菜、茄子、金针菇、藕片', { tastes: spiciness }],
      ],
      大份: [
        ['蒜香烤翅（6只）', 3000, 'dish-wings-4', 700, '腌足六小时，外焦里嫩', { tastes: spiciness }],
        ['油焖小龙虾（2斤）', 9800, 'dish-crayfish-5', 610, '潜江虾，个头匀，汤汁拌面一绝', { listPrice: 12800, tags: ['当季'], tastes: ['蒜蓉', '油焖', '清蒸'] }],
        ['炭烤武昌鱼', 5800, 'dish-fish-1', 260, '整条背开，先烤后焖', { tastes: spiciness }],
      ],
      酒水: [
        ['桂花米酒（壶）', 2200, 'dish-drink-0', 480, '本地糯米酿的，度数低，入口甜', { tags: ['微醺'] }],
        ['酸梅汤（扎）', 1800, 'dish-drink-7', 390, '乌梅山楂自己熬'],
      ],
    },
  },
  {
    id: 6, name: '藕香人家', sign: '藕香', category: 17, front: 'soup-6', districtCode: '421202', address: '咸宁市咸安区书台街45号二楼',
    place: [29.8545, 114.3242], phone: '0715-5550106', hours: '10:30-21:00', openedDaysAgo: 1670, averageSpend: 6200,
    tags: ['湖北菜', '家宴', '有包间', '有儿童椅'],
    intro: '一罐藕汤煨五个小时的湖北菜馆。老板是洪湖人，藕每周从老家拉两趟。排骨藕汤用瓦罐煨五个小时，粉藕拉得出丝。逢年过节的家宴要提前三天订。',
    notes: ['煨汤每天限量40罐', '包间不收服务费，最低消费400元'],
    menu: {
      煨汤: [
        ['瓦罐排骨藕汤', 6800, 'dish-soup-1', 780, '粉藕配肋排，小火煨五个小时', { tags: ['镇店', '限量'] }],
        ['老鸭笋干汤', 7800, 'dish-soup-3', 260, '咸宁楠竹笋干，汤清味厚'],
      ],
      热菜: [
        ['清蒸武昌鱼', 7200, 'dish-fish-0', 390, '只放姜葱和蒸鱼豉油', { tags: ['必点'] }],
        ['板栗红烧肉', 5200, 'dish-pork-4', 540, '罗田板栗，肉烧到能用筷子夹断', { listPrice: 5800 }],
        ['酸辣藕带', 3200, 'dish-lotus-3', 610, '脆嫩，下饭', { tastes: spiciness }],
        ['清炒红菜薹', 2800, 'dish-greens-0', 450, '冬天才有的甜味', { tags: ['时令'] }],
      ],
      套餐: [
        ['三代同堂六人餐', 39800, 'dish-soup-6', 96, '藕汤、武昌鱼、红烧肉等八菜一汤', { listPrice: 48600, tags: ['家宴'] }],
      ],
    },
  },
  {
    id: 7, name: '慢桥咖啡', sign: '慢桥', category: 18, front: 'coffee-4', districtCode: '421202', address: '咸宁市咸安区金桂路9号',
    place: [29.8519, 114.3278], phone: '0715-5550107', hours: '08:30-21:30', openedDaysAgo: 410, averageSpend: 2600,
    tags: ['自家烘焙', '可带宠物', '有插座'],
    intro: '桥头的自烘咖啡，坐一下午也没人催。一楼烘豆，二楼看书。豆子每周二、周五烘，墙上写着烘焙日期。带电脑来的人多，插座管够。',
    notes: ['自带杯减3元', '工作日下午两点后可以包场'],
    menu: {
      咖啡: [
        ['桂花拿铁', 2400, 'dish-coffee-6', 820, '本地桂花糖浆，奶泡上撒干桂花', { tags: ['招牌'], tastes: beans, addons: milks }],
        ['手冲单品', 3200, 'dish-coffee-5', 240, '豆单每周换，冲好附风味卡', { tags: ['本周新豆'], tastes: ['浅烘', '中烘'] }],
        ['澳白', 2200, 'dish-coffee-4', 510, '双份浓缩，奶少一点', { tastes: beans, addons: milks }],
        ['橙汁美式', 2300, 'dish-fruittea-4', 430, '鲜橙汁上漂一层冷萃', { tastes: ['冰'] }],
      ],
      点心: [
        ['海盐可可蛋糕', 2600, 'dish-cake-2', 260, '微苦，配黑咖啡刚好'],
        ['乡村吐司', 1800, 'dish-bread-6', 190, '天然酵种，附一小碟桂花酱'],
      ],
    },
  },
  {
    id: 8, name: '麦垛蛋糕房', sign: '麦垛', category: 19, front: 'cake-2', districtCode: '421202', address: '咸宁市咸安区怀德路77号',
    place: [29.8559, 114.3268], phone: '0715-5550108', hours: '08:00-21:30', openedDaysAgo: 960, averageSpend: 4200,
    tags: ['动物奶油', '可定制', '当天现做'],
    intro: '动物奶油现做，生日蛋糕三小时可取。玻璃后面就是操作间，打奶油、抹面都看得见。生日蛋糕提前三小时订就能取，写字和插牌不加钱。',
    notes: ['蛋糕请冷藏，当天吃完', '可在备注里写生日祝福', '咸安城区满88元免费送'],
    menu: {
      生日蛋糕: [
        ['草莓鲜奶蛋糕 6寸', 12800, 'dish-cake-0', 310, '动物奶油，夹层铺满草莓', { listPrice: 15800, tags: ['热卖'], addons: choices({ 升级8寸: 5000, 生日插牌: 500, 数字蜡烛: 300 }) }],
        ['可可榛子蛋糕 6寸', 13800, 'dish-cake-6', 160, '黑可可淋面，榛子脆粒', { addons: choices({ 升级8寸: 5000, 生日插牌: 500, 数字蜡烛: 300 }) }],
        ['抹茶红豆蛋糕 6寸', 13800, 'dish-cake-3', 120, '甜度低，长辈喜欢', { addons: choices({ 升级8寸: 5000, 寿桃插牌: 500 }) }],
      ],
      面包点心: [
        ['牛奶吐司', 1600, 'dish-bread-4', 780, '手撕拉丝，第二天也软'],
        ['红豆吐司', 1900, 'dish-bread-5', 420, '蜜红豆自己煮', { tags: ['每天两炉'] }],
        ['桂花糕（盒）', 2800, 'dish-doupi-0', 530, '咸宁金桂，六块一盒，送人合适', { tags: ['伴手礼'] }],
      ],
    },
  },
  {
    id: 9, name: '山脚鸡汤馆', sign: '山脚', category: 17, front: 'chickensoup-3', districtCode: '421202', address: '咸宁市咸安区贺胜路310号',
    place: [29.8623, 114.3161], phone: '0715-5550109', hours: '10:00-20:30', openedDaysAgo: 2150, averageSpend: 5500,
    tags: ['土鸡', '柴火灶', '可停车'],
    intro: '柴火灶上的土鸡汤，配一碗锅巴饭。鸡是山上放养的，一年左右才下锅。柴火大灶三口锅轮着炖，鸡汤泡锅巴是这里的吃法。',
    notes: ['整鸡需提前两小时预订', '门口可停十二辆车'],
    menu: {
      鸡汤: [
        ['柴火土鸡汤（整只）', 12800, 'dish-chickensoup-3', 320, '四到五人份，汤面一层金黄', { tags: ['招牌', '需预订'] }],
        ['土鸡汤（例）', 3600, 'dish-chickensoup-0', 690, '一到两人份，随到随喝'],
      ],
      饭菜: [
        ['鸡汤泡锅巴', 800, 'dish-ricebowl-5', 880, '柴火饭的锅巴，脆着泡进去', { tags: ['必点'] }],
        ['小炒黄牛肉', 4800, 'dish-pork-5', 410, '本地辣椒，大火快炒', { tastes: spiciness }],
        ['清炒竹笋', 2600, 'dish-greens-7', 300, '楠竹春笋，只放盐'],
      ],
    },
  },
  {
    id: 10, name: '竹里米粉', sign: '竹里', category: 17, front: 'ricenoodles-2', districtCode: '421202', address: '咸宁市咸安区桂花西路菜场东门旁',
    place: [29.8497, 114.3159], openedDaysAgo: 60, averageSpend: 1200,
    tags: ['新开小摊', '现榨米粉'],
    intro: '菜场边的现榨米粉摊，摆到卖完为止。夫妻俩的小摊，粉是早上现榨的。没有电话，也没有准点，一般天亮出摊，粉卖完就收。',
    notes: ['只收现金和扫码', '粉卖完就收摊'],
    menu: {
      米粉: [
        ['肉丝米粉', 900, 'dish-ricenoodles-0', 260, '肉丝现炒，汤头清淡', { tastes: spiciness }],
        ['糊汤粉', 800, 'dish-ricenoodles-1', 310, '鱼汤熬到起糊，胡椒味重', { tags: ['胡椒鱼汤'] }],
        ['酸菜牛肉粉', 1400, 'dish-ricenoodles-7', 180, '自家腌的酸菜', { tastes: spiciness }],
      ],
      搭配: [
        ['煎饺（六个）', 600, 'dish-dumplings-6', 240, '韭菜鸡蛋馅，底子煎脆'],
        ['卤蛋', 200, 'item-eggs-2', 220, '头天晚上就泡在卤水里'],
      ],
    },
  },
  {
    id: 11, name: '云絮糖水铺', sign: '云絮', category: 19, front: 'dessert-2', districtCode: '421202', address: '咸宁市咸安区茶花路31号',
    place: [29.8467, 114.3263], phone: '0715-5550111', hours: '12:00-22:00', closed: true, openedDaysAgo: 700, averageSpend: 1500,
    tags: ['手作豆花', '低糖'],
    intro: '豆花和糖水，店面装修中。豆花每天点两桶，芋圆、绿豆沙、桂花冻都是自己做。正在重新装修，开门时间会在社区里说。',
    notes: ['装修期间暂停接单'],
    menu: {
      糖水: [
        ['桂花酒酿豆花', 1200, 'dish-sweetsoup-0', 0, '豆花嫩，酒酿是甜的'],
        ['芋圆烧仙草', 1500, 'dish-sweetsoup-4', 0, '七样小料，一碗管饱'],
        ['三球冰淇淋', 2200, 'dish-dessert-5', 0, '香草、可可、桂花各一球', { tags: ['夏天才有'] }],
        ['杨梅冰沙', 1600, 'dish-fruittea-7', 0, '杨梅季限定', { onSale: false }],
      ],
    },
  },
  {
    id: 12, name: '江渡鱼馆', sign: '江渡', category: 17, front: 'fish-5', districtCode: '421281', address: '赤壁市河北大道188号',
    place: [29.7262, 113.9021], phone: '0715-5550112', hours: '10:30-21:30', openedDaysAgo: 1420, averageSpend: 7200,
    tags: ['江湖鲜', '现杀现做', '有包间'],
    intro: '赤壁人请客常去的江鲜馆。水箱在门口，自己挑鱼，称完再下锅。鱼糕和鱼丸每天上午手打，汤用鱼骨熬白。',
    notes: ['鱼按时价，先称重再下锅', '可代为打包鱼糕'],
    menu: {
      鱼: [
        ['红烧鮰鱼', 8800, 'dish-fish-4', 270, '皮糯肉嫩，汤汁拌饭', { tags: ['招牌'], tastes: spiciness }],
        ['鱼头炖豆腐', 6800, 'dish-soup-5', 350, '汤白如奶，豆腐是本地石膏豆腐'],
        ['手打鱼丸汤', 4200, 'dish-sweetsoup-3', 410, '鱼肉占九成，弹'],
      ],
      家常: [
        ['赤壁鱼糕', 3800, 'dish-doupi-5', 330, '蒸好切片，可以带走', { tags: ['可打包'] }],
        ['干煸藕丝', 2600, 'dish-lotus-5', 240, '炸得脆，撒白糖'],
      ],
    },
  },
  {
    id: 13, name: '珞南豆皮大王', sign: '豆皮', category: 17, front: 'doupi-6', districtCode: '420111', address: '武汉市洪山区珞狮南路256号',
    place: [30.5046, 114.3427], phone: '027-55500113', hours: '06:00-20:00', openedDaysAgo: 3300, averageSpend: 1500,
    tags: ['过早', '学生最爱', '老店'],
    intro: '大学门口煎了九年的豆皮。两口直径一米的铁锅，一锅切三十二份。早上学生多，下午三点以后不用排队。',
    notes: ['出锅十分钟内最好吃', '可以备注多放笋丁'],
    menu: {
      豆皮: [
        ['经典三鲜豆皮', 900, 'dish-doupi-6', 2870, '鲜肉、香菇、笋丁，糯米粒粒分明', { tags: ['招牌'] }],
        ['牛肉豆皮', 1400, 'dish-doupi-1', 940, '卤牛肉丁加倍', { tastes: spiciness }],
        ['虾仁豆皮', 1600, 'dish-doupi-4', 520, '现剥河虾仁', { tags: ['新品'] }],
      ],
      搭配: [
        ['鸡蛋米酒', 500, 'dish-eggwine-4', 1120, '甜口，解腻'],
        ['热干面', 700, 'dish-noodles-6', 1630, '芝麻酱调得稀，好拌', { tastes: spiciness, addons: noodleExtras }],
      ],
    },
  },
  {
    id: 14, name: '橙几鲜果茶', sign: '橙几', category: 18, front: 'fruittea-4', districtCode: '420111', address: '武汉市洪山区雄楚大道412号',
    place: [30.5081, 114.3652], phone: '027-55500114', hours: '10:00-23:00', openedDaysAgo: 270, averageSpend: 1800,
    tags: ['鲜果现切', '自习友好', '第二杯半价'],
    intro: '鲜果现切现捣，二楼能自习。每天早上到一批水果，切完就挂售罄。二楼有两排长桌，期末那几周开到夜里十二点。',
    notes: ['水果按当天到货调整', '第二杯半价限同款'],
    menu: {
      鲜果茶: [
        ['爆橙茉莉', 1800, 'dish-fruittea-4', 1760, '两颗橙子一杯茶', { listPrice: 2000, tags: ['第二杯半价'], tastes: sweetness }],
        ['西柚红茶', 1900, 'dish-fruittea-1', 830, '果肉多，记得要粗吸管', { tastes: sweetness }],
        ['青柠气泡饮', 1600, 'dish-fruittea-5', 690, '不含茶，晚上也能喝', { tastes: ['冰', '少冰'] }],
      ],
      奶茶: [
        ['黑糖珍珠牛乳', 1700, 'dish-milktea-7', 940, '没有茶，只有鲜奶和珍珠', { tastes: ['热', '冰'], addons: toppings }],
        ['草莓厚乳', 2000, 'dish-milktea-2', 410, '草莓季才有', { tags: ['当季'], addons: toppings }],
      ],
    },
  },
]
