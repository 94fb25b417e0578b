/** What no record of the shop can answer. It is said who knows it. */
import type { Abilities } from './ability'
import { asWritten } from './fixed'

/** Heard so that they aren't taken for something else: to these they say that they can't, and where else to ask. */
export const outside = asWritten('townService', 'outside', 'none') satisfies Abilities
