/** Dishes and drinks. */
import { flame, leaf, steam } from './pieces'
import { at, box, disc, type Drawing, faded, line, type Look, oval, pick, scatter, shape, times } from './shapes'

const scallions = (places: [number, number][]) => places.map(([x, y]) => disc(x, y, 6.5, '#5fa843') + disc(x, y, 2.5, '#d6efb5')).join('')
const egg = oval(0, 0, 34, 22, '#fffdf5') + oval(1, 0, 17, 12, '#f6a623') + oval(-4, -4, 5, 3, '#ffd27a')
const lotusSlice = disc(0, 0, 30, '#e9c9a4') + disc(0, 0, 26, '#fbeedb') + disc(0, 0, 5, '#c99f76')
  + times(7, index => at(0, 0, oval(0, -16, 4.5, 6, '#c99f76'), 1, index * 360 / 7))
const chilli = shape('M-26 -6 C-8 -16 18 -10 30 10 C10 10 -14 10 -26 -6Z', '#d8321f') + line('M-26 -6 l-9 -7', '#4d8b36', 5)

/** A bowl seen a little from above, with what swims or heaps up in it. */
const bowl = (look: Look, broth: string, inside: string) =>
  shape('M-48 122 H48 L42 140 H-42Z', look.deep)
  + shape('M-156 0 C-152 84 -92 130 -52 130 H52 C92 130 152 84 156 0Z', look.main)
  + faded(0.55, shape('M156 0 C152 84 92 130 52 130 H14 C74 112 110 62 112 0Z', look.deep))
  + line('M-141 46 C-96 76 96 76 141 46', look.light, 6)
  + oval(0, 0, 156, 44, look.light) + oval(0, 3, 142, 36, broth) + inside

const noodleBowl = (strand: string, shade: string, broth: string): Drawing => (look, variant) =>
  steam + bowl(look, broth,
    shape('M-112 8 C-112 -34 -60 -52 -10 -50 C52 -52 106 -30 110 8 C70 30 -70 30 -112 8Z', strand)
    + scatter(line('M-88 0 C-40 -34 20 22 88 -4', shade, 5), [[-2, 6], [0, -6], [2, -17], [4, -28], [4, -38]])
    + pick([
      at(48, -16, egg, 1.1, -10) + scatter(chilli, [[-52, -14, 20]], 0.8),
      scatter(box(-24, -14, 48, 28, '#8b4a2b', 9) + box(-18, -9, 30, 8, '#b2683f', 4), [[42, -20, 10], [-2, -30, -14], [64, 4, -6]]),
      at(-54, -8, leaf, 0.9, -52) + at(-30, -14, leaf, 0.9, -20) + at(52, -16, egg, 1.1, 8),
    ], variant)
    + scallions([[-14, -34], [10, 2], [-34, 6], [26, -42], [-70, -4]]))
  + at(96, -44, line('M-72 40 L74 -96', '#8a5233', 8) + line('M-58 48 L92 -84', '#a5673f', 8))

const clayPot = (look: Look, broth: string, inside: string) =>
  oval(-166, 34, 24, 15, '#7b4a36') + oval(166, 34, 24, 15, '#7b4a36')
  + shape('M-158 0 C-168 70 -128 132 -86 134 H86 C128 132 168 70 158 0Z', '#93593f')
  + faded(0.5, shape('M158 0 C168 70 128 132 86 134 H40 C96 112 116 66 114 0Z', '#5e3525'))
  + line('M-150 56 C-90 84 90 84 150 56', look.accent, 7)
  + oval(0, 0, 160, 46, '#b27a58') + oval(0, 3, 144, 37, broth) + inside

const plate = (look: Look, dish: string) =>
  oval(0, 94, 186, 42, look.deep) + oval(0, 84, 186, 46, look.light) + oval(0, 82, 148, 33, '#ffffff') + dish

