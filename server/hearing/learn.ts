/** A small linear model: it learns from examples which of their features speak for which name, in some milliseconds. */
interface Example { name: string; features: string[] }
export interface Score { name: string; /** From 0 to 1; all together are 1. */ sure: number }

interface Vector { known: number[]; weights: number[] }

const ROUNDS = 5
/** How far one example may change what was learned. */
const STEP = 0.3
/** How clearly the best stands out once it is said in numbers. */
const SHARPNESS = 8
/** An unknown feature makes the rest count less. */
const UNKNOWN = 6

/** Each example that is heard wrongly, or narrowly, moves the weights; their average over all rounds is what counts. */
export function learnFrom(examples: Example[]): (features: string[]) => Score[] {
  const names = [...new Set(examples.map(({ name }) => name))]
  const ids = new Map<string, number>()
  const seen: number[] = []
  for (const feature of examples.flatMap(({ features }) => features)) {
    const id = ids.get(feature) ?? ids.set(feature, ids.size).size - 1
    seen[id] = (seen[id] ?? 0) + 1
  }
  // A rare feature tells more than a common one.
  const rarity = seen.map(times => Math.log(1 + examples.length / times))

  function vectorOf(features: string[]): Vector {
    const known = features.flatMap(feature => ids.get(feature) ?? [])
    const length = Math.sqrt(known.reduce((sum, id) => sum + rarity[id] ** 2, UNKNOWN * (features.length - known.length))) || 1
    return { known, weights: known.map(id => rarity[id] / length) }
  }

  const size = names.length
  const weights = new Float64Array(ids.size * size)
  const average = new Float64Array(ids.size * size)
  const scoresBy = (table: Float64Array, { known, weights }: Vector) => {
    const scores = new Float64Array(size)
    for (let at = 0; at < known.length; at++) {
      const [row, weight] = [known[at] * size, weights[at]]
      for (let name = 0; name < size; name++) scores[name] += weight * table[row + name]
    }
    return scores
  }

  const lessons = examples.map(({ name, features }) => ({ right: names.indexOf(name), vector: vectorOf(features) }))
  const all = ROUNDS * lessons.length
  for (let turn = 0; turn < all; turn++) {
    // A prime step mixes the names.
    const { right, vector } = lessons[turn * 7919 % lessons.length]
    const scores = scoresBy(weights, vector)
    const rival = scores.reduce((best, score, name) => name !== right && (best < 0 || score > scores[best]) ? name : best, -1)
    const missing = 1 - scores[right] + scores[rival]
    if (missing <= 0) continue
    const step = Math.min(STEP, missing / 2)
    vector.known.forEach((id, at) => {
      for (const [name, change] of [[right, step * vector.weights[at]], [rival, -step * vector.weights[at]]]) {
        weights[id * size + name] += change
        average[id * size + name] += change * (all - turn) / all
      }
    })
  }

  return features => {
    const scores = scoresBy(average, vectorOf(features))
    const parts = Array.from(scores, score => Math.exp(SHARPNESS * score))
    const sum = parts.reduce((all, part) => all + part, 0)
    return names.map((name, index) => ({ name, sure: parts[index] / sum })).sort((a, b) => b.sure - a.sure)
  }
}
