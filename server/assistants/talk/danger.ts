/** Who was in danger a moment ago still is: whatever isn't surely about something else gets the same first help. */
import type { Danger } from '../../tools/hearing/danger'
import type { Turn } from './turn'

const OVER = /(?<!看着|好像|看起来|说)没事[了 ，]|虚惊|好多了|退烧了|不[疼痛晕]了|(?<![用要该])(?:送|到|去)(?:了医院|医院(?=了|[，。 ]|$))(?!吗|要|不)|(?:已经|我们?|都)在医院了|[送接]走了|(?:车|医生|警察|消防|人)(?:来|到)了|报警了|冻[住结]了|挂失了|救[出下]来|上车了|[闸电][拉断关]了|水[也都]?关了|看过了|没[火烟气]了|血止住了|[他她]们?走了|医[院生](?:说|给)|没起泡|换了新|修好了|[找寻]到了|陪着(?:我|呢)|医生看了/
/** "好多了，还用去医院吗" */
const STILL = /(?:还|要|用)[^，。]{0,3}去医院|还[有在][^，。]{0,3}[烟火晕疼痛]/
export const tellsEnd = (said: string): boolean => OVER.test(said) && !STILL.test(said)
/** "要不要先喂点水", "他说不用去" */
const OF_IT = /[他她](?!们家)|要不要|该不该|怎么办|[行可能好会][不吗]|是不是|救护车|120|医院|血|[疼痛晕吐喘醒烧麻]|火(?!锅)|烟(?!酒)|气味|转账|转了|验证码|骗|钱|派出所|警察|[开关]灯|开关|插[头座]|电器|抽烟|打火/
/** "附近哪里能带他去洗澡", but not "哪家医院近" */
const SEEKS = /^(?!.*(?:医院|药|急诊|120)).*(?:附近|哪[里家]|几点|收钱|多少(?!血)|有没有(?!事|危险))/
/** Who was in danger a moment ago may ask for something else. */
export const speaksOfIt = (said: string): boolean => OF_IT.test(said) && !SEEKS.test(said)

/** "坐着歇会行不行", "找谁修": no café, and no repairer of washing machines. */
const OF_CARE = /(?:坐|躺|歇|睡|站|走动)[^，。]{0,4}(?:行|可以|能|好)[不吗]|^(?:那|要)?[找叫喊请]?(?:谁|哪个|什么人)[来去]?修/
export const asksOfCare = (said: string): boolean => OF_CARE.test(said)

/** "以后艾灸前是不是该先问心脏病" */
const LATER = /^(?:以后|下次)/
const ANEW = /^(?:对了|另外|还有(?:个|一?件)事|再问|问个别的|换个)/

/** "120打了，还要做什么" */
const CALLED = /(?:120|急救|救护车)[^，。]{0,6}(?:打过?了|叫过?了|路上|来了)|(?:打|叫)过?了[，\s]*(?:120|急救|救护车)|等(?:救护)?车/
const WAITING = '等救护车的时候：别走开，别让他乱动，不吃也不喝。一直看着他的呼吸，不对劲马上再打 120，照他们说的做。叫个人到路口接车，把身份证和平时吃的药带上。\n'

/** Who has called the ambulance hears first what to do until it comes. */
export function dangerOf(said: string, turns: Turn[], hear: (text: string) => Danger | undefined, isElse: (text: string) => boolean): Danger | undefined {
  const danger = runningIn(said, turns, hear, isElse)
  const isCalled = turns.length > 0 && CALLED.test(said) && danger?.calls.some(([, phone]) => phone === '120')
  return isCalled ? { ...danger!, advice: WAITING + danger!.advice.replace(/^马上打 120[^。]*。/, '') } : danger
}

/** Who speaks of the ambulance means the danger for which it comes. */
const OF_CALL = /120|救护车|急救|车在/

/** `hear` tells which danger a sentence speaks of, `isElse` whether it plainly wants something else. */
function runningIn(said: string, turns: Turn[], hear: (text: string) => Danger | undefined, isElse: (text: string) => boolean): Danger | undefined {
  if (LATER.test(said)) return undefined
  // "娃没事，锅烧糊了一屋子烟" tells the end of one, and of another.
  const isOver = turns.length > 0 && tellsEnd(said)
  const hearNow = (text: string) => hear(tellsEnd(text) ? text.split(/[，,。！!？?\s]+/).filter(clause => !OVER.test(clause)).join('，') : text)
  const own = isOver ? hearNow(said) : hear(said)
  const ends = (text: string) => tellsEnd(text) || ANEW.test(text) || isElse(text) && !OF_IT.test(text) && !OF_CARE.test(text)
  const talk = [...turns.map(({ question: asked }) => asked), said]
  const ended = talk.slice(0, -1).findLastIndex(ends)
  // "寻到了！一身抖" ends one, and begins another.
  const since = ends(said) ? [] : talk.slice(ended >= 0 && hearNow(talk[ended]) ? ended : ended + 1, -1)
  // Charcoal that burns in the room, and then a headache.
  const before = since.length ? hear(since.join('，')) : undefined
  const together = !isOver && own && since.length ? hear([...since, said].join('，')) : undefined
  // A hand that the steam has scalded needs other help than the fire before.
  const isOther = !before?.isInAir && !OF_CALL.test(said) && together?.advice === before?.advice
  // The ambulance comes for what was told last: a fit, after a fever.
  const calledFor = OF_CALL.test(said) && !(own && !own.isGeneral) ? since.flatMap(text => hear(text) ?? []).findLast(({ isGeneral }) => !isGeneral) : undefined
  if (calledFor && !isOver) return calledFor
  const plain = [isOther ? own : together, own, together].find(heard => heard && !heard.isGeneral)
  if (plain) return plain
  const running = since.toSorted((a, b) => Number(OF_CALL.test(b)) - Number(OF_CALL.test(a))).flatMap(text => hear(text) ?? [])
  if (isOver) return undefined
  if (ends(said)) return own
  // What only sounded like a danger is over with the next sentence.
  return running.findLast(({ isGeneral }) => !isGeneral) ?? own
}
