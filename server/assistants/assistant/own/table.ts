/** What holds for every table of somebody's own things. */
import { type Source, source } from '../../records/source'
import type { Fact, Part, Table } from '../../records/table'
import { EVER } from '../../records/when'
import { dateText, type Own, shopName, shopsIn } from './shops'

/** How something is done, or whether it may be, is told by fixed answers: "怎么充值", "能不能退", "在哪里写评价". */
const WAYS = new RegExp([
  '怎么|如何|凭什么|帮我(?![查看算])|在哪(?=[看找查])|[能可]不[能可]以?|可以|会不会|要不要|为什么|[想让]|到哪[了里]|[退丢坏删改换]', '(?<!不)[能会要得](?=[^，]*[吗没不](?:$|，))',
  '哪里(?=[能可去看找点写发改换加设关开充办领查删填退](?![了过的到]))', '够[^，]*[买做吃喝换付洗剪]',
].join('|'))

/** "是哪天的", where a table has no words of its own for that. */
function onDay<Row>({ at, facts = [] }: Table<Row>): Fact<Row>[] {
  return at && !facts.some(({ said }) => said.test('哪天')) ? [{ said: /什么时[候间]|哪[几一]?天|几号|几时|哪日/, of: row => dateText(at(row)) }] : []
}

interface OwnTable<Row> extends Table<Row> {
  /** What people ask of one: it is told whole. */
  asked?: RegExp
}

/** Of what they have or did all is meant, however long ago. */
export function ownTable<Row>(name: string, { asked, ...table }: OwnTable<Row>): Source {
  const { whole, facts = [] } = table
  return source<Row>(name, { usual: EVER, elsewhere: WAYS, ...table, facts: [...facts, ...asked && whole ? [{ said: asked, of: whole }] : onDay(table)] })
}

/** "去过哪几家" */
const byShop = <Row>(nameOf: (row: Row) => string): Part<Row> => ({ said: /哪[一几些]?个?[家店]|什么店|哪里|在哪(?![看找查])|[几多]少?家|谁/, of: nameOf, unit: '家' })

/** Rows that are each of a shop: "慢桥那张", "是哪几家的". */
export function ofShops<Row>(asker: Own, all: Row[], shopOf: (row: Row) => number | null | undefined) {
  const nameOf = (row: Row) => shopName(asker, shopOf(row))
  return { rows: () => all, who: shopOf, whom: '家', nameOf, people: shopsIn(asker, () => all.map(shopOf)), parts: [byShop(nameOf)] }
}
