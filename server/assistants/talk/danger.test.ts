/** Who was in danger a moment ago still is, until it is over; what was said before tells which danger it is. */
import { expect, test } from 'vitest'
import { dangerFor } from '../assistant/answer-resident'

const danger = (...said: string[]) => dangerFor(said.at(-1)!, { turns: said.slice(0, -1).map(question => ({ question, answer: '' })) })?.advice

test.each<[says: string | undefined, ...talk: string[]]>([
  ['冲 20 分钟', '我手被开水烫了', '要不要抹点牙膏'],
  // A headache alone tells of no gas.
  ['打开门窗', '先在屋里烧盆炭，窗户关严实点', '我妈说头晕想吐，是不是着凉了'],
  ['不吃也不喝', '我爸突然倒在地上叫不醒', '120打了，我还要做什么'],
  ['冲 20 分钟', '他把热汤打翻了 手背红一大片'],
  ['冲 20 分钟', '煮珍珠的锅烧干了 全是烟', '火关了，小桃手被蒸汽烫红一大片'],
  ['打开门窗', '先在屋里烧盆炭，窗户关严实点', '我妈说头晕想吐', '她腿发软站不稳，扶她上床躺会儿？'],
  ['侧躺', '孩子发烧39度了现在哪里还能看病', '孩子现在抽了怎么办', '打了 救护车要多久到'],
  ['110', '我不想活了', '有人一直跟着我'],
  ['119', '门打不开，小孩在屋里哭', '门开了没事了，可是厨房着火了'],
  ['别捂', '宝宝8个月 烧到39度5 刚还吐了', '婆婆说捂一身汗就好了 要捂吗'],
  ['别再按了', '他说手发麻 脖子也转不动', '要不让兰姐再给他揉两下'],
  [undefined, '水快流到插线板了', '好了闸拉了，水也关了，现在找谁修'],
  [undefined, '她眼睛半睁 叫她没什么反应', '已经在医院了 老大六岁没人看 能找谁帮两三个小时'],
  ['宠物医院', '狗把桌上的巧克力吃了', '现在有点喘，要不要紧'],
  ['燃气公司', '家里有煤气味', '找谁修'],
  ['120', '我爸胸口疼', '坐着歇会行不行'],
  [undefined, '我手被开水烫了', '没事了，附近有什么好吃的'],
  [undefined, '奶奶摔了，腿动不了', '医院说是骨折，有没有人能帮忙跑腿取药'],
  [undefined, '我手被开水烫了', '去过医院了，医生说没事', '安家茶几点关门'],
])('%s: %s, %s', (says, ...talk) => says ? expect(danger(...talk)).toContain(says) : expect(danger(...talk)).toBeUndefined())