const cup = (look: Look, inside: string, lid: string) =>
  line('M22 -138 L46 -178', look.accent, 15)
  + shape('M-84 -92 H84 L62 122 C60 134 50 138 42 138 H-42 C-50 138 -60 134 -62 122Z', '#ffffff')
  + inside
  + faded(0.45, shape('M-66 -72 H-44 L-32 116 H-48Z', '#ffffff')) + lid
const flatLid = (look: Look) => box(-94, -108, 188, 24, look.main, 12) + faded(0.4, box(-80, -104, 90, 6, '#fff', 3))
const domeLid = shape('M-88 -92 C-88 -160 88 -160 88 -92Z', '#ffffffb0') + box(-94, -102, 188, 16, '#ffffff', 8)
const tea = (colour: string) => shape('M-79 -60 H79 L61 118 C59 128 50 131 42 131 H-42 C-50 131 -59 128 -61 118Z', colour)

const citrus = (rind: string, flesh: string) => disc(0, 0, 32, rind) + disc(0, 0, 27, '#fff3d6')
  + times(6, index => at(0, 0, shape('M0 -4 L-10 -21 Q0 -28 10 -21Z', flesh), 1, index * 60))

const bun = shape('M-48 22 C-56 -22 -22 -42 0 -42 C22 -42 56 -22 48 22 C24 34 -24 34 -48 22Z', '#fff8ea')
  + shape('M48 22 C56 -22 22 -42 0 -42 C34 -24 34 8 20 30 C32 30 42 26 48 22Z', '#ecd9bd')
  + line('M0 -38 C-4 -26 -16 -20 -26 -18 M0 -38 C2 -24 10 -18 20 -16 M0 -38 V-22', '#d9bf98', 4)
const steamer = (look: Look, food: string) =>
  steam + oval(0, 22, 164, 40, '#e7bd7c') + oval(0, 22, 146, 31, '#f6dfb4') + food
  + shape('M-164 24 C-160 66 160 66 164 24 V98 C160 146 -160 146 -164 98Z', '#d49f57')
  + line('M-164 52 C-160 94 160 94 164 52', '#b57f3d', 7) + line('M-164 96 C-160 138 160 138 164 96', '#b57f3d', 7)
  + box(-20, 56, 40, 88, look.main, 6)

const dumpling = shape('M-46 18 C-44 -18 -20 -30 0 -30 C20 -30 44 -18 46 18 C22 26 -22 26 -46 18Z', '#fff1cf')
  + line('M-42 12 C-36 -14 -18 -24 0 -24 C18 -24 36 -14 42 12', '#e3be7f', 5)
  + times(5, index => line(`M${-26 + index * 13} ${index % 4 ? -14 : -6} v9`, '#e3be7f', 4))

const skewer = (meat: string, vegetable: string) => line('M-172 0 H150', '#d8a661', 8)
  + times(5, index => index % 2
    ? box(-92 + index * 46, -18, 34, 36, vegetable, 12) + box(-86 + index * 46, -12, 20, 7, '#ffffff66', 4)
    : box(-96 + index * 46, -24, 42, 48, meat, 13) + line(`M${-86 + index * 46} -12 l22 24`, '#5a2614', 5))
  + scatter(disc(0, 0, 3, '#ffe08a'), [[-80, -8], [-70, 12], [10, -12], [22, 8], [100, -6], [108, 12]])

const berry = disc(0, 0, 17, '#dd3b3f') + disc(-5, -6, 5, '#ff9d91') + line('M2 -15 q6 -16 18 -18', '#4d8b36', 5)

const drumstick = shape('M-56 8 C-60 -34 -4 -52 26 -30 C46 -14 40 18 8 24 C-20 30 -52 26 -56 8Z', '#f0b25c') + line('M28 -18 L74 -46', '#fff3dc', 15)
  + disc(76, -54, 11, '#fff3dc') + disc(84, -42, 11, '#fff3dc') + line('M-36 -8 C-26 -24 -8 -30 6 -28', '#ffd996', 8)

