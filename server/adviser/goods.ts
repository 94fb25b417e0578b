/** What the shop sells: how well, for how much, and what runs out. */
import { and, eq, gte, lte, sql } from 'drizzle-orm'
import { type Period, periodsIn } from '../hearing/period'
import { type Product, products } from '../products/tables'
import { soldPieces } from '../purchases/tables'
import { dayOf } from '../town-time'
import { type Abilities, type Asked, money } from './ability'
import { productsNamed } from './named'

const TOP = 3
const SCARCE = 5

/** How many pieces of each were sold on these days. */
const soldIn = ({ store, shop }: Asked, { from, to }: Period): Map<number, number> =>
  new Map(store.db.select({ id: soldPieces.productId, count: sql<number>`sum(${soldPieces.quantity})` }).from(soldPieces)
    .innerJoin(products, eq(products.id, soldPieces.productId)).where(and(eq(products.shopId, shop.id), gte(soldPieces.day, from), lte(soldPieces.day, to))).groupBy(soldPieces.productId).all().map(({ id, count }) => [id, count]))

const onShelf = ({ store, shop }: Asked) => store.all(products, { shopId: shop.id, onSale: true, deletedAt: null })

/** By what was ordered on the days that are named, else by all that was ever sold. */
function ranked(asked: Asked, worstFirst: boolean): string {
  const [period] = periodsIn(asked.question).filter(({ name, from }) => from <= dayOf() && (name !== '今天' || asked.question.includes('今天')))
  const lately = period && soldIn(asked, period)
  const sold = ({ id, sales }: Product) => lately ? lately.get(id) ?? 0 : sales
  const weight = (product: Product) => sold(product) * (/赚|钱/.test(asked.question) ? product.price : 1)
  // "柠檬茶和橙橙茶哪个好卖" is about these two.
  const parts = asked.question.replace(/哪.*/, '').split(/[和跟与、，]|还是/).map(part => part.trim()).filter(part => part.length > 1)
  const compared = parts.flatMap(part => onShelf(asked).find(({ name }) => name.includes(part))?.id ?? productsNamed(asked.store, asked.shop, part)?.rows[0]?.id ?? [])
  const shelf = onShelf(asked).filter(({ id }) => new Set(compared).size < 2 || compared.includes(id)).sort((a, b) => worstFirst ? weight(a) - weight(b) : weight(b) - weight(a))
  const when = period?.name ?? ''
  if (!shelf.length) return '店里还没有在售的商品。'
  if (!worstFirst && !sold(shelf[0])) return `${when || '在售的商品'}还没有卖出过。`
  if (new Set(compared).size > 1) return `${when}${shelf[0].name}卖得${worstFirst ? '少' : '多'}：${shelf.map(product => `${product.name}${sold(product)}份`).join('，')}。`
  if (/各|每[样款种个]|分别|都卖/.test(asked.question)) return `${when || '一共'}：${shelf.map(product => `${product.name}${sold(product)}份`).join('，')}。在柜台直接付的不记买了什么。`
  const told = shelf.slice(0, TOP).map(product => `${product.name}（${sold(product)}份）`).join('、')
  return worstFirst ? `${when}卖得最少的是${told}。可以换张照片，或者和热销的搭成套餐；还是不动，就下架。` : `${when}卖得最好的是${told}。`
}

/** "是不是该下了" wants a yes or no. */
const DROP = /要不要|是不是该|该不该|[下撤砍停留]了?[吧吗好呢]|留不留|还.{0,3}不.{0,2}[卖做]|不想[做卖]|[留值]|干脆|淘汰|保留|去掉|可以不/

function tellDrop(asked: Asked): string {
  const { store, shop, question, before = '' } = asked
  const named = productsNamed(store, shop, question) ?? productsNamed(store, shop, before)
  const shelf = onShelf(asked).sort((a, b) => a.sales - b.sales)
  const product = named?.rows[0] ?? shelf[0]
  if (!product) return '店里还没有在售的商品。'
  const place = shelf.findIndex(({ id }) => id === product.id)
  if (place < 0) return `${product.name}已经下架了。`
  const tell = `${product.name}一共卖了${product.sales}份，在售的${shelf.length}款里${place ? `从少往多排第${place + 1}` : '最少'}`
  return place < shelf.length / 3
    ? `可以下。${tell}。舍不得的话，先和${shelf.at(-1)!.name}搭着卖两周，还不动再在“商品管理”里点“下架”。`
    : `先别下。${tell}，还有比它更该下的：${shelf[0].name}（${shelf[0].sales}份）。`
}

