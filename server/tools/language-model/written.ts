/**
 * Texts that the town's language model writes for a call. Nothing comes where there is none, or it fails, or says what isn't so: then plain rules write.
 * A handler that asks begins anew once the answer is there, so it refuses first whatever it must.
 */
import type { Call } from '../../core/call'
import type { TownModel } from './town-model'
import type { Fields, TextWish, Wish } from './writing'

/** More in an hour nobody reads. */
const MOST = 40

type Asking = Pick<Call, 'backend' | 'caller' | 'maybeMember' | 'fetched'>

function ask<Got>(call: Asking, { wish }: Wish, write: (model: TownModel) => Promise<Got>): Got | undefined {
  const { backend: { settings: { languageModel }, limits }, caller } = call
  // Anybody can make up a guest.
  if (!languageModel || !caller || call.maybeMember?.guestDevice) return undefined
  return call.fetched(wish, async () => limits.allows(`texts of ${caller.kind} ${caller.id}`, MOST) ? write(languageModel) : undefined)
}

export const written = (call: Asking, wanted: TextWish): string | undefined => ask(call, wanted, model => model.write(wanted))

export const filled = <Name extends string>(call: Asking, wanted: Wish, fields: Fields<Name>): Partial<Record<Name, string>> =>
  ask(call, wanted, model => model.fill(wanted, fields)) ?? {}