const wing = shape('M-62 10 C-70 -26 -30 -44 2 -34 C26 -28 34 -8 58 -12 C76 -16 84 4 66 14 C44 26 20 36 -14 34 C-40 34 -58 28 -62 10Z', '#c4682a')
  + line('M-40 -6 C-28 -22 -8 -24 6 -18', '#f0a75c', 9)

const porkCube = box(-34, -28, 68, 58, '#8f3518', 12) + box(-34, -28, 68, 22, '#c25a2c', 11) + box(-34, -2, 68, 12, '#f2c9a1')
  + faded(0.5, box(-24, -24, 34, 7, '#fff', 4))

const crayfish = line('M-12 -30 C-46 -46 -52 -74 -40 -92 M12 -30 C46 -46 52 -74 40 -92', '#b5271b', 11)
  + scatter(shape('M0 0 C-24 -8 -24 -42 -4 -52 L0 -26 L10 -50 C26 -36 20 -6 0 0Z', '#dc3b2a'), [[-40, -84, -10], [40, -84, 10]], 0.9)
  + times(3, index => line(`M-26 ${-10 + index * 20} L-54 ${-18 + index * 24} M26 ${-10 + index * 20} L54 ${-18 + index * 24}`, '#b5271b', 6))
  + shape('M0 -58 C34 -44 34 10 24 40 L18 74 H-18 L-24 40 C-34 10 -34 -44 0 -58Z', '#e0432f')
  + times(3, index => line(`M${-22 + index * 2} ${24 + index * 16} q${22 - index * 2} 12 ${44 - index * 4} 0`, '#a7241a', 5))
  + shape('M-18 74 C-36 84 -34 104 -22 106 C-10 108 -4 96 0 86 C4 96 10 108 22 106 C34 104 36 84 18 74Z', '#dc3b2a')
  + disc(-11, -40, 5, '#2b1512') + disc(11, -40, 5, '#2b1512')

const cabbage = shape('M-7 0 L-5 -50 H5 L7 0Z', '#e9f4c8') + at(0, -36, leaf, 1.15)
const friedRing = oval(0, 0, 56, 34, '#d88a2b') + oval(0, -4, 52, 28, '#f0b04c') + oval(0, -4, 17, 8, '#a85f17')
  + line('M-34 -10 C-24 -20 -10 -22 0 -22', '#ffdc95', 6)
const riceBall = disc(0, 0, 19, '#ffffff') + line('M-12 8 q12 8 24 0', '#e6d9c3', 4)
const pearl = disc(0, 0, 13, '#3b2219') + disc(-4, -5, 3.5, '#8d6450')
const scoop = (colour: string) => disc(0, 0, 46, colour) + faded(0.5, disc(-14, -16, 13, '#fff'))

