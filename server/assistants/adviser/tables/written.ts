/** What the shop wrote down, or had written: its own knowledge, lines that sell its products, by which words people find it, and what it was advised. */
import { searchWords } from '../../../back-office/search-profile/form'
import { type SearchProfile, searchProfiles } from '../../../back-office/search-profile/tables'
import { products } from '../../../catalog/products/tables'
import { dayOf } from '../../../core/town-time'
import { type Advice, advices } from '../../advice/tables'
import { type ActionPlan, actionPlans } from '../../autopilot/tables'
import { type Knowledge, knowledge as entries, type Script, scripts as records } from '../../knowledge/tables'
import { dayText } from '../../records/aims'
import { namedIn } from '../../records/named'
import { listed } from '../../records/phrases'
import { source } from '../../records/source'
import type { Whose } from './whose'

/**
 * Hears a question for the text itself and not for the title: "写了什么", "写哪些", "哪几条" or "有啥". The
 * fact in `knowledge` answers it with the content, less its last full stop.
 */
const CONTENT = /写了?(?:什么|啥|么事|哪些)|内容|哪几?[条些]|有(?:什么|啥)/

/**
 * `all` is a function, so the store is read when the rows are asked for and not when the source is
 * built. The newest entry, by id, comes first.
 */
export function knowledge({ store, shop: { id: shopId } }: Whose) {
  const all = () => store.all(entries, { shopId }, { order: '-id' })
  return source<Knowledge>('knowledge', {
    called: '知识库里写的', unit: '条个', said: /知识库/, rows: all, call: ({ title }) => `“${title}”`, text: ({ title, tags, content }) => `${title}${tags}${content}`,
    facts: [{ said: CONTENT, of: ({ content }) => content.replace(/。$/, '') }],
  })
}

/**
 * The most used lines come first. A script whose product isn't found is told as one for the whole
 * shop, "全店", and `nameOf` serves both the telling and the finding by name, so the two agree on
 * what a script is called.
 */
export function scripts({ store, shop: { id: shopId } }: Whose) {
  const nameOf = ({ productId }: Script) => store.find(products, productId)?.name ?? '全店'
  const all = () => store.all(records, { shopId }, { order: '-used' })
  return source<Script>('scripts', {
    called: '商品话术', unit: '条个句',
    said: /(?:商品|产品|推销)?话术(?!包)库?/,
    rows: all,
    call: script => `${nameOf(script)}：“${script.content}”`,
    named: text => namedIn(text, all(), nameOf),
    values: [{ said: /用[了过]|复制/, called: '用过', unit: '次', most: '用得最多', least: '用得最少', of: ({ used }) => used }], note: '在“生意Marrowind”的“话术库”里能复制。',
  })
}

export function searchProfile({ store, shop: { id: shopId } }: Whose) {
  return source<SearchProfile>('searchProfile', {
    called: 'SEO画像', unit: '', isThing: true, said: /SEO(?:画像)?|画像|搜索?(?:的)?(?:关键)?词|关键词/i, rows: () => store.all(searchProfiles, { shopId }), call: () => 'SEO画像',
    // Where the words of the profile give an empty list, "还没有词" fills the place, so the sentence
    // doesn't break off after "里面写着".
    whole: ({ profile }) => `是你店的一份介绍，居民找店找东西，都靠它找到你。里面写着${listed(searchWords(profile), 15) || '还没有词'}`,
    note: '要改，在商户中心点“SEO画像”。',
  })
}

export function advised({ store, shop: { id: shopId } }: Whose) {
  return source<Advice>('advised', {
    called: '经营建议', unit: '条个',
    said: /(?:经营|AI|给我?的?)[^，]{0,3}建议|(?:提[了过]?[^，]{0,4})?建议/i,
    at: ({ at }) => at,
    hasNoHours: true,
    rows: () => store.all(advices, { shopId }, { order: '-day' }),
    // The day has no hour of its own. Noon is put in because it lies far from both midnights: a
    // shift of a few hours between clocks still leaves the same date, where 00:00 could slip to
    // the day before.
    call: ({ day, title }) => `${dayText(dayOf(`${day}T12:00`))}的“${title}”`,
    facts: [{ said: /什么|啥|么事|内容/, of: ({ suggestion, content }) => (suggestion || content).replace(/。$/, '') }], note: '在商户中心点“经营建议”能看到。',
  })
}

/**
 * Typed by the states of a plan, so a new state doesn't compile until it has its words here.
 */
const stands: Record<ActionPlan['state'], string> = { pending: '等你确认', confirmed: '确认了', completed: '做完了' }

export function actions({ store, shop: { id: shopId } }: Whose) {
  return source<ActionPlan>('actions', {
    called: '行动方案', unit: '个条',
    said: /(?:行动|营销|执行)(?:方案|计划)|方案(?=[^，]*(?:确认|执行))/,
    rows: () => store.all(actionPlans, { shopId }, { order: '-createdAt' }),
    // Title and state are told together, as in “标题”（等你确认）. The trait below uses the same words for
    // `pending`, so change both at once.
    call: ({ title, state }) => `“${title}”（${stands[state]}）`,
    traits: [{ said: /(?:等|要|待)[^，]{0,3}(?:确认|处理|执行)/, called: '等你确认', is: ({ state }) => state === 'pending' }], note: '在“生意Marrowind”里能确认。',
  })
}