export const goods = {
  bestGoods: {
    asked: `什么卖得最好/橙子那个和柠檬那个哪个好卖/两样里头哪样卖得多/冰的和热的哪个卖得好/客人一般点什么/客人爱喝什么/大家都买什么/哪个商品最火/热销商品/哪个菜点得最多/销量排行/畅销的是什么/最受欢迎的是什么/招牌是哪个/客人最喜欢点什么/卖得好的有哪些/爆款是哪个/最近哪个商品卖得最好
      哪款奶茶卖得最火/这个月卖得最好的三样/今天哪个卖得好/哪个项目最受欢迎/哪个卖得最好/哪个项目最赚钱
      哪个东西最好卖/最火的是什么/主推哪个好/客人最爱点哪个/哪几样卖得快/卖得最多的东西/哪个是爆款/哪款走得快/大家爱吃什么/销量第一的是谁/什么最好卖/店里的招牌是啥/卖得好的前三名/哪个做得最多/最近大家都点什么/新品反响怎么样
      哪款奶茶最赚钱/客人都买些什么/最近什么好卖/什么东西卖得快/卖得最多的是什么/哪个销量最高/什么该多做点/哪个做成招牌好/大家喜欢什么口味/主打什么好/这个月的销冠/哪个菜最受欢迎/热门商品有哪些/什么最赚钱/哪样最挣钱/昨天什么卖得最多/冬天什么好卖/推荐客人点什么好/哪些该多备点
      鲜果茶和奶茶哪个卖得多/冬天卖什么好/什么适合冬天卖/客人这几天喜欢什么
      橙橙茶跟柠檬茶哪个好卖/最走俏的是什么/哪个卖得快/客人都点啥/卖得最火的前五/最近流行点什么/哪个做的人最多/什么项目做得多/哪一款好卖/该推哪个/招牌卖得怎么样
      什么价位的最好卖/有没有哪款可以做套餐/哪个搭配着卖好/哪些是招牌/客人冲着什么来的/卖得最好的给我看看/这周卖得最好的/哪一样最旺/销量前十/上个月什么最好卖/最受年轻人喜欢的/点单最多的是啥/人气最高的项目
      有啥喝的客人老点/客人老点哪个/回头点的是哪样
      来的人都爱点啥/招牌到底是哪个/啥子东西最俏/哪样最拿得出手/卖爆的是哪一款/哪个是顶梁柱/进门的人第一个点什么/主打哪样好/卖得最凶的三样/年轻人都点啥/最多人做的项目/哪个最招人喜欢
      要是只留三样东西留哪三样/哪样是摇钱树/客人来了我该推荐哪款/哪个菜回回都有人点/最好卖的排个名/什么卖得最欢/镇店之宝是哪样/大伙最认哪个/卖得最好的几样能不能告诉我/学生最爱哪款
      如果有人第一次来我给他推什么/卖得最好的拿出来做招牌/这个月谁是销量冠军/客人来了都奔着哪样/最抢手的是什么/大家最买账的/什么东西回头率高
      上个礼拜各样卖了多少我好定量/每样东西分别卖了多少份/把每款的销量列出来
      天气冷热饮卖得怎么样/什么最赚眼球/进店的人第一眼点啥/有没有哪样特别受小孩喜欢/哪样回头点的人多/哪几样撑起了生意/这个季节主打什么
      新品卖得怎么样/最近上的那几样有人买吗/热的好卖还是冰的好卖`,
    answer: asked => ranked(asked, false),
  },
  worstGoods: {
    asked: `什么卖不动/哪个菜点得最少/滞销商品/哪些没人买/销量最差的/卖得不好的有哪些/哪个不受欢迎/什么东西没人点/哪个商品可以下架/该下架哪个/卖得最差的是什么/哪些东西可以不卖了/最差的是哪个/哪款最不好卖/有没有卖不出去的
      哪几款可以砍掉/菜卖不完怎么办/哪些东西没人要/有什么卖不出去/卖不掉的怎么处理/不好卖的有哪些/哪样最没人气/有没有该淘汰的/卖得慢的是哪些/积压的货有哪些/哪个项目没人做/没人买的商品怎么办
      什么饮料没人点/要不要把卖不动的下掉/哪些该换掉/什么最不好卖/没人点的有什么/最近什么卖得少/哪个菜可以撤了/卖得慢怎么办/有哪些是滞销的/哪个最拖后腿/没销量的商品/菜单要不要精简/一个都没卖出去的有吗
      什么菜烂得快/哪个菜放坏了/哪个项目没什么人做
      哪样东西压货了/什么项目该停掉/哪个不走货/啥卖不出去/什么东西积压了/哪款没人喝/哪样没人买/什么该停了/哪个项目可以不做了/哪些货压在手里/最冷门的是什么
      快过期的东西怎么处理/要不要下架商品名/商品名没人做咋办/哪个该砍/卖得最慢的/最近没卖出去的/哪个东西不行/没销量的有几个/有什么要清仓/哪些不用再进了/上个月没人点的
      哪个奶茶是摆设/哪个东西是摆设/哪样放着没人动
      哪几样是摆着看的/哪样东西没人碰/没人理的是哪款/有没有东西一直没开张/最难卖的/哪几个是拖后腿的/菜单上哪样白占地方/有没有一个月都没卖掉的/垫底的是哪个
      有没有哪样东西是亏地方的/哪款可以淘汰/货架上落灰的是哪些/哪个一周都卖不出一份/卖得最惨的三样/哪些菜没人点白备料/最没人气的项目/哪样进了货卖不掉
      哪个东西可以不进料了/卖得最差的我想下掉/哪几样该换新的了/哪一个最不争气/卖得少的给我列几个/菜单瘦身该拿掉谁
      哪样东西我白备料了/上了新品没人理是哪个/有没有哪款可以换掉的/倒数三名是谁/哪些东西拖累菜单`,
    answer: asked => ranked(asked, true),
  },
  goods: {
    asked: `商品名卖了多少份/商品名卖得好差是不是该下了/商品名要不要下架/商品名还留着吗/商品名没人点要不要撤了/你说商品名还卖不卖/商品名该不该停/商品名是不是可以不做了/该砍掉哪个你说/商品名值得留吗/商品名老是剩下还要不要做/商品名干脆不卖了行不行
      商品名那个没人喝你说留不留/商品名这么难卖干脆撤了吧/商品名做起来麻烦又没人点停了好不好/商品名下了可不可惜/要不要把商品名从菜单上去掉/商品名是留还是不留/商品名我想砍了你看呢
      商品名我不想做了你觉得呢/商品名是不是该淘汰了/商品名要不要保留/卖不动的商品名还值不值得摆着/商品名麻烦得很不做了可以吗/商品名那款是砍掉还是再等等
      商品名卖了多少份/商品名卖得怎么样/商品名销量/商品名卖了几杯/商品名有人买吗/商品名多少钱/商品名还有货吗/商品名好卖吗/商品名还剩多少/商品名卖得动吗/商品名一共卖了几杯/商品名/商品名这个月做了几次/商品名今天卖了多少
      商品名今天卖出去多少/商品名还剩几袋/商品名卖得动不/商品名库存多少/商品名什么价/商品名一个月做多少次/商品名一天卖几份/商品名卖得好不好/商品名有人点吗/商品名够不够卖/商品名还有多少/商品名上个月卖了多少
      商品名一个月能卖几袋/商品名卖完了吗/商品名这周卖了几份/商品名最近怎么样/商品名现在卖多少钱/商品名有多少库存/商品名昨天卖了几个/商品名做了几次/商品名卖得多吗/商品名涨价后卖得怎么样/商品名还能卖几天
      商品名还有料吗/商品名一天走几盒/谁经常买商品名/商品名怎么没人买/商品名受不受欢迎/商品名卖得如何/商品名和别的比怎么样
      商品名还有吗/商品名这个礼拜走了几杯/商品名卖脱几多/商品名还有几盒/商品名怎么没人点/商品名这个月出了多少/商品名上周做了几次/商品名走得快吗/商品名一共几多钱/商品名卖到哪了
      商品名有人买没/商品名今天卖完没/商品名那个还剩多少/商品名一个月走几桶/谁订了商品名/商品名一共做了几单/商品名进了多少/商品名上架了吗/商品名销路怎么样/商品名有货没/商品名最近卖了几个
      商品名走得动不/商品名动销怎么样
      商品名那个一天走几杯/商品名还剩多少份/商品名有人要没/商品名出了几单/商品名这个礼拜动了没/商品名一共做了几次/商品名现在标价多少/商品名最近行情怎么样/商品名走了多少/商品名还有存货没
      商品名这周怎么样/商品名一共出了几杯/商品名昨天卖得动吗/商品名有多少人买过/商品名还卖得掉吗/商品名今天走了几份/商品名月销多少/商品名做过几个人了/商品名卖了没/商品名几块钱一份来着
      商品名那个卖得动吗/商品名这几天走得怎么样/商品名总共卖过多少/商品名库存够不够/商品名有几个人点/商品名是不是没什么人喝/商品名昨天出了几份/商品名不划算还要不要卖/商品名该不该从菜单上划掉
      商品名改成六块然后搭奶茶卖行不行
      我想知道商品名是不是冬天没人喝/商品名有没有库存/商品名现在还有多少份能卖/商品名上周末卖了几份/商品名和上个月比/商品名一天能走几份/商品名最近有人点没有/商品名一个月收入多少/光商品名一个月卖多少钱
      这个月商品名收入比上个月多了多少/商品名这个月比上个月呢/商品名够不够今天卖的`,
    answer: asked => {
      if (DROP.test(asked.question)) return tellDrop(asked)
      const named = productsNamed(asked.store, asked.shop, asked.question)
      if (!named) return '商品里没有找到这个名字。'
      const [period] = periodsIn(asked.question)
      const lately = period && soldIn(asked, period)
      return named.rows.map(({ id, name, sales, price, stock, onSale }) =>
        `${name}一共卖了${sales}份${lately ? `，${period.name}卖了${lately.get(id) ?? 0}份${/赚|钱|收入/.test(asked.question) ? `（${money((lately.get(id) ?? 0) * price)}）` : ''}` : ''}，售价${money(price)}${stock === undefined || stock === null ? '' : `，库存${stock}`}${onSale ? '' : '，现在下架了'}。`).join('')
    },
  },
  shelf: {
    asked: `最贵的商品是哪个/最便宜的是什么/菜单给我看看/我有多少商品/在售商品有几个/一共上架了多少东西/店里有几样菜/商品有哪些/菜单上有多少个/下架了几个/最贵的东西是啥/我都卖些什么/商品价格列一下/有哪些项目
      我店里卖什么/列一下商品/商品清单/一共几个商品/哪个最贵/价格最高的是哪个/有多少个项目/上架了几样/我上了多少商品/价目表给我看看/店里都有啥
      我店里有几样东西/有什么商品在卖/哪个最便宜/商品一共多少种/目前上架的有哪些/看看我的菜单/有多少商品没上架/价格都是多少
      豆腐有没有上架/菜单有多少样/店里的价目/现在卖几种东西/都有什么项目/最高价的是哪个/哪些在卖
      我现在挂了几样东西在卖/最贵的卖多少/菜单上都有些啥报给我听/我店里一共几个品/价钱最高的那个是哪样/最便宜的几块/有几样现在是下着的/我卖的东西清单
      我菜单上多少样东西/目前架上都有什么/哪些是上着的哪些是下着的/报一遍价目表/我的项目有哪些分别多少钱/最贵和最便宜的
      我卖哪些东西来着/店里所有商品和价格/菜单一共几页几样/最低价是哪个/现在哪些没上架`,
    answer: asked => {
      const all = asked.store.all(products, { shopId: asked.shop.id, deletedAt: null })
      const shelf = onShelf(asked).sort((a, b) => b.price - a.price)
      if (!shelf.length) return '店里还没有在售的商品。'
      const off = all.length - shelf.length
      return `在售${shelf.length}个商品${off ? `，下架${off}个` : ''}。最贵的是${shelf[0].name}（${money(shelf[0].price)}），最便宜的是${shelf.at(-1)!.name}（${money(shelf.at(-1)!.price)}）。`
    },
  },
  stock: {
    asked: `该补什么货/哪些快卖完了/库存还有多少/什么缺货了/要不要补货/哪个没货了/库存不足的有哪些/该进什么货/货够不够/库存不够的有哪些/要进什么货了/哪些要补货/有没有断货的/明天备多少货
      哪些货不多了/库存够吗/明天要备多少杯的料/什么快没了/需要进货吗/有没有缺货的/货还够卖几天/该订货了吗/什么要补/哪个快断货了/库存情况
      货还有多少/什么快卖光了/缺什么货/哪些东西快没了/该备什么货/过年要备多少货/今天要进什么/哪样没库存了/库存还剩几件/仓库里还有什么
      要进什么货/该进货了吗/进点什么货好/今天该进多少货
      库存里什么最少/什么该补了/哪些要进/剩得最少的是什么/货架上什么空了/明天要买什么材料/哪样快没有了/要不要叫货
      今天的菜卖完没/什么卖空了/还有什么没货/要订多少货/货还够不够/哪些只剩几个了/补什么货好/缺货的有几样
      有没有什么要断了/哪样见底了/今天要不要去进货/货架上还够不够/什么东西不多了/该去批发市场了吗/有没有卖空的/冰箱里还剩什么/哪个快没了/库存报一下
      仓库还撑得住吗/什么快卖断了/有没有哪样只剩一两个/缺什么我去买/该订货的是哪几样/库存多不多
      要去市场了缺什么/有没有缺货的东西/还剩多少货/快没货的提醒我/哪样该补了
      杯子还剩多少/一天用多少杯子/吸管够不够
      我该进多少商品名的料/要买多少柠檬/该补多少货`,
    answer: ({ store, shop: { id: shopId } }) => {
      const low = store.all(products, [{ shopId, onSale: true, deletedAt: null }, lte(products.stock, SCARCE)], { order: 'stock' })
      return low.length ? `快卖完的有${low.map(({ name, stock }) => `${name}（剩${stock}）`).join('、')}。` : `在售的商品库存都在${SCARCE}件以上，暂时不用补。`
    },
  },
} satisfies Abilities
