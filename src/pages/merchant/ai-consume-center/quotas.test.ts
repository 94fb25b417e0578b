import { expect, test } from 'vitest'
import { breakdown, type ConsumeLog } from './quotas'

test('a day\'s calls are told apart by their names, those of other days left out', () => {
  const use = (createdAt: string, about: Partial<ConsumeLog>) => ({ createdAt, ...about })
  const days = breakdown([{ label: '03-06', calls: 0 }, { label: '03-07', calls: 4 }], [
    use('2026-03-07T23:59:00+08:00', { quotaName: 'AI军师', aiScene: 'chat' }), use('2026-03-07 08:00:00', { aiScene: 'chat' }), use('2026-03-07', { aiScene: 'chat' }),
    use('2026-03-05', { aiScene: 'chat' }), use('', {}),
  ])
  expect(days.map(({ uses }) => uses)).toEqual([[], [{ name: 'AI军师', count: 1 }, { name: 'AI对话', count: 2 }]])
})
