import { beforeAll, expect, test } from 'vitest'
import type { Store } from '../../../core/store'
import { members } from '../../../identity/accounts/tables'
import { openTown } from '../../../runtime/town'
import { shopsNamed } from '../hear/names'
import { questionOf } from '../hear/question'
import { lineThatAnswers } from './line-that-answers'
import { linesFor } from './lines'
import { townOf } from './town'

let store: Store
beforeAll(() => { store = openTown() })

/** What answers stands in tips, with the people, among what can be added, in letters: and nothing is told beside the question. */
test.each<[question: string, line: string | undefined]>([
  ['泉里足浴刚喝了酒能泡不', '饮酒后请勿泡脚'],
  ['松竹推拿哪个师傅力气大', '陈师傅：二十年手艺，手重'],
  ['慢桥的拿铁能换成燕麦奶吗', '换燕麦奶加4元'],
  ['慢桥咖啡这个星期六几点开门', '周六上午换磨豆机，十点开门'],
  ['稳当搬家没有电梯六楼要加几多钱', '无电梯每层加20元'],
  ['枝上鲜果的果篮下午四点要，现在订来得及不', '礼篮请提前半天订'],
  ['藕香人家能不能自己带酒去喝', undefined],
  ['慢桥咖啡有没有无线网', undefined],
])('%s', (question, line) => {
  const town = townOf(store)
  const [{ shop, called }] = shopsNamed(town, question)
  expect(lineThatAnswers(linesFor(shop, { store, town, member: store.find(members, 1) }), questionOf(question.replace(called, ' ')))?.text).toBe(line)
})
