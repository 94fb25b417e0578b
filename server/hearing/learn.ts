/** A small linear model: from examples it learns which of their features speak for which name. */
export interface Example { name: string; features: string[] }
export interface Score { name: string; /** From 0 to 1. */ sure: number }

/** All that it learned: how much each feature speaks for each name, in small numbers. */
export interface Learned { names: string[]; features: Map<string, number>; rarity: Float32Array; weights: Int8Array; unit: number }

/** Every second round goes over what the last one heard wrongly, or narrowly. */
const ROUNDS = ['all', 'wrong', 'all', 'wrong', 'wrong'] as const
/** How far one example may change what was learned. */
const STEP = 0.3
/** How clearly the best stands out once it is said in numbers. */
const SHARPNESS = 8
/** What occurs once teaches nothing. */
const LEAST = 2

interface Lesson extends Vector { right: number }

/** Each example that is heard wrongly, or narrowly, moves the weights; their average over all rounds is what counts. */
export function learnFrom(examples: Example[]): Learned {
  const times = new Map<string, number>()
  for (const { features } of examples) for (const feature of features) times.set(feature, (times.get(feature) ?? 0) + 1)
  const kept = [...times].filter(([, seen]) => seen >= LEAST)
  const features = new Map(kept.map(([feature], id) => [feature, id]))
  // A rare feature tells more than a common one.
  const rarity = Float32Array.from(kept, ([, seen]) => Math.log(1 + examples.length / seen))

  const names = [...new Set(examples.map(({ name }) => name))]
  const size = names.length
  const weights = new Float32Array(features.size * size)
  const average = new Float32Array(features.size * size)
  const scores = new Float32Array(size)

  /** Tells whether it had something to teach; `share` is how much of all the learning is still to come. */
  function teach({ right, ids, parts }: Lesson, share: number): boolean {
    weigh({ ids, parts }, weights, scores)
    let rival = right ? 0 : 1
    for (let name = 0; name < size; name++) if (name !== right && scores[name] > scores[rival]) rival = name
    const missing = 1 - scores[right] + scores[rival]
    if (missing <= 0) return false
    const step = Math.min(STEP, missing / 2)
    for (let at = 0; at < ids.length; at++) {
      const row = ids[at] * size
      const change = step * parts[at]
      weights[row + right] += change
      weights[row + rival] -= change
      average[row + right] += change * share
      average[row + rival] -= change * share
    }
    return true
  }

  const lessons = examples.map(({ name, features: own }): Lesson => ({ right: names.indexOf(name), ...vectorOf(own, features, rarity) }))
  let wrong = lessons
  for (const [round, which] of ROUNDS.entries()) {
    const list = which === 'all' ? lessons : wrong
    // A prime step mixes the names.
    wrong = list.map((_, turn) => list[(turn * 7919 + round) % list.length]).filter((lesson, turn) => teach(lesson, 1 - (round + turn / list.length) / ROUNDS.length))
  }

  const unit = average.reduce((most, weight) => Math.max(most, Math.abs(weight)), 0) / 127 || 1
  return { names, features, rarity, weights: Int8Array.from(average, weight => Math.round(weight / unit)), unit }
}

interface Vector { ids: Int32Array; parts: Float32Array }

function vectorOf(own: string[], features: Map<string, number>, rarity: Float32Array): Vector {
  const ids = Int32Array.from(own.flatMap(feature => features.get(feature) ?? []))
  const length = Math.sqrt(ids.reduce((sum, id) => sum + rarity[id] ** 2, 0)) || 1
  return { ids, parts: Float32Array.from(ids, id => rarity[id] / length) }
}

function weigh({ ids, parts }: Vector, weights: Float32Array | Int8Array, scores: Float32Array) {
  const size = scores.length
  scores.fill(0)
  for (let at = 0; at < ids.length; at++) {
    const row = ids[at] * size
    const part = parts[at]
    for (let name = 0; name < size; name++) scores[name] += part * weights[row + name]
  }
}

/** So many may be meant; the rest is noise. */
const FEW = 3

/** The likeliest names, each with how it stands beside the others. */
export function guess({ names, features, rarity, weights, unit }: Learned, own: string[]): Score[] {
  const scores = new Float32Array(names.length)
  weigh(vectorOf(own, features, rarity), weights, scores)
  const best = names.map((name, index) => ({ name, share: Math.exp(SHARPNESS * unit * scores[index]) })).sort((a, b) => b.share - a.share).slice(0, FEW)
  const sum = best.reduce((all, { share }) => all + share, 0)
  return best.map(({ name, share }) => ({ name, sure: share / sum }))
}
