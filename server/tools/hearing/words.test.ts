import { expect, test } from 'vitest'
import { namesMended } from './sounds'
import { mended } from './words'

test.each([
  ['优惠卷怎么用', '优惠券怎么用'], ['这张卷过期没', '这张券过期没'], ['有冇得差平', '有冇得差评'], ['叫个师付来', '叫个师傅来'], ['鸡旦几多钱', '鸡蛋几多钱'], ['钱到帐没', '钱到账没'], ['冲500送多少', '充500送多少'],
  // None of these is one.
  ['烫个卷发', '烫个卷发'], ['打印卷子', '打印卷子'], ['这个平台好', '这个平台好'], ['还有春卷吗', '还有春卷吗'],
])('%s: %s', (typed, meant) => expect(mended(typed)).toBe(meant))

test.each([
  ['老许来过几次', '老徐来过几次'], ['阿成的电话', '阿澄的电话'], ['汪姐花了多少', '王姐花了多少'],
  // Two sound like this one, and the others are called so, or are no names.
  ['小张来过没', '小张来过没'], ['陈叔来过没', '陈叔来过没'], ['老客人有几个', '老客人有几个'], ['几小时', '几小时'],
])('of people: %s: %s', (typed, meant) => expect(namesMended(typed, () => ['早起的老徐', '阿澄', '晒太阳的王姐', '书台街陈叔', '小章', '小彰', '老柯', '小石'])).toBe(meant))
