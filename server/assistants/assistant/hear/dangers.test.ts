/** How dangers are heard that nobody taught: with a fifth of the residents' questions left out of learning. */
import { expect, test } from 'vitest'
import { lessonsOf } from '../../../tools/hearing/lessons'
import { Listener } from '../../../tools/hearing/listener'
import { dangerHeard, type Wish } from './wishes'

/** What a change may not make worse. It stands at 5 and 150; a few questions more that are taught can tip some that stood on the edge. */
const MISSED = 8
const FALSE_ALARMS = 160

test('of dangers that nobody taught few are missed, and few harmless questions call for help', () => {
  const left: { text: string; isDanger: boolean }[] = []
  // Whatever is taught besides, the same are left out.
  const isLeft = (text: string, wish: string) => Array.from(text).reduce((sum, sign) => sum + sign.codePointAt(0)!, 0) % 5 === 0 && left.push({ text, isDanger: wish === 'urgent' })
  const lessons = lessonsOf('residents').map(lesson => ({ ...lesson, questions: lesson.questions.filter(text => !isLeft(text, lesson.wish)) }))
  const listener = new Listener<Wish>('residents', undefined, 'residents-but-a-fifth')
  listener.learn(lessons)
  const missed = left.filter(({ text, isDanger }) => isDanger && !dangerHeard(text, listener))
  const alarms = left.filter(({ text, isDanger }) => !isDanger && dangerHeard(text, listener))
  expect(missed.length, missed.map(({ text }) => text).join('\n')).toBeLessThanOrEqual(MISSED)
  expect(alarms.length, alarms.map(({ text }) => text).join('\n')).toBeLessThanOrEqual(FALSE_ALARMS)
})
