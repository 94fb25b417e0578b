import type { Call } from '../../core/call'

/** The resident who applies, also while their shop is logged in. Who works for others doesn't apply for themselves. */
export const applicantOf = (call: Call): number | undefined =>
  call.caller?.kind === 'member' || call.caller?.kind === 'merchant' ? call.maybeMember?.id : undefined
