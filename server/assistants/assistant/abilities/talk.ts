/** What people say to an assistant besides asking for something of the town. */
import type { Asker } from '../asker'
import { askButton } from '../tell/suggestions'
import { asWritten } from './ability'
import { tellTime } from './clock'

export const openers = [askButton('附近有什么好吃的'), askButton('今天有什么优惠'), askButton('找师傅上门')]

const greetings: [until: number, words: string][] = [[5, '这么晚还没睡呀'], [11, '早上好'], [13, '中午好'], [18, '下午好'], [24, '晚上好']]
const greet = ({ now }: Asker) => greetings.find(([until]) => now.getHours() < until)![1]

export const talk = {
  greeting: {
    answer: (asker: Asker) => ({ text: `${greet(asker)}！想找吃的、找师傅上门，还是看看今天的优惠？说一句就行。`, suggestions: openers }),
  },
  clock: { answer: ({ now }: Asker, question: Parameters<typeof tellTime>[0]) => ({ text: tellTime(question, now), suggestions: [] }) },
  ...asWritten(
    'thanks', 'goodbye', 'agreed', 'who', 'weather', 'scolded', 'outside', 'reminders',
    // Here no record of the town helps: each is told who does know.
    'complaining', 'authorities', 'routes', 'tickets', 'bills', 'games', 'people', 'holidays', 'caring', 'fun', 'company',
  ),
}
