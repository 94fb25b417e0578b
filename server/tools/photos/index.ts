/**
 * Nobody here can read a photo. What can be done truly is to know a sample photo again, also after a phone has made it smaller;
 * any other stays unknown. A new sample is a .jpg in `samples/`.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { decode } from 'jpeg-js'

/** Light and dark on a grid over the whole photo, freed of how bright and how strong its contrasts are. */
type Traits = number[]

const folder = new URL('samples/', import.meta.url)
const GRID = 24
const ALIKE = 0.98
/** Phones send photos of at most two million pixels; a small file may claim far more. */
const limits = { maxResolutionInMP: 8, maxMemoryUsageInMB: 256, useTArray: true } as const

let samples: Map<string, Traits> | undefined

/** The sample's file name without its ending. */
export function photoName(photo: Uint8Array): string | undefined {
  const traits = traitsOf(photo)
  if (!traits) return undefined
  samples ??= new Map(readdirSync(folder).map(name => [name.replace(/\.jpg$/, ''), traitsOf(readFileSync(new URL(name, folder)))!]))
  return [...samples].find(([, sample]) => likeness(sample, traits) > ALIKE)?.[0]
}

function traitsOf(photo: Uint8Array): Traits | undefined {
  // Phones send their photos as JPEG, whatever they were before.
  if (photo[0] !== 0xff || photo[1] !== 0xd8) return undefined
  let picture
  try {
    picture = decode(photo, limits)
  } catch {
    return undefined
  }
  const { width, height, data } = picture
  const sums = new Float64Array(GRID * GRID)
  const counts = new Uint32Array(GRID * GRID)
  for (let y = 0; y < height; y++) {
    const row = Math.floor(y * GRID / height) * GRID
    for (let x = 0; x < width; x++) {
      const at = (y * width + x) * 4
      const cell = row + Math.floor(x * GRID / width)
      sums[cell] += data[at] * 0.3 + data[at + 1] * 0.6 + data[at + 2] * 0.1
      counts[cell]++
    }
  }
  const light = Array.from(sums, (sum, cell) => sum / (counts[cell] || 1))
  const mean = light.reduce((sum, value) => sum + value, 0) / light.length
  const length = Math.hypot(...light.map(value => value - mean)) || 1
  return light.map(value => (value - mean) / length)
}

const likeness = (one: Traits, other: Traits) => one.reduce((sum, value, index) => sum + value * other[index], 0)
