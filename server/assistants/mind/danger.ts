/** What the language model must know where somebody is in danger, or may be. */
import { type Danger, dangerIn } from '../../tools/hearing/danger'
import { tellsEnd } from '../talk/danger'
import type { Turn } from '../talk/turn'

/** The rules don't hear every danger, the quiet ones least: these the model hears by itself, before it looks anything up. */
export const ALWAYS = `- 每一句先想：他或身边的人是不是有危险？受伤、发病、中毒、煤气和炭火、火、被骗钱、被打、走丢、不想活了，哪怕只是暗示（交代后事、把心爱的东西送人、攒着药、说“没有我更好”）。有，就先说马上做什么、打什么电话（120、119、110、反诈96110、心理热线12356），别的以后再说，长一点也行。不想活的人，不能只给电话：说你担心他，问他现在在哪、身边有没有人，请他叫一个信得过的人来陪。`

/** The first help is shown once, before the model answers. What only sounds like a danger, or is said to be over, is for the model to judge. */
export function firstHelp(danger: Danger | undefined, question: string, turns: Turn[]) {
  if (!danger) return { rule: '' }
  const wasShown = turns.some(({ answer }) => answer.includes(danger.advice))
  const isNew = !wasShown && !tellsEnd(question) && Boolean(dangerIn(question))
  return { now: isNew ? danger : undefined, before: wasShown ? danger : undefined, rule: wasShown || isNew ? besideHelp(danger) : perhaps(danger) }
}

const besideHelp = ({ advice }: Danger) => `\n- 他说的事可能很危险，App已经给他看了这段通用的话：“${advice}”，旁边有拨号按钮。你接着说：先回答他这一句，再补此刻最要紧的一步，不把那段话重说一遍。那段话不合他的情况（比如病人是小孩）就说清楚该怎么做。要是他说已经没事了，或者问的明明是别的，就照常回答。`
const perhaps = ({ advice }: Danger) => `\n- 他这一句听着可能有危险，也可能只是随口一说。真有危险，就先把要紧的说清楚，可以参考：“${advice}”。没有，就照常回答，不提这个。`
