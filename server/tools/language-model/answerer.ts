/** Who answers a call's question: the town's language model, or nobody where plain rules must. */
import type { Call } from '../../core/call'
import type { TownModel } from './town-model'

/** In an hour. Anybody can make up a device, or speak of a danger, and one address may be that of a whole quarter. */
const MOST = 200

/** Strangers share what their address may ask. */
export function modelFor({ caller, maybeMember, address, backend: { limits, settings } }: Call): TownModel | undefined {
  const who = caller && !maybeMember?.guestDevice ? `${caller.kind} ${caller.id}` : address
  return settings.languageModel && limits.allows(`answers by the model to ${who}`, MOST) ? settings.languageModel : undefined
}
