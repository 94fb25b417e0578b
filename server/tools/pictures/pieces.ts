/** Small things that several subjects carry. */
import { disc, faded, line, oval, scatter, shape, times } from './shapes'

export const leaf = shape('M0 0 C-26 -16 -24 -52 0 -70 C24 -52 26 -16 0 0Z', '#5aa546') + line('M0 -2 V-56', '#cdeaa5', 4)
export const darkLeaf = shape('M0 0 C-26 -16 -24 -52 0 -70 C24 -52 26 -16 0 0Z', '#3d8a4b')
export const sprig = scatter(leaf, [[0, 0, -46], [0, 0, 46]], 0.8) + leaf
export const flame = shape('M0 0 C-16 -12 -10 -28 0 -42 C10 -28 16 -12 0 0Z', '#ffb02e') + shape('M0 -2 C-7 -9 -4 -16 0 -22 C4 -16 7 -9 0 -2Z', '#fff1b5')
export const heart = shape('M0 26 C-42 -2 -22 -32 0 -12 C22 -32 42 -2 0 26Z', '#e85a5f')
export const bubble = disc(0, 0, 20, '#ffffff90') + disc(-6, -7, 5, '#ffffff')
/** Rises over a thing whose rim is at y = 0. */
export const steam = faded(0.8, times(3, index => line(`M${index * 62 - 62} ${index === 1 ? -78 : -66} q-20 -20 0 -40 t0 -40`, '#fff', 9)))
export const bloom = (petals: string, middle: string) =>
  scatter(oval(0, -20, 14, 18, petals), [0, 60, 120, 180, 240, 300].map(turn => [0, 0, turn])) + disc(0, 0, 12, middle)
