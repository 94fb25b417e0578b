/** Lines of print as if the page lay straight before one. */
import type { Print } from './print'

export interface Place { left: number; right: number; top: number; bottom: number; /** Of its letters. */ height: number }
export interface Line extends Place {
  text: string
  /** From 0 to 1. */
  sure: number
  /** Written from top to bottom. */
  isUpright: boolean
  /** How much it climbs against the page, such as a mark across a copy. */
  askew: number
}

const sum = <Item>(items: Item[], valueOf: (item: Item) => number) => items.reduce((total, item) => total + valueOf(item), 0)
export const median = (values: number[]): number | undefined => [...values].sort((one, other) => one - other)[values.length >> 1]

function measure({ corners: [a, b, c, d] }: Print) {
  const [width, height] = [Math.hypot(b.x - a.x, b.y - a.y), Math.hypot(d.x - a.x, d.y - a.y)]
  const slope = (b.y - a.y + c.y - d.y) / (b.x - a.x + c.x - d.x || 1)
  return { x: (a.x + b.x + c.x + d.x) / 4, y: (a.y + b.y + c.y + d.y) / 4, width, height, slope }
}

/** Photos are turned and taken from aside: how much writing climbs is learnt from the long lines, or from those that tell it best, for every height. */
export function level(prints: Print[], guides = prints): Line[] {
  const long = guides.map(measure).filter(({ width, height }) => width > 2 * height)
  const usual = median(long.map(({ slope }) => slope)) ?? 0
  const even = long.filter(({ slope }) => Math.abs(slope - usual) < 0.08)
  const weight = sum(even, ({ width }) => width) || 1
  const middle = sum(even, ({ y, width }) => y * width) / weight
  const climb = sum(even, ({ slope, width }) => slope * width) / weight
  const spread = sum(even, ({ y, width }) => width * (y - middle) ** 2)
  const fan = spread ? sum(even, ({ y, slope, width }) => width * (y - middle) * (slope - climb)) / spread : 0
  const centre = sum(prints, print => measure(print).x) / prints.length

  const lines = prints.map((print): Line => {
    const { x, y, width, height, slope } = measure(print)
    const isUpright = height > 1.8 * width && print.text.length !== 1
    const own = climb + fan * (y - middle)
    const [across, down] = [x + climb * (y - middle), y - own * (x - centre)]
    return {
      text: print.text, sure: print.sure, isUpright, height: isUpright ? width : height, askew: width > 2 * height ? slope - own : 0,
      left: across - width / 2, right: across + width / 2, top: down - height / 2, bottom: down + height / 2,
    }
  })
  // Short lines tell it badly: what stands in one row tells the rest.
  const rest = median(lines.flatMap(line => {
    const [next] = lines.filter(other => other.left > line.right && inOneRow(line, other)).sort((one, other) => one.left - other.left)
    return next ? [(middleOf(next) - middleOf(line)) / (next.left + next.right - line.left - line.right) * 2] : []
  })) ?? 0
  return lines.map(line => {
    const up = rest * ((line.left + line.right) / 2 - centre)
    return { ...line, top: line.top - up, bottom: line.bottom - up }
  })
}

export const middleOf = ({ top, bottom }: Place) => (top + bottom) / 2
export const inOneRow = (one: Place, other: Place) => Math.abs(middleOf(one) - middleOf(other)) < 0.6 * Math.max(one.height, other.height)
/** How far apart they stand, seen from above. */
export const gap = (one: Place, other: Place) => Math.max(one.left - other.right, other.left - one.right, 0)
