/** What people say to an assistant besides asking for something of the town. */
import type { Asker } from '../asker'
import { lines } from '../tell/lines'
import { callNeighbour, serviceWords } from '../tell/neighbours'
import { asks, opens } from '../tell/suggestions'
import { asWritten, fixed, says } from './ability'
import { tellTime } from './clock'
import type { Telling } from './telling'

export const openers = [asks('附近有什么好吃的'), asks('今天有什么优惠'), asks('找师傅上门')]

const greetings: [until: number, words: string][] = [[5, '这么晚还没睡呀'], [11, '早上好'], [13, '中午好'], [18, '下午好'], [24, '晚上好']]
const greet = ({ now }: Asker) => greetings.find(([until]) => now.getHours() < until)![1]

/** One of the kind that is asked for, another each time. */
const tales: [asked: RegExp, told: string[]][] = [
  [/故事/, [
    '从前淦河边有个卖藕汤的，每晚都留最后一碗不卖。别人问他等谁，他说：“等今天最累的那个人。”有一晚下大雪，他自己推着车回不了家，路边一扇门开了，有人端出一碗热汤：“你留的那碗，当年是我喝的。”',
    '有棵老桂花树，一年只开一次花。小松鼠嫌它懒，它说：“我花了一整年攒香味呢。”秋天一到，整条街的人都停下来闻，小松鼠也不说话了，在树下美美地睡了一觉。',
  ]],
  [/谜|急转弯/, [
    '生在水里，住在泥里，切开全是洞，煨汤最好喝——打一样吃的。想好了再看：是藕。',
    '小时候绿，长大了黄，剥开衣裳一瓣一瓣排成行——打一样水果。想好了再看：是橘子。',
  ]],
  [/笑话|段子|逗/, [
    '妈妈问：“晚上想吃什么？”我说：“随便。”妈妈端上来一盘青菜：“来，这道菜就叫随便。”',
    '去理发，我说：“剪短一点点。”师傅听成了：“只留一点点。”',
    '老板说他家的面十分钟就好。我等了一个钟头，他说：“是啊，我还没开始煮呢。”',
  ]],
]

let talesTold = 0

const tellTale: Telling = (_, { words }) => {
  const told = tales.find(([asked]) => asked.test(words))?.[1]
  if (told) return { text: told[talesTold++ % told.length], suggestions: [asks('再讲一个笑话'), asks('猜个谜语')] }
  return {
    text: '嗯，我听着呢。这种事我懂得不多，你可以在社区里和街坊聊聊；要找吃的、玩的、帮手，跟我说一句就行。',
    suggestions: [opens('和街坊聊聊', '/pages/community/publish?type=post'), asks('附近有什么好玩的'), asks('哪里能坐坐')],
  }
}

/** Who is alone hears what people do together. */
const findCompany: Telling = ({ town }) => {
  const classes = town.services.filter(({ categoryName }) => categoryName.includes('兴趣')).slice(0, 2)
  return {
    text: `${classes.length ? `这些是大家一起的：${lines(classes, service => `${serviceWords(service)}。${service.description}`)}\n` : ''}社区里也常有活动，或者自己发一条约人：写上做什么、几点、在哪里。`,
    services: classes, suggestions: classes.slice(0, 1).flatMap(callNeighbour),
  }
}

export const talk = {
  greeting: {
    answer: (asker: Asker) => ({ text: `${greet(asker)}！想找吃的、找师傅上门，还是看看今天的优惠？说一句就行。`, suggestions: openers }),
  },
  clock: { answer: ({ now }: Asker, question: Parameters<typeof tellTime>[0]) => ({ text: tellTime(question, now), suggestions: [] }) },
  ...asWritten(
    'thanks', 'goodbye', 'agreed', 'who', 'weather', 'scolded', 'outside', 'reminders',
    // Here no record of the town helps: each is told who does know.
    'complaining', 'authorities', 'routes', 'tickets', 'bills', 'games', 'people', 'holidays', 'caring',
  ),
  fun: says({ 讲个笑话: tellTale, ...fixed.written('fun') }),
  company: says({ 老伴走了一个人屋里冷清: findCompany, ...fixed.written('company') }),
}
