import { expect, test } from 'vitest'
import { comingDays, lastFestival, nextFestival } from './calendar'

test('festivals are found before and after a day, the day itself included', () => {
  expect([lastFestival('春节', '2026-02-16'), lastFestival('春节', '2026-02-17'), nextFestival('春节', '2026-02-18').day]).toEqual(['2025-01-29', '2026-02-17', '2027-02-06'])
  expect(comingDays('2026-12-24').slice(0, 2)).toMatchObject([{ name: '圣诞节', daysLeft: 1 }, { name: '元旦', daysLeft: 8 }])
})

test('a talk that names thousands of festivals holds nobody up', () => {
  const start = process.cpuUsage()
  for (let times = 0; times < 2000; times++) lastFestival('中秋节')
  expect(process.cpuUsage(start).user).toBeLessThan(1e6)
})
