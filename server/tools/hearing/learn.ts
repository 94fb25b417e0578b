/** A small linear model: from examples it learns which of their features speak for which name. */
export interface Example { name: string; features: string[] }
interface Score { name: string; /** From 0 to 1. */ sure: number }

/** All that it learned: how much each feature speaks for each name, in small numbers. */
export interface Learned { names: string[]; features: Map<string, number>; rarity: Float32Array; weights: Int8Array; unit: number }

/** A round goes over all, or over what the one before it heard wrongly, or narrowly. */
const ROUNDS = ['all', 'wrong', 'all', 'wrong', 'wrong'] as const
/** How far one example may change what was learned. */
const STEP = 0.3
/** How clearly the best stands out once it is said in numbers. */
const SHARPNESS = 8
/** What occurs once teaches nothing. */
const LEAST = 2

/** Each example that is heard wrongly, or narrowly, moves the weights; their average over all rounds is what counts. */
export function learnFrom(examples: Iterable<Example>): Learned {
  const { names, features, times, lessons } = read(examples)
  // A rare feature tells more than a common one.
  const rarity = Float32Array.from(times, seen => Math.log(1 + lessons.length / seen))
  const size = names.length
  const weights = new Float32Array(features.size * size)
  const average = new Float32Array(features.size * size)
  const scores = new Float32Array(size)

  /** Tells whether it had something to teach; `share` is how much of all the learning is still to come. */
  function teach({ right, ids }: Lesson, share: number): boolean {
    const length = lengthOf(ids, rarity)
    weigh(ids, length, rarity, weights, scores)
    let rival = right ? 0 : 1
    for (let name = 0; name < size; name++) if (name !== right && scores[name] > scores[rival]) rival = name
    const missing = 1 - scores[right] + scores[rival]
    if (missing <= 0) return false
    const step = Math.min(STEP, missing / 2) / length
    for (const id of ids) {
      const row = id * size
      const change = step * rarity[id]
      weights[row + right] += change
      weights[row + rival] -= change
      average[row + right] += change * share
      average[row + rival] -= change * share
    }
    return true
  }

  let wrong = lessons
  for (const [round, which] of ROUNDS.entries()) {
    const list = mixed(which === 'all' ? lessons : wrong)
    wrong = list.filter((lesson, turn) => teach(lesson, 1 - (round + turn / list.length) / ROUNDS.length))
  }

  const unit = average.reduce((most, weight) => Math.max(most, Math.abs(weight)), 0) / 127 || 1
  const small = new Int8Array(average.length)
  for (let at = 0; at < small.length; at++) small[at] = Math.round(average[at] / unit)
  return { names, features, rarity, weights: small, unit }
}

/** The examples of one name stand together: they come in another order, which is the same each time. */
function mixed<Item>(list: Item[]): Item[] {
  const items = [...list]
  let chance = 1
  for (let left = items.length; left > 1; left--) {
    chance = chance * 48271 % 0x7fffffff
    const at = chance % left;
    [items[left - 1], items[at]] = [items[at], items[left - 1]]
  }
  return items
}

interface Lesson { right: number; ids: number[] }

/** Features become numbers at once, for there are millions of them; those that occur once are left out. */
function read(examples: Iterable<Example>) {
  const names = new Map<string, number>()
  const all = new Map<string, number>()
  const seen: number[] = []
  const idOf = (map: Map<string, number>, key: string) => map.get(key) ?? map.set(key, map.size).size - 1
  const lessons = Array.from(examples, ({ name, features }): Lesson => {
    const ids = features.map(feature => idOf(all, feature))
    for (const id of ids) seen[id] = (seen[id] ?? 0) + 1
    return { right: idOf(names, name), ids }
  })

  const features = new Map<string, number>()
  const times: number[] = []
  const kept = new Int32Array(all.size).fill(-1)
  for (const [feature, id] of all) {
    if (seen[id] < LEAST) continue
    kept[id] = features.size
    features.set(feature, features.size)
    times.push(seen[id])
  }
  for (const lesson of lessons) lesson.ids = lesson.ids.map(id => kept[id]).filter(id => id >= 0)
  return { names: [...names.keys()], features, times, lessons }
}

function lengthOf(ids: number[], rarity: Float32Array): number {
  let sum = 0
  for (const id of ids) sum += rarity[id] ** 2
  return Math.sqrt(sum) || 1
}

function weigh(ids: number[], length: number, rarity: Float32Array, weights: Float32Array | Int8Array, scores: Float32Array) {
  const size = scores.length
  scores.fill(0)
  for (const id of ids) {
    const row = id * size
    const part = rarity[id] / length
    for (let name = 0; name < size; name++) scores[name] += part * weights[row + name]
  }
}

/** So many may be meant; the rest is noise. */
const FEW = 3
/** So much speaks for a wish that is hardly like anything. */
const HARDLY = 0.4

/** The likeliest names, each with how it stands beside the others. */
export function guess({ names, features, rarity, weights, unit }: Learned, own: string[]): Score[] {
  const scores = new Float32Array(names.length)
  const ids = own.flatMap(feature => features.get(feature) ?? [])
  weigh(ids, lengthOf(ids, rarity), rarity, weights, scores)
  const best = names.map((name, index) => ({ name, share: Math.exp(SHARPNESS * unit * scores[index]) })).sort((a, b) => b.share - a.share).slice(0, FEW)
  const sum = best.reduce((all, { share }) => all + share, Math.exp(SHARPNESS * HARDLY))
  return best.map(({ name, share }) => ({ name, sure: share / sum }))
}

/** Those that were learned, as numbers. */
export const known = ({ features }: Learned, own: string[]): number[] => own.flatMap(feature => features.get(feature) ?? [])

/** How much a text shares with the nearest of those that were learned, by its features: from 0 to 1. What nobody taught is as rare as can be. */
export function nearness({ features, rarity }: Learned, own: string[], learned: number[][]): number {
  const sum = (ids: number[]) => ids.reduce((all, id) => all + (rarity[id] ?? Math.log(features.size)) ** 2, 0)
  const ids = own.map(feature => features.get(feature) ?? -1)
  const [whole, has] = [sum(ids), new Set(ids)]
  return learned.reduce((most, other) => Math.max(most, sum(other.filter(id => has.has(id))) / Math.sqrt(whole * sum(other) || 1)), 0)
}
