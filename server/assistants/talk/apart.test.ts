import { expect, test } from 'vitest'
import { questionsIn } from './apart'

test.each<[sentence: string, ...questions: string[]]>([
  ['哪款走得最好，还剩多少', '哪款走得最好', '还剩多少'], ['周末是不是比平时忙，要不要多排个人', '周末是不是比平时忙', '要不要多排个人'], ['领了几张用了几张', '领了几张', '用了几张'],
  ['会员有多少人，给他们写条祝福，短一点', '会员有多少人', '给他们写条祝福，短一点'],
  // What they tell, rule out or set beside it belongs to the question.
  ['这个月入会的，有几个用了券', '这个月入会的，有几个用了券'], ['30块以内的，不要面', '30块以内的，不要面'], ['客人老问为什么，怎么回他', '客人老问为什么，怎么回他'], ['昨天卖了多少，比前天多多少', '昨天卖了多少，比前天多多少'],
])('%s', (sentence, ...questions) => expect(questionsIn(sentence)).toEqual(questions))
