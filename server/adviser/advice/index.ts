/** What a merchant might do, from plain rules and his shop's own facts. */
import { factsOf } from '../../advice/facts'
import { findingsIn } from '../../advice/findings'
import { averageSale, shopFigures } from '../../figures'
import { dayAfter, dayOf } from '../../town-time'
import { type Abilities, type Asked, money, says } from '../ability'
import { hours } from '../hours'
import { copy } from '../writing'
import { attracting } from './attract'
import { campaigns } from './campaign'
import { complaints } from './complaint'
import { pricing } from './pricing'
import { rivalry } from './rivals'

const MOST = 3

const steps = ({ store, shop }: Asked) => findingsIn(factsOf(store, shop.id)).slice(0, MOST).map(({ title, why }, index) => `${index + 1}. ${title}。${why}`).join('\n')

function adviseAll(asked: Asked): string {
  const { week, before, growth } = factsOf(asked.store, asked.shop.id)
  return `近7天收款${money(week.takings)}，比前7天${growth('takings') < 0 ? '少' : '多'}${Math.abs(growth('takings'))}%；到店${week.visits}人次，前7天${before.visits}人次。可以这样做：\n${steps(asked)}`
}

/** A coupon from a little above what is spent now makes people add one thing. */
function tellBasket({ store, shop }: Asked): string {
  const month = shopFigures(store, shop.id, dayAfter(dayOf(), -30), dayOf(), { byDay: false })
  const [usual, { hot: [best, next] }] = [averageSale(month), factsOf(store, shop.id)]
  const least = Math.ceil(usual * 1.2 / 500) * 5
  return `现在平均每笔${money(usual)}。做一张“满${least}减${Math.max(2, Math.round(least / 10))}”的券，客人会多拿一样来凑；${best && next ? `再把${best.name}和${next.name}搭成一份卖。` : '再把卖得好的两样搭成一份卖。'}`
}

/** More room, more people, another shop: only what the last weeks carry. */
function tellGrowing({ store, shop }: Asked): string {
  const { growth } = factsOf(store, shop.id)
  const change = growth('takings')
  return `${change < 0 ? '先别急' : '可以考虑，别一步到位'}：近7天收款比前7天${change < 0 ? '少' : '多'}${Math.abs(change)}%。先看三样：忙的时候是不是天天有人等不到；新添的钱几个月能赚回来；你不在，店里转不转得动。三样都过了再动手，先小一点试三个月。`
}

/** Whether something is worth it shows in a week, for no more than a day brings in. */
function tryOut({ store, shop }: Asked): string {
  const { week } = factsOf(store, shop.id)
  return `可以小试，别一次压钱：先做一周，花的不超过一天的收款${week.takings ? `（你现在平均一天${money(Math.round(week.takings / 7))}）` : ''}。每天卖得掉八成，就留下；一半都卖不掉，就停。试之前问五个常来的客人，三个说要，再动手。`
}

function keepThem({ store, shop }: Asked): string {
  const { asleep, members } = factsOf(store, shop.id)
  return `让他走的时候就想着下一次：记住他喜欢什么，结账时说一句“下次给您留着”，再给一张两周内能用的小券。${asleep ? `现在${members}位会员里有${asleep}位超过60天没来，先给他们发条消息，在“精准营销”里勾上。` : '来过三次的，在“精准营销”里单独谢他一句。'}`
}

/** What already sells is the surest beginning. */
function tellNovelty({ store, shop }: Asked): string {
  const { hot: [best], slow: [idle] } = factsOf(store, shop.id)
  return `${best ? `从卖得最好的${best.name}变一变最稳：换个口味、出个小份，或者做一款应季的。` : '先问常来的客人“还想要什么”，听到三次的就值得试。'}先少做一点试卖一周，有人点第二次再写进菜单。${idle ? `上一样就下一样，${idle.name}近30天没人订，可以让位。` : '上一样就下一样，样数别越来越多。'}`
}

