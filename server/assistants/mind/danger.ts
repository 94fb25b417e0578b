/** What the language model must know where somebody is in danger, or may be. */
import type { Danger } from '../../tools/hearing/danger'

/** The rules don't hear every danger: these numbers the model gives by itself. */
export const ALWAYS = '- 有人的身体、性命或钱正有危险（受伤、发病、中毒、煤气、火、被骗、被打、走丢、不想活了，哪怕只是暗示），先说马上做什么、打什么电话（120、119、110、反诈96110、心理热线12356），再说别的。不想活的人，不能只给电话：关心他，问一句，请他叫一个信得过的人来陪。'

export const inDangerRule = (danger?: Danger) => danger
  ? `\n- 他正有危险。App已经先给他看了：“${danger.advice}”，旁边有拨号按钮。你接着说：先回答他这一句，再补此刻最要紧的一步；和那段话不能相反，别把它重说一遍。该打的电话还没打，就再提醒一句；拿不准的叫他问接线员。`
  : ''
