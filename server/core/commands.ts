/**
 * What one can make happen in the running town from a terminal: `npm run town` lists it, `npm run town -- pay anjiacha 20` does it.
 * A folder's `commands.ts` holds its own: what stands behind the name, what it does, and a function that gets the backend and
 * the words that follow the name. It gives a sentence about what has happened; `refuse` says why nothing has.
 */
import { sql } from 'drizzle-orm'
import { type Shop, shops } from '../catalog/shops/tables'
import { type Member, members, merchants } from '../identity/accounts/tables'
import { type Backend, Refusal, refuse } from './call'
import { choiceOf } from './choices'
import type { Store } from './store'
import { oneLine } from './text'

type Running<Result> = (backend: Backend, ...words: (string | undefined)[]) => Result
export type Command = { usage: string; does: string } & (
  | { run: Running<string> }
  /** It waits for others: outside of a transaction, so it changes nothing. */
  | { wait: Running<Promise<string>> }
)
export type Commands = Record<string, Command>

/** As it is given by somebody who reads what is asked: a "yes" at its end follows the question. */
export function runCommand(backend: Backend, words: string[]): string {
  const isSure = words.at(-1) === YES
  let told
  try {
    told = beginCommand(backend, isSure ? words.slice(0, -1) : words)
  } catch (error) {
    if (!isSure || !(error instanceof Question)) throw error
    told = beginCommand(backend, words)
  }
  return typeof told === 'string' ? told : refuse(`The command "${words[0]}" waits for others.`)
}

export function beginCommand(backend: Backend, [name = '', ...words]: string[]): string | Promise<string> {
  const { commands, store } = backend
  if (!name) return Object.entries(commands).sort().map(([name, { usage, does }]) => `${name} ${usage}\n    ${does}`).join('\n')
  const command = choiceOf(commands, name) ?? refuse(`There is no command "${name}".`)
  const isSure = words.at(-1) === YES
  if (isSure) words.pop()
  return 'wait' in command ? command.wait(backend, ...words) : answering(store, [name, ...words], isSure, () => store.transaction(() => {
    askAboutQuotes(words)
    return command.run(backend, ...words)
  }))
}

/** A Chinese keyboard makes ‘ by itself, which holds nothing together: half a sentence would go out, with the sign. */
function askAboutQuotes(words: string[]) {
  const odd = words.find(word => /^[‘“][^’”]*[’”]?$/.test(word))
  if (odd) mustConfirm(`${odd} begins with a Chinese quote, which stands in the text itself and holds no words together. The English one is '.`)
}

const YES = 'yes'
const MINUTES_TO_ANSWER = 10

/** Why a command may be a slip: nothing was done, and its operator may answer. */
class Question extends Refusal {}

/** What each town has asked lately, by the words of the command. */
const asked = new WeakMap<Store, Map<string, { questions: string[]; at: number }>>()
/** What the operator has answered of the command that runs just now. */
let answered: string[] = []

/** A "yes" counts for what this same command has asked: where the number before it was changed, or things have changed since, the question comes first. */
function answering(store: Store, words: string[], isSure: boolean, run: () => string): string {
  const open = asked.get(store) ?? new Map<string, { questions: string[]; at: number }>()
  asked.set(store, open)
  for (const [said, { at }] of open) if (Date.now() - at > MINUTES_TO_ANSWER * 60_000) open.delete(said)
  const said = JSON.stringify(words)
  answered = isSure ? open.get(said)?.questions ?? [] : []
  try {
    const told = run()
    open.delete(said)
    return told
  } catch (error) {
    if (error instanceof Question) open.set(said, { questions: [...answered, error.message], at: Date.now() })
    throw error
  } finally {
    answered = []
  }
}

export const heardBy = (phones: number) => `${phones || 'no'} phone${phones === 1 ? '' : 's'} heard it`

/** Applicants choose their login: one of them could be called like another shop's number. Phones are longer. */
export const shopNumberIn = (name: string): number | undefined => /^[1-9]\d{0,8}$/.test(name) ? Number(name) : undefined

/** A shop by its merchant's login or by its number. Several may be called the same: a name only tells their numbers, also those of `others`, which aren't open yet. */
export function shopNamed({ store }: Backend, name = '', others: Called[] = []): Shop {
  const id = shopNumberIn(name) ?? store.first(merchants, { username: name })?.shopId
  return store.find(shops, id) ?? refuse(`There is no shop "${name}". Give a merchant's login or a shop's number.${numbersOf(store, name, others)}`)
}

type Called = Pick<Shop, 'id' | 'name' | 'address'>

export function numbersOf(store: Store, name: string, others: Called[] = []): string {
  const called = name ? [...others.filter(other => other.name.includes(name)), ...store.all(shops, sql`instr(${shops.name}, ${name})`, { limit: 10 })] : []
  return called.length ? `\n${listed(called.map(({ id, name, address }) => [`${id} ${name}`, address].filter(Boolean).join(', ')), '')}` : ''
}

/** A resident by their phone or their number; one whose account went over into another one is found there. */
export function memberNamed({ store }: Backend, name = ''): Member {
  const member = store.first(members, { phone: name }) ?? store.find(members, Number(name) || undefined) ?? refuse(`There is no member "${name}". Give a phone number or a member's number.`)
  return store.find(members, member.joinedId) ?? member
}

/** What may be a slip happens only when its operator says the same command again with one more word, which is the same for all. */
export function mustConfirm(why: string) {
  const question = `${why}
Nothing was done. If you mean it, give the same command within ${MINUTES_TO_ANSWER} minutes with "${YES}" at its end.`
  if (!answered.includes(question)) throw new Question(question)
}

/** A list that the operator acts on: a name with a line break in it could add a row of its own. */
export const listed = (rows: string[], none: string) => rows.map(oneLine).join('\n') || none
