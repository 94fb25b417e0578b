/** Advice that heeds what they have to choose from, when it is, and what they can't or won't do. */
import type { Question } from '../question'
import { choose } from './choices'
import { adviseWithout } from './measures'
import { judgeOpening } from './opening'
import { weighPlan } from './weighing'

/** None where the usual advice serves. */
export const adviseHeeding = (asked: Question): string | undefined => choose(asked) ?? weighPlan(asked) ?? judgeOpening(asked) ?? adviseWithout(asked)
