/** What the shop sells: each with its price, its stock, and how much of it was sold. At the counter nobody notes what a payment was for. */
import { and, eq, gte, inArray, isNotNull, lte, min, sql } from 'drizzle-orm'
import { literally } from '../../../../src/shared/literally'
import { productText, tipsOf } from '../../../catalog/products/in-words'
import { type Product, products } from '../../../catalog/products/tables'
import { dayAfter, dayOf } from '../../../core/town-time'
import { soldPieces, visits } from '../../../sales/purchases/tables'
import { dayText } from '../../records/aims'
import { namedIn } from '../../records/named'
import { source } from '../../records/source'
import type { Named } from '../../records/table'
import { lately, untilNow, type When, within } from '../../records/when'
import { once } from '../once'
import { NEVER, type Whose } from './whose'

/** How many pieces of each were sold. */
const soldOn = once((store, shop, when: When): Map<number, number> => {
  const counts = new Map<number, number>()
  const add = (id: number, count: number) => counts.set(id, (counts.get(id) ?? 0) + count)
  const isMeant = within(when)
  if (when.hours) {
    const bought = store.all(visits, [{ shopId: shop.id }, gte(visits.day, when.from), lte(visits.day, when.to)]).flatMap(({ bought }) => bought)
    for (const { at, pieces } of bought) if (isMeant(at)) for (const { productId, quantity } of pieces) add(productId, quantity)
    return counts
  }
  const own = store.db.select({ id: products.id }).from(products).where(eq(products.shopId, shop.id))
  const rows = store.db.select({ id: soldPieces.productId, day: soldPieces.day, count: sql<number>`sum(${soldPieces.quantity})` }).from(soldPieces)
    .where(and(inArray(soldPieces.productId, own), gte(soldPieces.day, when.from), lte(soldPieces.day, when.to))).groupBy(soldPieces.productId, soldPieces.day).all()
  for (const { id, day, count } of rows) if (isMeant(new Date(`${day}T12:00`).toISOString())) add(id, count)
  return counts
})

const firstSold = ({ store, shop }: Whose) => store.db.select({ day: min(soldPieces.day) })
  .from(soldPieces)
  .innerJoin(products, eq(products.id, soldPieces.productId))
  .where(eq(products.shopId, shop.id))
  .get()?.day ?? undefined

const DAYS = 30
/** What won't last so long has to be ordered. */
const SOON = 14
const UNKNOWN = '在柜台直接付的不记买了什么。'

function whyNotSold({ onSale, stock, deletedAt }: Product): string | undefined {
  if (deletedAt) return '已经删除了'
  if (!onSale) return '下架了，客人看不到。在商户中心点“商品管理”，找到它点“上架”'
  return stock === 0 ? '卖完了。有货了，在“商品管理”点“编辑”改“库存”' : undefined
}

