/** What the assistant hears: which of its abilities somebody wants. */
import { urgent } from '../hearing/danger'
import { type Hearable, Listener } from '../hearing/listener'
import { type Ability, inDanger } from './abilities/ability'
import { ownThings } from './abilities/own'
import { talk } from './abilities/talk'
import { town, type TownWish } from './abilities/town'
import { ways } from './abilities/ways'
import { amenities, facts, orders } from './conditions'
import { wordsFor } from './needs'

const said = { ...ownThings, ...ways, ...talk, urgent: { ...urgent, answer: () => inDanger(urgent) } }
export const abilities: Record<AbilityName, Ability> = said

export type AbilityName = keyof typeof said
export type Wish = AbilityName | TownWish

/** An ability or a subject of the town, with the questions that mean it. */
export const meantBy = (wish: Wish): Hearable => ({ ...said, ...town })[wish]

export const isOfTown = (wish: Wish): wish is TownWish => wish in town
/** Said in passing: who names a thing as well wants the thing. */
export const isTalk = (wish: Wish) => wish in talk

export const residents = new Listener<Wish>({ ...said, ...town }, [
  ['thing', wordsFor('thing')], ['broad', wordsFor('broad')], ['fact', facts.words], ['condition', [...orders.words, ...amenities.words]],
])
