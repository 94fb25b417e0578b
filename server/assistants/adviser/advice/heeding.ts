/** Advice that heeds what they have to choose from, when it is, and what they can't or won't do. */
import type { Question } from '../question'
import { hasOffer, judgeOffer } from '../sums'
import { tellBonus } from '../ways/people'
import { choose } from './choices'
import { adviseWithout } from './measures'
import { judgeOpening } from './opening'
import { weighPlan } from './weighing'
import { judgeHelp } from './worth'

/** "一个人头算五块" */
const BONUS = /(?:一个|每个?)(?:人头?|会员|客人)?.{0,4}[\d一二两三四五六七八九十]+[元块]/

const HIRE = /(?:要不要|该不该|划不划).{0,3}[请招雇].{0,8}(?:人|工|学生|帮|阿姨)/

/** None where the usual advice serves. */
export const adviseHeeding = (asked: Question, isOfRecords = false): string | undefined =>
  asked.worker && BONUS.test(asked.words) ? tellBonus(asked) : HIRE.test(asked.words) ? judgeHelp(asked) : hasOffer(asked.words) && /要不要|怕亏/.test(asked.words) ? judgeOffer(asked) : choose(asked) ?? weighPlan(asked) ?? judgeOpening(asked) ?? adviseWithout(asked, isOfRecords)
