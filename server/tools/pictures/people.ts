/** Faces and signs of 200 × 200. */
import { looks } from './looks'
import { box, disc, type Drawing, faded, line, oval, pick, ring, shape, svg } from './shapes'

const skins = [['#f8d2b0', '#ecb58c'], ['#f2c39b', '#dfa377'], ['#fbdcc0', '#efbf9c']]
const hairs = ['#3b2a27', '#5b3a29', '#2a2d3d', '#7a4a2c', '#b9b4b4']

/** Over the crown and back along the forehead, from the right temple to the left one. */
const cap = (forehead: string, colour: string) => shape(`M52 96 C42 28 158 28 148 96 ${forehead}Z`, colour)
const haircuts: ((colour: string) => { behind?: string; front: string })[] = [
  colour => ({ front: cap('C144 88 142 78 134 71 C110 83 84 82 67 71 C59 78 56 88 52 96', colour) }),
  colour => ({ behind: shape('M46 146 C36 30 164 30 154 146 C144 156 132 154 126 146 H74 C68 154 56 156 46 146Z', colour),
    front: cap('C140 84 128 76 120 62 C104 82 78 88 52 96', colour) }),
  colour => ({ behind: disc(100, 34, 22, colour), front: cap('C140 78 118 70 100 64 C82 70 60 78 52 96', colour) }),
  colour => ({ behind: shape('M47 118 C40 34 160 34 153 118 C148 130 134 130 130 122 H70 C66 130 52 130 47 118Z', colour),
    front: cap('C146 88 142 82 136 82 H64 C58 82 54 88 52 96', colour) }),
  colour => ({ front: cap('C142 84 140 76 130 68 C112 78 80 76 60 80 C56 84 54 90 52 96', colour) }),
  colour => ({ front: curls.map(([x, y, radius]) => disc(x, y, radius, colour)).join('') }),
]
const curls = [
  [52, 84, 18], [64, 62, 20], [84, 50, 20], [104, 46, 20], [124, 53, 20], [140, 66, 18], [149, 86, 16], [78, 66, 13], [100, 64, 13], [122, 67, 12],
]

export const avatar = (number: number) => {
  const look = pick(looks, number * 3)
  const [skin, shade] = pick(skins, number)
  const { behind = '', front } = pick(haircuts, number)(pick(hairs, number * 2 + Math.floor(number / 6)))
  const glasses = ring(81, 97, 15, '#3a4054', 4) + ring(119, 97, 15, '#3a4054', 4) + line('M97 94 h6', '#3a4054', 4)
  return svg(200, 200, look.ground, behind
    + shape('M28 200 C30 160 62 148 100 148 C138 148 170 160 172 200Z', look.main)
    + shape('M78 150 C84 170 116 170 122 150 L116 144 H84Z', look.light) + box(86, 124, 28, 34, shade, 13)
    + disc(55, 100, 9, shade) + disc(145, 100, 9, shade) + shape('M56 88 C56 52 144 52 144 88 C146 122 124 142 100 142 C76 142 54 122 56 88Z', skin)
    + disc(82, 97, 5, '#33282a') + disc(118, 97, 5, '#33282a') + faded(0.5, oval(70, 112, 9, 6, '#f08a7c') + oval(130, 112, 9, 6, '#f08a7c'))
    + line(pick(['M88 118 q12 11 24 0', 'M90 120 q10 7 20 0', 'M86 116 q14 16 28 0'], number), '#b7524a', 4.5)
    + front + (number % 4 === 3 ? glasses : ''))
}

const motifs: Drawing[] = [
  look => shape('M108 0 C112 60 150 92 200 88 V0Z', look.accent),
  look => shape('M0 150 C50 120 120 190 200 140 V200 H0Z', look.deep),
  look => ring(100, 100, 88, look.light, 6),
  look => shape('M0 0 H200 L0 72Z', look.deep),
]

/** One or two characters of a shop's name on its colour. */
export const logo = (number: number, text: string) => {
  const look = pick(looks, number * 5 + 1)
  const size = text.length > 1 ? 68 : 104
  return svg(200, 200, [look.main, look.deep], faded(0.45, pick(motifs, number)(look, number))
    + `<text x="100" y="${100 + size * 0.36}" text-anchor="middle" font-family="sans-serif" font-weight="700" font-size="${size}"`
    + ` fill="${look.light}">${text}</text>`)
}