export const advice = {
  advice: says(adviseAll, [
    [/进多了|卖不[动完]|压[的了]|甩|剩[了的]|不新鲜|快坏|坏了.{0,4}(?:快|搞)|快过期|过期|断码|烂/, '趁早便宜卖，别等：今天先打七折，和卖得最好的搭着卖；过两天还剩就五折。变味、过期的一件不能卖。想马上有人来，在“AI自媒体”发一条到社区，写清楚多少钱、卖到几点；下次照平时的量减两成进。'],
    [/(?:好评|评价|夸).{0,6}(?:返|送|给\S?[钱块])/, '不行，拿钱或东西换好评算虚假宣传，查到要罚。可以送，但不能要求写好评：先送一小份，再说“觉得怎么样，在App里给我们写一句”。'],
    [/好评|评分|评价|夸/, '趁客人说“好”的时候开口：“麻烦您在App里给我们写一句。”真心夸的人多了，分自然上去；排队久、等得慌这些老毛病先改掉。'],
    [/客单价|套餐怎么搭|多[买花点](?!钱)|多.{0,2}样|顺手|两杯|多带/, tellBasket],
    [/外卖/, '可以先试一个月：外卖平台一般要抽两成左右，还有包装和优惠，每份赚得比店里少。挑两三样不怕颠、不怕凉的上，店里闲的时段才开；算下来一份赚不到钱的就撤。上外卖平台要去那个平台自己的App申请。'],
    [/新品|上新|换啥|新产品|新口味|品类|加点什么|添什么|[卖推]什么/, tellNovelty],
    [/分店|第二家|再开一|扩大|盘下来|再加一?张|再请|请人|请个人|重新装修/, tellGrowing],
    [/收手|还有救|关[了门]算|撑不|熬/, '先算一笔账再定：一个月收的，减掉材料、房租、人工和水电，连着三个月都倒贴，又找不到能改的地方，就早点转，少亏就是赚。把每份成本、卖价和一个月开销告诉我，我帮你算一天要卖多少份才够。'],
    [/浪费|损耗/, '少进、勤进：先照平时的量减两成，卖完了第二天再加。当天到期的，关门前两小时便宜卖。要备多少可以问我“明天要备多少”。'],
    [/(?:春节|过年|年三十|初[一二三四五六七八几]|清明|端午|国庆|五一|放假).{0,10}(?:开门|开不开|放几天|关几天|几点)|关几天/, '看客人在不在：街坊回来过节、走亲戚要买的，除夕上午和初二以后都值得开；靠学生和上班族的，就跟着他们放。去年同一天收了多少可以问我。开不开都提前一周贴出来。'],
    [/[回留]住|回头客|老客.{0,6}(?:多来|回来)|第二回|留不住/, keepThem],
    [/看看就走|看一眼|不买|买的少|光问|没点/, '进来不买，多半是不知道买什么，或者看不到价钱。门口和柜台写清楚最好卖的三样和价钱；进门只说一句“随便看，第一次来先试这个”，给他尝一口。'],
    [/坐久/, '给他留下来的理由：插座、热水、软一点的凳子，再放几本书或一副棋。坐久了会再点一份，过一小时去问一句“要不要添点热的？”'],
    [/坐.{0,6}(?:一天|太久|久)|快点走|排队|等不及|不够用|坐不下/, '人多的那一两个小时，先收单、再做：排队的时候就点好，坐着的客人笑着问一句“要不要再来一份，后面有人等位”。空的时候坐多久都欢迎，有人坐着，过路的才肯进来。'],
    [/什么时候.{0,4}(?:[卖上摆]|开始)|提前几天/, '大节的东西提前半个月摆出来，头一周先收预订，照预订的数进货；当天才吃的，前三天开始卖。剩的最怕压，宁可少进一次、多补一次。'],
    [/省钱|省一点/, '先看三样最容易漏的：料放多了、东西进多了、闲的时候人请多了。每样称着放，照卖的数进，只在最忙的那两小时请钟点工，一个月能省出一笔。'],
    [/要不要.{0,8}[卖搞进加添买]|搞不搞|加不加|送不送|[行好]不行|好不好|靠谱|好卖|划得来|合适吗|值不值|能不能放|你说呢|该不该|要不要也/, tryOut],
    [/学校|学生|放假|暑假|寒假/, '学生走了，就做留下来的人：带孩子的、买菜的、附近上班的。口味清淡一点，做个小份便宜的，进货照平时减三成。人少的这段正好拍照片、修东西、给老客发券，开学前一周再热闹起来。'],
    [/下雨|雨[多天水]|下雪|刮风/, '雨天人不出门，就请他先订：早上在社区发一句“今天下雨，订好了来拿，不用等”，附近几步路的自己送。门口放把伞、铺块垫子，躲雨的也会坐下来。备货减三成，别浪费。'],
    [/天[一太]?热|热死|热得|夏天|三伏|37度/, '热天卖凉快和省事：把冷的、清爽的放在最前面，做一样进门就能拿走的；空调打足，门口写上“里面凉快”。最热的下午少备货，把力气放在傍晚以后。'],
    [/天[一太]?冷|冬天|天气冷|降温/, '冷天卖一口热乎：把热的放在最前面，门口看得见冒热气；给坐下来的人先倒杯热水。天黑得早，晚上的灯打亮，早点开始卖。'],
    [/修路|停不了车|围起来/, '路通不了，就让老客知道怎么走：发条站内信，写清楚从哪边进、车停哪里；几步路的自己送。修多久去问一声社区，再照这个减进货，房租也可以找房东商量。'],
    [/淡季/, '淡季别硬撑着打折。做三件事：少备货、把人手排松一点；给老客发一张只有这个月能用的券；把旺季没空做的拍照、上新、修东西做完。'],
    [/预约.{0,6}定金|收定金|先送货后付款/, '数目大的、做了就不能给别人的，要先收一半，扫收款码就行，写明不来退不退。几十块的小单不用收，打个电话确认就够。'],
    [/跑路|不敢搞|办卡的人少|愿意充/, '让他充小的：先做一张一两百块的卡，送一成，用完了自然会再充。话说在明处：余额手机上随时看得到，不想用了来退。'],
    [/服务员够|几个人够|排队短|忙不过来/, '先看最忙的是哪一两个小时，问我“几点最忙”。只在那时候请个钟点工，比多请一个整天的省；能提前做好的，闲的时候先做。'],
  ]),
  ...attracting, ...campaigns, ...copy, ...complaints, ...pricing, ...rivalry,
  quietHours: {
    answer(asked) {
      // "九点以后还开吗" asks what comes in then.
      if (/点(?:钟|半)?(?:以?后|再|开)|还.{0,2}开|早点关/.test(asked.question)) return hours.busyTimes.answer(asked)
      const quiet = /下午|上午|早上|中午|晚上|周[一二三四五]|工作日|白天|平时/.exec(asked.question)?.[0] ?? '闲的那段'
      return `${hours.busyTimes.answer({ ...asked, question: /周|星期|礼拜|工作日|平时/.test(asked.question) ? '一周哪天最忙' : '几点最忙' })}${quiet}可以做一份只在这时候卖的小套餐，或者发一张写明“${quiet === '闲的那段' ? '这个时段' : quiet}用”的小额券，把人引过来；店员就趁这时候备料、拍新照片、给没来的老客发消息。`
    },
  },
} satisfies Abilities