export function goods(whose: Whose, question: string) {
  const { store, shop } = whose
  const all = () => store.all(products, { shopId: shop.id, deletedAt: null })
  // What was deleted has still been sold: its whole name means it, where nothing else is called so.
  const gone = () => store.all(products, [{ shopId: shop.id }, isNotNull(products.deletedAt)]).filter(({ name }) => question.includes(name))
  const sold = (when?: When) => {
    const counts = when && soldOn(store, shop, when)
    return ({ id, sales }: Product) => counts ? counts.get(id) ?? 0 : sales
  }
  const begun = firstSold(whose)
  const categories = [...new Set(all().map(({ category }) => category))].filter(Boolean)
  // "水果茶和奶茶" are kinds, where both are.
  const kinds = namedIn(question, categories, category => category)
  const meant: [called: string, category: string][] = kinds.some(({ called, rows }) => kinds.length > 1 || rows.length === 1 && rows[0].endsWith(called))
    ? kinds.map(({ called, rows }) => [called, rows[0]])
    : categories.map(category => [category, category])
  const daysLeft = (row: Product) => { const speed = sold(lately(DAYS))(row) / DAYS; return row.stock && speed ? Math.floor(row.stock / speed) : Infinity }
  /** By its name; a kind is none, unless it stands in a longer name: 四人套餐. */
  const named = (text: string): Named<Product>[] => {
    const isKind = ({ called, at }: Named<Product>) => meant.some(([kind]) => {
      const start = text.indexOf(kind)
      return start >= 0 && start <= at && at + called.length <= start + kind.length
    })
    return namedIn(text, [...all(), ...gone()], ({ name }) => name, true).filter(one => !isKind(one)).map(one => {
      // "桂花奶茶" is 金桂珍珠奶茶, and no 西柚桂花饮.
      const [said, kind] = meant.find(([said]) => text.startsWith(said, one.at + one.called.length)) ?? []
      const isLike = ({ name, category }: Product) => category === kind && Array.from(one.called).some(sign => name.includes(sign))
      const like = said && !one.rows.some(({ category }) => category === kind) ? all().filter(isLike) : []
      return like.length ? { ...one, called: one.called + said, rows: like } : one
    })
  }
  return source<Product>('goods', {
    untold: /(?:[SMLX\d]+|[大中小均几哪]个?)码|尺码|[红黄蓝绿黑白灰紫粉]色(?!系)的?/,
    called: '商品', unit: '款样种个件',
    said: /[商产]?品|项目|喝的|吃的|货|东西|[款样种]|饮料|饮品|菜单|单品|在售/,
    call: ({ name, deletedAt }) => `${name}${deletedAt ? '（删除了）' : ''}`,
    rows: all,
    since: () => begun,
    whole: productText,
    // 当日时蔬篮 for 蔬菜篮
    like: name => all().filter(one => Array.from(name).filter(sign => one.name.includes(sign)).length > 1).map(one => one.name),
    named,
    traits: [
      ...meant.map(([called, category]) => ({
        said: new RegExp(literally(called)),
        called,
        not: `不是${called}`,
        kind: 'category', isName: true,
        is: (row: Product) => row.category === category || called !== category && row.name.includes(called),
      })),
      { said: /(?:要|该|需要?)?[补缺](?:什么|哪些|点|些)?货|库存不[足够]|快(?:[断卖]|没)[完货有]了?/, called: `库存不够卖${SOON}天`, not: `不用补货，库存够卖${SOON}天以上`, is: row => daysLeft(row) < SOON },
      { said: /下架|下了架/, called: '下架了', not: '没下架', is: ({ onSale }) => !onSale }, { said: /在售|上架|在卖/, called: '在售', is: ({ onSale }) => onSale },
      { said: /(?:写了?|有|标了?)(?:原价|划线价)(?:划掉)?的?|(?:原价|划线价)划掉的?|划掉的|打折的/, called: '写了原价', is: ({ listPrice, price }) => Boolean(listPrice) && listPrice! > price },
      { said: /没有?(?:图|照片)/, called: '有照片', is: ({ pictures }) => pictures.length > 0 },
      {
        said: /(?:一[份个杯件样][^，]{0,2})?(?<!有|最)没(?!在)[^，]{0,3}(?:卖[^，的]{0,3}|销量|动)|(?<!最)没人[点买要喝吃]过?/,
        called: '卖出过',
        during: when => { const count = sold(when); return row => count(row) > 0 },
      },
    ],
    values: [
      {
        said: /有人[点买要喝吃]过?|(?<!一[杯份个件次袋])卖|销|走|快(?=[些点的]|$)|(?<!怎么|会|能)做(?:了|过|得)?(?=[几多最])|[订点]得|畅销|受欢迎|热门|(?<=最(?:没|少)?)人?[点买要喝吃]/,
        note: UNKNOWN,
        called: '卖了',
        unit: '份杯件个瓶盒次袋单',
        most: '卖得最好', least: '卖得最少',
        during: sold,
      },
      {
        said: /(?:卖得最)?(?<![原进])[价贵]|卖得最便宜|收[他她]?多少|(?<=^[^·]*)(?<!一天)卖(?:多少|几多)(?=$|[，呢])|(?<=[升斤克个枚寸大小中][装盒杯瓶袋]?的?我?)卖(?:多少|几多)(?![份杯个])|(?<=原价[^？]*)卖多少|便宜(?!多少)|卖(?:多少钱|几块)|一[杯份个件次袋]卖(?:多少|几)(?!了)|多少钱一|一[杯份个]多少钱/,
        called: '售价', unit: '元块', most: '最贵', least: '最便宜',
        isEach: true,
        of: ({ price }) => price,
      },
      {
        said: /库存|存货|各有|各剩|还?剩|还有(?!哪|谁)|余下/,
        called: '库存', unit: '份杯件个瓶盒', most: '库存最多', least: '库存最少',
        of: ({ stock }) => stock ?? 0,
        tell: (value, row) => row && typeof row.stock !== 'number' ? '没设，一直能卖' : `${value}份`,
      },
      { said: /便宜多少|差价|减了/, called: '便宜', unit: '元块', most: '便宜得最多', least: '便宜得最少', of: ({ price, listPrice }) => (listPrice ?? price) - price, isEach: true },
      { said: /原价|划线价/, called: '原价', unit: '元块', most: '原价最高', least: '原价最低', of: ({ price, listPrice }) => listPrice ?? price, isEach: true },
      {
        said: /[赚挣]|收(?!.{0,2}多少)|收了|营业额|卖了多少钱/,
        note: UNKNOWN,
        called: '按售价收了', unit: '元块', most: '收得最多', least: '收得最少',
        during: when => { const count = sold(when); return row => count(row) * row.price },
      },
      {
        said: /够几天|够?卖几天|(?:几|多少)天卖完/,
        called: '照App里记下的卖法还够', note: UNKNOWN, unit: '天', most: '够卖得最久', least: '最先卖完', isEach: true,
        of: row => daysLeft(row),
        tell: days => days === Infinity ? '很久' : `${Math.round(days)}天`,
      },
    ],
    facts: [
      { said: /规格|分钟|多久(?!没)|几久|好久|多长时间|[糖甜]度|口味|加料|有[几多]大|几种装|[\d一二两三四五六七八九十]+(?:(?:斤|克|升|毫升|个|片)装|[个枚]的)|大[盒瓶袋桶]|(?<![一每])[大中小]杯/, of: productText },
      {
        said: /(?:够不够卖|够卖|撑|卖)到[^，]{0,4}|够卖(?!几天)|撑得|(?:要不要|该不该)[再多]?进(?:一?点|货|些)/,
        of: row => { const days = daysLeft(row); return typeof row.stock !== 'number' ? '没设库存，一直能卖' : days === Infinity ? '近30天没卖动，不会缺' : `够，照App里记下的卖法还够${days}天，到${dayText(dayAfter(dayOf(), days))}` },
      },
      { said: /(?:还有|有没有|没|断)货|卖完|缺货/, of: ({ stock }) => typeof stock !== 'number' ? '没设库存，一直能卖' : stock ? `还有${stock}份` : '卖完了' },
    ],
    parts: [{ said: /哪一?[类种](?=商品|东西|卖|$)|分类/, of: row => row.category || '没分类的' }],
    details: product => [product.description, ...tipsOf(product)].join('；'),
    off: whyNotSold,
  })
}

interface Sold { day: string; name: string; quantity: number }

/** Each product on each day that it was handed over, uses of cards among them. For the language model, which puts them together by itself. */
export function soldByDay(whose: Whose) {
  const { store, shop } = whose
  return source<Sold>('sold', {
    called: '每天卖出的商品', unit: '条', said: NEVER, isSum: true, hasNoHours: true, since: () => firstSold(whose), at: ({ day }) => new Date(`${day}T12:00`).toISOString(), call: ({ name }) => name, note: UNKNOWN, meaning: '按取货、用卡的日子算。谁买的查visits。',
    rows: ({ from, to } = untilNow()) => store.db.select({ day: soldPieces.day, name: products.name, quantity: soldPieces.quantity }).from(soldPieces)
      .innerJoin(products, eq(products.id, soldPieces.productId)).where(and(eq(products.shopId, shop.id), gte(soldPieces.day, from), lte(soldPieces.day, to))).all(),
    values: [{ said: NEVER, called: '卖了', unit: '份', most: '最多', least: '最少', of: ({ quantity }) => quantity }],
    parts: [{ said: NEVER, of: ({ name }) => name }],
  })
}
