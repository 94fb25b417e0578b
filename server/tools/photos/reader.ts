/** The process that reads photos: one after the other, since each takes some 400 MB while it is looked at. */
import { doJobs } from '../../core/child-jobs'
import { type DocumentFields, type DocumentKind, fieldsOn, isLabel, kindOf } from './documents'
import { type Goods, goodsOn } from './goods'
import { level, median } from './lines'
import { type Package, packageOn } from './package'
import { decode, type Picture, throughRed, turned } from './picture'
import { isWrittenDown, type Print, readPrint } from './print'

export type Job = { photo: Uint8Array } & ({ wanted: DocumentKind } | { wanted: 'goods' | 'package' })
export interface Reading { /** Which document the photo shows, if any. */ seen?: DocumentKind; fields?: DocumentFields; goods?: Goods[]; package?: Package }

/** The longer side that a photo gets before print is looked for in it. */
const LOOK = 960
const CLOSER_LOOK = 1280

const sizeOf = ({ corners: [a, b, , d] }: Print) => [Math.hypot(b.x - a.x, b.y - a.y), Math.hypot(d.x - a.x, d.y - a.y)]
const words = (prints: Print[]) => prints.filter(({ text }) => text.length > 2)
const makesSense = (prints: Print[]) => (median(words(prints).map(({ sure }) => sure)) ?? 0) > 0.8
const runsDown = (prints: Print[]) => (median(words(prints).map(sizeOf).map(([width, height]) => height / width)) ?? 0) > 1.5

/** Turns the picture until one can read it. Lines that run downwards are read as well; those that stand on their head make no sense. */
async function hold(picture: Picture, look: (picture: Picture) => Promise<Print[]>): Promise<{ held: Picture; prints: Print[] }> {
  let held = picture
  let prints = await look(held)
  if (!makesSense(prints)) {
    const other = turned(held, 2)
    const found = await look(other)
    if (makesSense(found)) [held, prints] = [other, found]
  }
  if (runsDown(prints) && !await isWrittenDown(held, prints)) {
    held = turned(held, 3)
    prints = await look(held)
  }
  return { held, prints }
}

/** One look, and a closer one when something is missing: documents through red light, bank cards first as they are, for many are red themselves. */
async function readDocument(photo: Picture, wanted: DocumentKind): Promise<Reading> {
  const looks = wanted === 'bankcard' ? [{ red: false, side: LOOK }, { red: true, side: LOOK }] : [{ red: true, side: LOOK }, { red: true, side: CLOSER_LOOK }]
  const fields: DocumentFields = {}
  let picture = photo
  for (const [at, { red, side }] of looks.entries()) {
    const look = (shown: Picture) => readPrint(red ? throughRed(shown) : shown, side)
    const { held, prints } = at ? { held: picture, prints: await look(picture) } : await hold(picture, look)
    picture = held
    const labels = prints.filter(({ text }) => isLabel(text))
    const lines = level(prints, labels.length ? labels : prints)
    const seen = kindOf(lines, wanted)
    if (seen !== wanted) return { seen, fields }
    const found = fieldsOn(lines, wanted)
    for (const name of Object.keys(found) as (keyof DocumentFields)[]) fields[name] ??= found[name]
    if (Object.values(fields).every(Boolean)) break
  }
  return { seen: wanted, fields }
}

doJobs(async ({ photo, wanted }: Job): Promise<Reading> => {
  const picture = decode(photo)
  if (!picture) return {}
  if (wanted !== 'goods' && wanted !== 'package') return readDocument(picture, wanted)
  const { prints } = await hold(picture, shown => readPrint(shown, LOOK))
  return wanted === 'goods' ? { goods: goodsOn(level(prints)) } : { package: packageOn(level(prints)) }
})
