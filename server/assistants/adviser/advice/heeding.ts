/** Advice that heeds what they have to choose from, when it is, and what they can't or won't do. */
import type { Question } from '../question'
import { hasOffer, judgeOffer } from '../sums'
import { tellBonus } from '../ways/people'
import { campaigns } from './campaign'
import { choose } from './choices'
import { adviseWithout } from './measures'
import { judgeOpening } from './opening'
import { weighPlan } from './weighing'
import { judgeHelp } from './worth'

/** Plain by their words. */
const plans: [said: RegExp, tell: (asked: Question) => string | undefined][] = [
  [/(?:券|满减).{0,4}还是.{0,6}(?:降价|打折|便宜)|(?:降价|打折).{0,4}还是.{0,6}(?:券|满减)/, asked => campaigns.campaign.answer(asked.instead('要不要打折'))],
  // "一个人头算五块"
  [/(?:一个|每个?)(?:人头?|会员|客人)?.{0,4}[\d一二两三四五六七八九十]+[元块]/, asked => asked.worker && tellBonus(asked)],
  [/(?:要不要|该不该|划不划).{0,3}[请招雇].{0,8}(?:人|工|学生|帮|阿姨)/, judgeHelp],
  [/要不要|怕亏/, asked => hasOffer(asked.words) ? judgeOffer(asked) : undefined],
]

/** None where the usual advice serves. */
export const adviseHeeding = (asked: Question, isOfRecords = false): string | undefined =>
  plans.find(([said]) => said.test(asked.words))?.[1](asked) ?? choose(asked) ?? weighPlan(asked) ?? judgeOpening(asked) ?? adviseWithout(asked, isOfRecords)