export const food: Record<string, Drawing> = {
  noodles: noodleBowl('#f3c766', '#d99c3a', '#a8642d'),
  ricenoodles: noodleBowl('#fff7e8', '#e3d2b4', '#d9643a'),

  ricebowl: (look, variant) => bowl(look, '#e9dfc9',
    shape('M-130 4 C-118 -66 -50 -92 0 -92 C50 -92 118 -66 130 4 C70 34 -70 34 -130 4Z', '#fffdf6')
    + scatter(oval(0, 0, 7, 4, '#e6dcc4'), [[-84, -24, 30], [-60, -52, -20], [-30, -72], [-96, 0, 50], [-54, -18, 10], [-24, -46, 60]])
    + shape('M-6 -90 C56 -90 116 -62 130 4 C92 24 40 28 10 26 C34 -10 24 -60 -6 -90Z', pick(['#9a4b28', '#c2562d', '#7c8f3b'], variant))
    + scatter(box(-17, -11, 34, 22, '#ffffff40', 8), [[48, -50, 24], [80, -22, 40], [44, -10, 10], [90, 4, 20]])
    + at(-40, -20, egg, 1.1, -12) + scallions([[40, -64], [66, -36], [62, 4]])),

  soup: (look, variant) => steam + clayPot(look, pick(['#f3ddb0', '#e8b96f', '#f7ead0'], variant),
    scatter(lotusSlice, [[-66, -2, 10], [4, -12, 40], [66, 0]], 0.95)
    + scatter(shape('M-22 10 C-26 -14 20 -22 26 2 C18 20 -12 20 -22 10Z', '#b26a45') + oval(6, -2, 9, 5, '#f1d2b4'), [[-28, 16], [34, 18, 30]], 0.9)
    + scallions([[-102, 4], [-6, 24], [102, 8], [40, -22], [-36, -22]])),

  chickensoup: look => steam + clayPot(look, '#f6cf6d',
    at(-40, -14, drumstick)
    + scatter(oval(0, 0, 17, 12, '#8f5a3c') + oval(0, -3, 12, 6, '#b98160'), [[70, 8], [92, -6], [-4, 22]])
    + scatter(disc(0, 0, 6, '#d8321f'), [[46, 20], [-92, 6], [-70, 20], [24, -24]]) + scallions([[-50, 26], [58, -12]])),

  hotpot: (_, variant) => steam
    + shape('M-60 134 H60 L74 150 H-74Z', '#4a4f5e') + scatter(flame, [[-34, 148], [0, 150], [34, 148]], 0.75)
    + line('M-170 30 q-30 -2 -24 26 q4 16 30 12 M170 30 q30 -2 24 26 q-4 16 -30 12', '#b9862f', 12)
    + shape('M-172 0 C-170 80 -110 128 -70 128 H70 C110 128 170 80 172 0Z', '#d9a441')
    + faded(0.5, shape('M172 0 C170 80 110 128 70 128 H34 C92 104 126 60 126 0Z', '#9c6c1e'))
    + oval(0, 0, 174, 56, '#f1cb74')
    + shape('M-156 2 A156 44 0 0 1 156 2 C90 34 40 -30 0 2 C-40 34 -90 -30 -156 2Z', pick(['#c92a1c', '#d8472a', '#b8321f'], variant))
    + shape('M-156 2 A156 44 0 0 0 156 2 C90 34 40 -30 0 2 C-40 34 -90 -30 -156 2Z', '#f7e6c4')
    + line('M-156 2 C-90 -30 -40 34 0 2 C40 -30 90 34 156 2', '#e0b04c', 9)
    + scatter(chilli, [[-64, -20, 10], [6, -28, -20], [72, -18, 30]], 0.75)
    + scatter(disc(0, 0, 5, '#5d1a10'), [[-30, -30], [44, -10], [100, -12], [-96, -10]])
    + scatter(disc(0, 0, 13, '#ffffff') + disc(-4, -4, 4, '#ffe3c8'), [[-40, 30], [-14, 22], [34, 30]])
    + at(84, 28, leaf, 0.5, 70) + at(-80, 24, lotusSlice, 0.5),

  skewers: (look, variant) => {
    const meat = pick(['#9b4524', '#b2552c', '#8a3a2a'], variant)
    const vegetable = pick(['#6fb84c', '#e2483b', '#f2b33d'], variant)
    return plate(look, scatter(skewer(meat, vegetable), [[0, -42, -14], [4, 16, -10], [6, 72, -6]]))
  },

  wings: look => plate(look, scatter(wing, [[-58, 20, -12], [66, 22, 10], [2, -30, 4], [0, 64, -4]])
  + scatter(disc(0, 0, 3.5, '#fff0b3'), [[-70, 12], [-40, 24], [10, -28], [30, -20], [70, 26], [90, 20], [0, 66], [-22, 60]])
  + at(126, 54, leaf, 0.7, 50)),

  fish: (look, variant) => plate(look,
    shape('M-150 26 C-108 -46 14 -62 92 2 L150 -40 C142 -2 142 48 152 84 L92 46 C10 100 -110 92 -150 26Z',
      pick(['#8fa7ad', '#d9823f', '#a7b3a0'], variant))
    + shape('M-150 26 C-110 92 10 100 92 46 C20 62 -70 62 -150 26Z', '#f3ead8') + disc(-112, 14, 10, '#fff') + disc(-113, 14, 5, '#22303a')
    + line('M-82 -16 C-70 10 -72 40 -84 62', '#5e7379', 5)
    + times(3, index => line(`M${-42 + index * 42} -22 l16 48`, '#5e7379', 6))
    + scatter(line('M-22 0 C-8 -12 8 12 24 -2', '#6fb84c', 7), [[-30, -12, 20], [4, -8, -30], [38, 2, 10], [-2, 24, 50]])
    + scatter(line('M-16 0 C-4 -8 6 8 16 0', '#d8321f', 6), [[-10, 4, -40], [30, 24, 20], [-46, 16, 70]])),

  crayfish: look => plate(look, scatter(crayfish, [[-82, 20, -38], [82, 24, 34], [0, -8, 4]], 0.92)
  + scallions([[-30, 86], [40, 92], [-120, 76], [118, 84]])),

  pork: (look, variant) => plate(look, oval(0, 76, 126, 26, '#8a3b1e')
  + scatter(porkCube, [[-76, 42, -6], [0, 46, 3], [76, 42, 8], [-38, -6, 5], [40, -6, -7], [0, -50, 3]], 0.95)
  + (variant % 2 ? at(100, 70, leaf, 0.8, 60) + at(-112, 76, leaf, 0.8, -70) : scallions([[-60, 16], [20, 14], [4, -70], [60, 20], [-20, -30]]))),

  greens: (look, variant) => plate(look,
    scatter(cabbage, [[-70, 76, -78], [-47, 64, -52], [-23, 76, -26], [0, 64], [23, 76, 26], [47, 64, 52], [70, 76, 78]])
    + scatter(pick([chilli, lotusSlice], variant), [[-34, 68, 10], [32, 72, -14]], 0.75)
    + scatter(disc(0, 0, 7, '#fff6dc'), [[0, 34], [-64, 50], [60, 48]])),

  lotus: look => plate(look,
    scatter(lotusSlice, [[-92, 44], [-32, 58, 20], [32, 58, 40], [92, 44, 10]], 1.12)
    + scatter(lotusSlice, [[-62, 4, 30], [0, 10], [62, 4, 50], [-28, -36], [32, -36, 20]], 1.12)
    + scatter(chilli, [[-8, 36, 20], [60, 34, -30]], 0.6) + scallions([[-58, 32], [2, -10], [88, 18]])),

  buns: look => steamer(look, scatter(bun, [[-84, 4], [84, 4], [0, -14]], 1.15)),
  dumplings: look => plate(look, scatter(dumpling, [[-92, 30, -8], [0, 14], [92, 30, 8], [-100, 72, -4], [100, 72, 4]], 1.1)
  + oval(0, 78, 50, 20, look.main) + oval(0, 74, 40, 13, '#6b2d16')),

  friedrings: look => plate(look, scatter(friedRing, [[-70, 54], [70, 54], [0, 64], [-36, 24], [38, 24], [0, -6]])),

  doupi: (look, variant) => plate(look, scatter(
    shape('M-54 -8 L0 -32 L54 -8 L0 18Z', '#f5bb45') + shape('M-54 -8 L0 18 V42 L-54 14Z', '#fff7e4') + shape('M54 -8 L0 18 V42 L54 14Z', '#ecdcbc')
    + scatter(disc(0, 0, 5, pick(['#9a4b28', '#6c8b35'], variant)), [[-12, -12], [14, -6], [-26, -6], [4, 4], [26, -12]]),
    [[0, -10], [-62, 22], [62, 22], [0, 50]], 1.1)),

  milktea: (look, variant) => cup(look,
    tea(pick(['#c98f5c', '#b9d08c', '#e7a9b4', '#a9754b'], variant))
    + faded(0.5, shape('M-79 -60 H79 L75 -22 C40 -4 10 -44 -30 -26 C-50 -16 -68 -20 -75 -24Z', '#fff6e6'))
    + scatter(pearl, [[-42, 112], [-14, 116], [14, 113], [42, 110], [-30, 90], [0, 92], [30, 88], [-46, 68], [16, 68], [-12, 66], [44, 66]])
    + disc(0, 8, 34, look.light) + shape('M0 28 C-32 6 -16 -14 0 -2 C16 -14 32 6 0 28Z', look.main),
    flatLid(look)),

  fruittea: (look, variant) => {
    const [juice, rind, flesh] = pick([['#ffd06b', '#f39c1f', '#ffbe45'], ['#f6a08b', '#d94f5c', '#f58a8a'], ['#c3e08a', '#7bb23a', '#b6dc68']], variant)
    return cup(look,
      tea(juice) + scatter(citrus(rind, flesh), [[-32, 70, 10], [34, 92, 30], [30, 6, 50], [-36, -16]])
      + scatter(box(-15, -15, 30, 30, '#ffffff90', 7), [[0, 36, 20], [-30, 116, 8], [10, -34, -14]])
      + scatter(leaf, [[4, 60, 60], [-10, -30, -30]], 0.5),
      domeLid)
  },

  coffee: (look, variant) => steam
    + oval(0, 116, 172, 30, look.deep) + oval(0, 110, 172, 30, look.light)
    + line('M104 26 C176 14 172 92 84 82', look.main, 20)
    + shape('M-118 -6 C-114 74 -70 112 -44 114 H44 C70 112 114 74 118 -6Z', look.main)
    + faded(0.5, shape('M118 -6 C114 74 70 112 44 114 H14 C62 92 80 44 80 -6Z', look.deep))
    + oval(0, -6, 118, 36, look.light) + oval(0, -3, 104, 28, '#8a5532')
    + pick([
      shape('M0 20 C-62 2 -38 -24 0 -10 C38 -24 62 2 0 20Z', '#f9e6cb'),
      times(4, index => line(`M${-46 + index * 10} ${-14 + index * 9} Q0 ${2 + index * 9} ${46 - index * 10} ${-14 + index * 9}`, '#f9e6cb', 6)),
      oval(0, -3, 66, 16, '#f9e6cb') + oval(0, -3, 34, 8, '#8a5532'),
    ], variant),

  cake: (look, variant) => {
    const [cream, sponge] = pick([['#fff4e6', '#f0c886'], ['#f7c4cf', '#ffe8c9'], ['#8a5438', '#c99368'], ['#d5e7a8', '#f7ecc4']], variant)
    return oval(0, 118, 176, 28, look.deep) + oval(0, 112, 176, 28, look.light)
      + shape('M-128 -24 V92 C-110 124 110 124 128 92 V-24Z', sponge)
      + shape('M-128 26 C-110 56 110 56 128 26 V46 C110 76 -110 76 -128 46Z', cream)
      + shape('M-132 -26 V6 C-124 34 -106 28 -100 12 C-90 54 -64 52 -58 24 C-46 44 -24 42 -18 28 C-12 48 -6 50 0 46 V-26Z', cream)
      + shape('M-2 -26 V46 C14 60 26 46 30 28 C40 46 60 42 64 22 C74 50 96 44 102 12 C112 28 130 24 132 4 V-26Z', cream)
      + oval(0, -26, 132, 36, cream) + faded(0.5, oval(-20, -32, 88, 18, '#fff'))
      + scatter(berry, [[-78, -34], [-26, -20], [32, -20], [82, -34], [0, -48]], 1.1)
  },

  bread: (_, variant) => box(-170, 104, 340, 26, '#b57f3d', 12)
    + shape('M-136 106 V10 C-176 -24 -136 -74 -90 -66 H90 C136 -74 176 -24 136 10 V106Z', '#b96b2a')
    + shape('M-150 106 V14 C-186 -18 -150 -60 -108 -54 H52 C96 -60 128 -18 94 14 V106Z', '#e6a351')
    + shape('M-134 94 V8 C-164 -16 -134 -44 -104 -40 H48 C82 -44 106 -16 78 8 V94Z', '#fdeccb')
    + scatter(pick([oval(0, 0, 9, 6, '#e3c08a'), disc(0, 0, 8, '#7b3d22')], variant),
      [[-90, 8], [-44, -10], [16, 4], [40, 50], [-70, 62], [-14, 38]]),

  dessert: (look, variant) => {
    const [left, right, top] = pick([['#fff4e0', '#f7c7d0', '#c8dd9a'], ['#f6d17a', '#fff4e0', '#b97a55'], ['#cfe6f5', '#f3a6a0', '#fff4e0']], variant)
    return line('M50 -40 L112 -150', '#c98c4a', 16)
      + at(-44, -46, scoop(left)) + at(46, -46, scoop(right)) + at(0, -88, scoop(top)) + at(6, -136, berry)
      + shape('M-130 -34 H130 C126 40 70 74 24 78 V104 H-24 V78 C-70 74 -126 40 -130 -34Z', '#ffffffc8') + oval(0, 112, 80, 18, '#ffffffd8')
      + shape('M-114 -10 H114 C106 36 60 62 20 66 H-20 C-60 62 -106 36 -114 -10Z', look.main)
      + scatter(disc(0, 0, 8, look.light), [[-70, 10], [-40, 32], [0, 14], [36, 36], [70, 8], [-8, 48]])
  },

  sweetsoup: (look, variant) => bowl(look, pick(['#fff6e2', '#f2c9a0', '#f8e7b0'], variant),
    scatter(riceBall, [[-72, -2], [-30, 14], [18, 2], [62, 14], [-8, -18], [88, -8]])
    + scatter(disc(0, 0, 5, '#f3a51d') + disc(4, 4, 4, '#ffc54a'), [[-98, 6], [-48, -14], [-4, 22], [40, -16], [96, 12], [34, 24]])),

  eggwine: look => steam + bowl(look, '#fff3c9',
    shape('M-96 6 C-70 -22 -30 12 0 -12 C34 -30 60 10 98 -4 C84 28 30 18 0 26 C-40 34 -80 26 -96 6Z', '#f9cf5b')
    + line('M-70 6 C-40 -8 -20 18 10 2 M30 10 C50 -4 64 12 84 4', '#fff0ae', 6)
    + scatter(disc(0, 0, 7, '#d8321f'), [[-40, 18], [20, -14], [62, 20]])),

  drink: (look, variant) => {
    const glass = pick(['#f3b13c', '#c8463c', '#9ac255'], variant)
    return box(-96, -112, 60, 246, look.accent, 16) + box(-84, -150, 36, 60, look.accent) + box(-88, -168, 44, 20, look.deep, 6)
      + box(-96, -48, 60, 96, look.light) + disc(-66, 0, 20, look.main)
      + shape('M0 -62 H120 L106 122 C105 130 100 134 92 134 H28 C20 134 15 130 14 122Z', '#ffffffb0')
      + shape('M8 -26 H112 L100 118 C99 124 96 126 90 126 H30 C24 126 21 124 20 118Z', glass)
      + scatter(disc(0, 0, 21, '#fffaf0'), [[18, -36], [46, -46], [76, -44], [102, -34]])
      + scatter(disc(0, 0, 5, '#ffffff90'), [[40, 60], [70, 20], [80, 90], [52, 100], [60, 50]])
  },
}
