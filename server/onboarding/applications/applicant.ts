import type { MemberId } from '../../../src/types/numbers'
import type { Call } from '../../core/call'

/** The resident who applies, also while their shop is logged in. Who works for others doesn't apply for themselves. */
export const applicantOf = (call: Call): MemberId | undefined => call.caller?.kind === 'merchant' ? call.merchant.memberId : call.maybeMember?.id
