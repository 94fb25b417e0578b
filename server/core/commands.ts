/**
 * What one can make happen in the running town from a terminal: `npm run town` lists it, `npm run town -- pay anjiacha 20` does it.
 * A folder's `commands.ts` holds its own: what stands behind the name, what it does, and a function that gets the backend and
 * the words that follow the name. It gives a sentence about what has happened, and what to type next; `refuse` says why nothing has.
 * Whoever runs the town may read only Chinese.
 */
import { sql } from 'drizzle-orm'
import { type Shop, shops } from '../catalog/shops/tables'
import { type Member, members, merchants } from '../identity/accounts/tables'
import { type Backend, Refusal, refuse } from './call'
import { choiceOf } from './choices'
import type { Store } from './store'
import { oneLine } from './text'

type Running<Result> = (backend: Backend, ...words: (string | undefined)[]) => Result
export type Command = {
  /** The words that follow the name, with a space between them. "…" after the last one: it may have spaces in it. */
  usage: string
  does: string
} & (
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
  if (!name) return listOf(commands)
  const command = choiceOf(commands, name) ?? refuse(`没有“${name}”这条命令。列出全部命令：npm run town`)
  const isSure = words.at(-1) === YES
  if (isSure) words.pop()
  refuseMore(name, command, words)
  return 'wait' in command ? command.wait(backend, ...words) : answering(store, [name, ...words], isSure, () => store.transaction(() => {
    askAboutQuotes(words)
    return command.run(backend, ...words)
  }))
}

const listOf = (commands: Commands) => `每条命令前面加上 npm run town -- ，例如 npm run town -- applications 12
方括号里的可以不写，竖线隔开的选一个，“…”前面的可以带空格。店铺写编号或商户的登录名，居民写手机号或编号。

${Object.entries(commands).sort().map(([name, { usage, does }]) => `${name} ${usage}`.trim() + `\n    ${does}`).join('\n')}`

/** "pay-shop 8 1 0" means ¥10, and "close 1 2" shop 12: what is left over would be lost without a word. */
function refuseMore(name: string, { usage }: Command, words: string[]) {
  const most = usage.includes('…') ? Infinity : usage.split(' ').filter(Boolean).length
  if (words.length > most) refuse(`多写了“${words.slice(most).join(' ')}”：编号、手机号和金额中间不能有空格。应该这样写：npm run town -- ${name} ${usage}`.trim())
}

/** A Chinese keyboard makes ‘ by itself, which holds nothing together: half a sentence would go out, with the sign. */
function askAboutQuotes(words: string[]) {
  const odd = words.find(word => /^[‘“][^’”]*[’”]?$/.test(word))
  if (odd) mustConfirm(`${odd} 用的是中文引号：它会留在文字里，也连不住有空格的话。请换成英文的单引号 '`)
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

export const heardBy = (phones: number) => phones ? `${phones}部手机收到了` : '没有手机在听'

/** Applicants choose their login: one of them could be called like another shop's number. Phones are longer. */
export const shopNumberIn = (name: string): number | undefined => /^[1-9]\d{0,8}$/.test(name) ? Number(name) : undefined

/** A shop by its merchant's login or by its number. Several may be called the same: a name only tells their numbers, also those of `others`, which aren't open yet. */
export function shopNamed({ store }: Backend, name = '', others: Called[] = []): Shop {
  const id = shopNumberIn(name) ?? store.first(merchants, { username: name })?.shopId
  return store.find(shops, id) ?? refuse(numbersOf(store, name, others) || `${name ? `没有找到店铺“${name}”。` : '哪家店？'}请写店铺编号或商户的登录名。`)
}

type Called = Pick<Shop, 'id' | 'name' | 'address'>

export function numbersOf(store: Store, name: string, others: Called[] = []): string {
  const called = name ? [...others.filter(other => other.name.includes(name)), ...store.all(shops, sql`instr(${shops.name}, ${name})`, { limit: 10 })] : []
  return called.length ? `请用编号代替店名。名字里有“${name}”的店，编号在前面：\n${listed(called.map(({ id, name, address }) => [`${id} ${name}`, address].filter(Boolean).join('，')), '')}` : ''
}

/** A resident by their phone or their number; one whose account went over into another one is found there. */
export function memberNamed({ store }: Backend, name = ''): Member {
  const member = store.first(members, { phone: name }) ?? store.find(members, Number(name) || undefined) ?? refuse(`${name ? `没有找到居民“${name}”。` : '哪位居民？'}请写他登录用的手机号或居民编号。`)
  return store.find(members, member.joinedId) ?? member
}

/** What may be a slip happens only when its operator says the same command again with one more word, which is the same for all. */
export function mustConfirm(why: string) {
  const question = `${why}
确定要这样做，就在${MINUTES_TO_ANSWER}分钟内按 ↑ 键找回这条命令，在最后加上 ${YES} 再执行。`
  if (!answered.includes(question)) throw new Question(question)
}

/** Why somebody is refused, who reads it. A number there is more likely the rest of the one before it. */
export function reasonIn(words: (string | undefined)[]): string {
  const reason = words.join(' ') || refuse('请在最后写明原因，对方会看到。')
  if (/^\d+$/.test(words[0]!)) mustConfirm(`对方看到的原因会是“${reason}”。一次只能写一个编号，编号和手机号中间不能有空格。`)
  return reason
}

/** A list that the operator acts on, and how: a name with a line break in it could add a row of its own. */
export const listed = (rows: string[], none: string, next?: string) => rows.length ? [...rows.map(oneLine), ...next ? ['', next] : []].join('\n') : none
