import { expect, test } from 'vitest'
import type { Part } from './parts'
import type { Ears } from './questions'
import { toldIn } from './told'
import { wholeOf } from './whole'

const known: [kind: string, names: string[]][] = [['person', ['老徐', '小满', '阿芳']], ['thing', ['奶茶', '柠檬茶', '豆浆']]]
const ears: Ears = {
  names: text => known.flatMap(([kind, names]) => names.filter(name => text.includes(name)).map((called): Part => ({ kind, called, at: text.indexOf(called) }))),
  told: toldIn, hasSubject: text => /会员|优惠券/.test(text) || ears.names(text).length > 0,
  isOfAnswer: (text, last) => last.includes('写') && /短|初/.test(text), wants: text => text.startsWith('来'), isChat: text => text === '谢谢',
}
const best = '卖得最好的是柠檬茶（60份），后面是奶茶（21份）、豆浆（14份）。'
const spent = '花得最多的是老徐（1707元），后面是小满（1534元）。'

test.each<[talk: string[], whole: string, earlier?: string]>([
  // What points back is spelled out.
  [['哪个卖得最好', best, '第二名多少钱一杯'], '奶茶多少钱一杯'], [['哪个卖得最好', best, '最后那个还卖吗'], '豆浆还卖吗'], [['哪个卖得最好', best, '它还有货吗'], '柠檬茶还有货吗'],
  [['谁花得最多', spent, '他办卡了没'], '老徐办卡了没', '谁花得最多'], [['生意不好怎么办', '可以这样做：\n1. 周一最冷清：做一张券。\n2. 老客没来：发条消息。', '第二条怎么弄'], '发条消息怎么弄', '生意不好怎么办'],
  // A part takes the place of its like.
  [['昨天收了多少', '660元', '那上个月呢'], '上个月收了多少'], [['小满来过几次', '3次', '阿芳呢'], '阿芳来过几次'], [['今天奶茶卖了几杯', '2杯', '不是今天，是这个月'], '这个月奶茶卖了几杯'], [['哪天最好', '周日', '最差的呢'], '哪天最差'],
  [['奶茶卖得怎么样', '60份', '比上个月多吗', '多2份', '那豆浆呢'], '豆浆卖得怎么样'],
  // What they correct is taken up, and not the words that it was wrong.
  [['豆浆卖了多少', '2份', '我问价格，不是问卖了几份'], '豆浆价格多少'], [['写个通知，初一到初五休息', '各位客人…', '改一下，是初一到初三'], '写个通知，初一到初三休息'],
  [['昨天来了多少会员', '15位', '平时几点最多'], '平时几点最多', '来了多少会员'],
  // What has no subject goes on with what was spoken of, and a change of subject doesn't.
  [['昨天来了多少会员', '15位', '有几个是新的'], '有几个是新的', '昨天来了多少会员'], [['昨天来了多少会员', '15位', '好的。对了优惠券怎么发'], '优惠券怎么发'], [['昨天来了多少会员', '15位', '谢谢'], '谢谢'],
  // They tell more, wish the text otherwise, or ask for a reason.
  [['有人给我打了两星，怎么回', '道个歉', '他说搬坏了柜子'], '他说搬坏了柜子，有人给我打了两星，怎么回'], [['写句奶茶的广告', '来杯奶茶', '再短点'], '写句奶茶的广告，再短点'], [['昨天收了多少', '38元', '为什么这么少'], '昨天收了为什么这么少'],
])('%s', (talk, text, earlier) => {
  const turns = Array.from({ length: (talk.length - 1) / 2 }, (_, at) => ({ asked: talk[at * 2], answer: talk[at * 2 + 1] }))
  expect(wholeOf(talk.at(-1)!, turns, ears)).toMatchObject({ text, ...earlier && { earlier } })
})
