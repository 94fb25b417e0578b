/** What people do for others, told by their tools. */
import { bubble, flame, heart, leaf, sprig, steam } from './pieces'
import { at, box, disc, type Drawing, faded, line, mirrored, oval, pick, ring, scatter, shape, times } from './shapes'

const steel = '#c9d3dd'
const darkSteel = '#8695a6'
const wood = '#c98f52'
const wheel = disc(0, 0, 32, '#343a4d') + disc(0, 0, 15, steel) + disc(0, 0, 6, darkSteel)
const petal = oval(0, 0, 15, 8, '#ee7388') + oval(-4, -2, 6, 3, '#ffc5cd')
const polishBottle = (colour: string) => box(-34, 0, 68, 94, '#ffffffb0', 18) + box(-28, 22, 56, 66, colour, 14)
  + shape('M-18 0 L-13 -96 C-12 -106 12 -106 13 -96 L18 0Z', '#3a3f55') + faded(0.5, box(-20, 28, 9, 46, '#fff', 5))

export const services: Record<string, Drawing> = {
  scissors: look => {
    const half = shape('M-8 26 L4 -138 C26 -112 24 -20 12 30Z', steel) + line('M8 -108 L4 10', darkSteel, 4)
      + ring(-8, 78, 32, look.main, 19) + line('M2 26 L-2 42', look.main, 19)
    const comb = box(-24, -124, 26, 248, look.accent, 10) + times(15, index => box(0, -116 + index * 16, 36, 9, look.accent, 3))
    return at(-52, -6, at(0, 0, half, 1, 22) + at(0, 0, mirrored(half), 1, -22) + disc(0, 18, 10, look.deep)) + at(112, 0, comb, 1, 10)
  },

  hairdryer: look => times(3, index => line(`M-118 ${-76 + index * 30} q-16 -12 -32 0 t-32 0`, '#fff', 9))
    + shape('M14 -10 H70 L92 120 C94 132 86 136 78 136 H46 C36 136 32 132 30 122Z', look.deep)
    + shape('M-104 -88 L-20 -104 H50 C120 -104 120 12 50 12 H-20 L-104 -4Z', look.main) + box(-112, -96, 22, 100, look.deep, 8)
    + disc(52, -46, 34, look.light) + times(3, index => line(`M34 ${-58 + index * 12} h36`, look.deep, 5)) + box(30, 36, 20, 34, look.accent, 8),

  nails: (look, variant) => {
    const polish = pick([look.main, '#e8798f'], variant)
    const finger = box(-12, -86, 24, 150, '#f6cfae', 12) + shape('M-9 -62 V-84 C-9 -108 9 -108 9 -84 V-62Z', polish)
    return at(-98, 38, polishBottle(polish)) + at(-10, 38, polishBottle(look.accent))
      + scatter(finger, [[56, 20], [84, 0], [112, 4], [140, 26]]) + box(44, 42, 108, 92, '#f6cfae', 30)
  },

  massage: look => box(-156, 96, 312, 36, look.main, 16) + box(-156, 96, 312, 12, look.light, 6)
    + oval(-62, 82, 72, 23, '#4d5566') + oval(-62, 76, 72, 21, '#6b7488') + oval(-60, 48, 54, 18, '#5a6273') + oval(-60, 43, 54, 17, '#7c8599')
    + oval(-58, 18, 36, 13, '#69728a') + oval(-58, 14, 36, 12, '#98a1b5') + at(-58, 4, leaf, 0.75, 30)
    + box(34, 26, 46, 70, look.light, 8) + at(57, 24, flame, 0.95) + box(94, 52, 46, 44, look.accent, 8) + at(117, 50, flame, 0.85)
    + faded(0.3, disc(57, -2, 46, '#fff0b0')),

  dumbbell: (look, variant) => {
    const plate = box(-17, -74, 34, 148, look.main, 12) + faded(0.4, box(-10, -62, 8, 90, '#fff', 4))
    const bar = box(-152, -13, 304, 26, darkSteel, 8) + scatter(plate, [[-84, 0], [84, 0]])
      + scatter(box(-15, -54, 30, 108, look.deep, 10), [[-118, 0], [118, 0]])
    return at(0, 20, bar, 1.05, pick([-18, -24], variant))
      + box(78, 44, 52, 90, look.accent, 14) + box(89, 26, 30, 22, look.light, 6) + box(78, 72, 52, 22, look.light)
  },

  yoga: look => box(-160, 112, 320, 20, look.accent, 10) + disc(0, -104, 30, '#f3c39b')
    + shape('M-32 -108 C-34 -148 34 -148 32 -108 C20 -124 -20 -124 -32 -108Z', '#4a3430') + disc(0, -146, 15, '#4a3430')
    + box(-10, -80, 20, 20, '#eab389')
    + line('M-32 -46 L-84 16 L-104 70 M32 -46 L84 16 L104 70', '#f3c39b', 20) + shape('M-40 -58 C-16 -68 16 -68 40 -58 L30 60 H-30Z', look.main)
    + line('M-20 80 C-70 66 -128 84 -126 100 L28 104 M20 80 C70 66 128 84 126 100 L-28 104', look.deep, 30),

  footbath: look => steam
    + shape('M-150 0 L-124 116 C-110 144 110 144 124 116 L150 0Z', wood)
    + times(6, index => line(`M${-104 + index * 42} 20 L${-88 + index * 35} 132`, '#a97038', 5))
    + line('M-144 34 C-100 64 100 64 144 34 M-130 92 C-92 122 92 122 130 92', look.main, 13)
    + oval(0, 0, 152, 40, '#dfab6d') + oval(0, 3, 136, 31, '#a6dfe3')
    + scatter(petal, [[-84, 2, 20], [-30, 18, -10], [34, -10, 30], [88, 8, -20], [-10, -14, 8], [60, 20, 10]]) + at(112, -2, leaf, 0.7, 58),

  facial: look => oval(0, 116, 160, 20, look.deep) + box(-128, 10, 128, 104, look.light, 20) + box(-136, -24, 144, 46, look.main, 14)
    + faded(0.35, box(-124, -16, 76, 9, '#fff', 4)) + at(-64, 92, sprig, 0.7)
    + box(32, -60, 70, 174, look.accent, 18) + box(48, -104, 38, 48, '#fff', 8) + box(42, -8, 50, 66, look.light, 8)
    + scatter(disc(0, 0, 9, '#fff') + disc(0, 0, 4, '#fff5c0'), [[-114, -80], [-40, -106], [132, -100]])
    + scatter(shape('M0 -18 L5 -5 L18 0 L5 5 L0 18 L-5 5 L-18 0 L-5 -5Z', '#fff'), [[-76, -70], [130, -44], [8, -120]]),

  palette: look => {
    const brush = box(-8, -150, 16, 176, look.deep, 7) + box(-11, 14, 22, 26, steel, 3)
      + shape('M-11 40 H11 C14 62 6 74 0 84 C-6 74 -14 62 -11 40Z', look.main)
    const board = 'C-84 138 -158 74 -150 -6 C-142 -74 -84 -110 -10 -116'
    return shape(`M-10 -116 C96 -124 164 -58 150 10 C138 62 88 26 66 52 C40 84 76 110 20 122 ${board}Z`, '#e9bd85')
      + faded(0.35, shape('M-150 -6 C-158 74 -84 138 20 122 C40 118 48 108 48 96 C-40 116 -120 76 -150 -6Z', '#9c6a34')) + oval(-20, 72, 24, 17, '#a97a48')
      + disc(-96, 6, 23, look.main) + disc(-74, -52, 23, look.accent) + disc(-14, -78, 23, '#fff')
      + disc(48, -70, 23, '#f5c33b') + disc(98, -24, 22, '#5b8fd0') + at(70, 18, brush, 1, 38)
  },

  piano: look => box(-150, -92, 300, 196, look.deep, 16) + box(-150, -92, 300, 24, look.main, 10) + box(-60, -56, 120, 62, look.light, 6)
    + line('M-44 -38 H44 M-44 -22 H44 M-44 -6 H44', look.deep, 3) + disc(-18, -10, 8, look.deep) + line('M-11 -10 V-38', look.deep, 4)
    + disc(22, -24, 8, look.deep) + line('M29 -24 V-46', look.deep, 4)
    + box(-164, 22, 328, 58, look.main, 8) + times(12, index => box(-144 + index * 24, 28, 22, 44, '#fff', 3))
    + [0, 1, 3, 4, 5, 7, 8, 10].map(index => box(-128 + index * 24, 28, 12, 26, '#2b2f42', 2)).join('') + box(-142, 100, 22, 32, look.deep, 4)
    + box(120, 100, 22, 32, look.deep, 4),

  broom: look => {
    const broom = line('M0 -150 V34', wood, 13) + box(-40, 26, 80, 26, look.main, 8) + shape('M-40 50 H40 L62 134 H-62Z', '#f0c35c')
      + times(5, index => line(`M${-26 + index * 13} 62 L${-40 + index * 20} 128`, '#c9922e', 5))
    return at(86, -8, broom, 1, 8) + line('M-140 12 C-132 -78 -12 -78 -4 12', darkSteel, 8)
      + shape('M-148 16 H4 L-12 124 C-14 132 -18 134 -26 134 H-118 C-126 134 -130 132 -132 124Z', look.accent)
      + faded(0.3, shape('M-30 16 H4 L-12 124 C-14 132 -18 134 -26 134 H-56Z', '#16303f')) + box(-156, 4, 168, 24, look.light, 11)
      + scatter(bubble, [[-114, -10], [-78, -26], [-38, -8], [-96, -58]]) + scatter(bubble, [[-20, -50], [-60, -84]], 0.7)
  },

  window: look => {
    const squeegee = box(-70, -16, 140, 24, look.main, 8) + box(-70, 6, 140, 10, '#2f3547', 4) + line('M0 -12 V-2 M0 16 L10 96', look.deep, 14)
    return box(-136, -124, 272, 254, look.light, 12) + box(-118, -106, 236, 218, '#a9dcf0', 6)
      + shape('M-118 112 V30 C-70 -10 -20 50 30 14 C70 -12 96 0 118 16 V112Z', '#8bc98a') + disc(58, -60, 24, '#fff3b0')
      + box(-7, -106, 14, 218, look.light) + faded(0.55, shape('M-104 -92 L-50 -92 L-104 -20Z M24 -92 L60 -92 L24 -44Z', '#fff'))
      + at(36, 40, squeegee, 1, -14) + scatter(bubble, [[-70, 60], [-88, 20], [-40, 86]], 0.8)
  },

  wrench: look => {
    const wrench = shape('M-18 -60 C-66 -76 -64 -134 -26 -148 V-106 L0 -92 L26 -106 V-148 C64 -134 66 -76 18 -60 V106 C18 132 -18 132 -18 106Z', steel)
      + line('M-5 -44 V98', darkSteel, 7) + disc(0, 106, 8, look.light)
    const screwdriver = box(-9, -140, 18, 124, darkSteel, 4) + shape('M-12 -150 H12 L8 -122 H-8Z', darkSteel)
      + box(-24, -18, 48, 140, look.main, 20) + line('M-9 4 V100 M9 4 V100', look.deep, 7) + box(-20, -26, 40, 16, look.accent, 6)
    return at(-30, 0, wrench, 0.98, -34) + at(42, 2, screwdriver, 0.98, 34)
  },

  aircon: look => box(-166, -108, 332, 120, '#ffffff', 20) + box(-166, -28, 332, 40, '#e3e9ef', 16) + box(-138, -14, 276, 12, '#8d99a8', 6)
    + box(88, -84, 50, 24, look.accent, 8) + disc(-134, -76, 8, look.main)
    + times(4, index => line(`M${-108 + index * 72} 40 q-18 20 0 40 t0 40`, '#ffffffe0', 10)),

  washer: look => box(-112, -126, 224, 258, '#ffffff', 20) + box(-112, -126, 224, 54, '#e3e9ef', 18) + box(-92, -110, 70, 22, look.accent, 7)
    + disc(46, -99, 13, look.main) + disc(84, -99, 9, '#aab4c0') + disc(0, 28, 80, '#aab4c0') + disc(0, 28, 66, '#8fd0e6')
    + shape('M-66 28 C-30 0 20 56 66 28 C66 66 36 94 0 94 C-36 94 -66 66 -66 28Z', '#4f9fc6')
    + at(-20, 40, box(-20, -14, 40, 28, look.main, 9), 1, 20) + at(24, 60, box(-18, -12, 36, 24, '#f5c33b', 9), 1, -24)
    + scatter(bubble, [[-26, 0], [20, -6], [4, 18]], 0.55),

  truck: look => box(-166, -78, 214, 156, look.main, 12) + faded(0.35, box(-166, 40, 214, 38, look.deep, 10))
    + shape('M54 -34 H112 C124 -34 130 -28 136 -16 L164 36 V78 H54Z', look.accent)
    + shape('M74 -16 H108 C114 -16 118 -12 122 -4 L138 30 H74Z', '#cfeaf5') + box(-166, 74, 334, 16, '#3a4054', 6)
    + scatter(wheel, [[-104, 96], [104, 96]], 1.08)
    + at(-60, 2, box(-38, -32, 76, 62, '#e2b276', 5) + box(-9, -32, 18, 62, '#c48f50') + line('M-30 16 h14', '#8d6030', 5))
    + box(152, 40, 14, 16, '#fff3b0', 4),

  key: look => {
    const key = ring(0, -62, 42, '#f2bd43', 24) + box(-12, -22, 24, 152, '#f2bd43', 6) + box(8, 62, 34, 20, '#f2bd43', 5)
      + box(8, 98, 26, 20, '#f2bd43', 5) + line('M-5 -8 V118', '#d0942a', 5)
    return at(-60, 6, key, 1, 24) + line('M38 8 V-36 C38 -92 126 -92 126 -36 V8', darkSteel, 19) + box(14, 0, 136, 128, look.main, 22)
      + faded(0.4, shape('M110 0 H128 C142 0 150 8 150 22 V106 C150 120 142 128 128 128 H92Z', look.deep))
      + disc(82, 52, 16, look.light) + shape('M75 58 H89 L95 94 H69Z', look.light)
  },

  tap: look => box(-150, -64, 40, 92, look.deep, 10) + shape('M-116 -46 H34 C84 -46 106 -16 106 30 V44 H60 V32 C60 12 50 2 30 2 H-116Z', steel)
    + shape('M-116 -14 H34 C62 -14 74 4 74 44 H60 V32 C60 12 50 2 30 2 H-116Z', darkSteel) + box(50, 40, 66, 18, darkSteel, 7)
    + box(-46, -80, 26, 38, darkSteel, 4) + box(-92, -104, 118, 28, look.main, 14)
    + scatter(shape('M0 -24 C16 -2 18 8 0 18 C-18 8 -16 -2 0 -24Z', '#4aa5d4'), [[83, 80]], 1.05)
    + shape('M20 104 H146 L134 140 H32Z', look.accent) + oval(83, 104, 63, 13, '#8fd0e6'),

  paint: look => box(-156, -118, 190, 66, look.main, 20) + faded(0.35, box(-146, -108, 170, 12, '#fff', 6))
    + line('M40 -86 H68 V-18 H-52 V22', darkSteel, 12) + box(-68, 20, 32, 112, wood, 13)
    + shape('M34 34 H150 L142 126 C142 132 138 134 132 134 H52 C46 134 42 132 42 126Z', steel) + oval(92, 34, 58, 15, look.main)
    + shape('M46 40 C50 70 62 74 64 48 C70 92 84 92 86 50 L70 40Z', look.main),

  crib: look => shape('M-150 6 C-140 -112 -22 -134 6 -22 L6 6Z', look.main)
    + times(2, index => line(`M4 4 L${-102 + index * 60} ${-76 - index * 12}`, look.deep, 5))
    + shape('M-150 6 H128 C124 66 84 84 40 84 H-62 C-112 84 -146 60 -150 6Z', look.accent) + line('M122 8 L154 -46', darkSteel, 12)
    + line('M-58 84 L-84 112 M40 84 L66 112', darkSteel, 11) + scatter(wheel, [[-86, 108], [68, 108]], 0.82)
    + disc(44, -20, 30, '#f8d2b0') + disc(34, -22, 4, '#3a2a24') + disc(54, -22, 4, '#3a2a24') + line('M38 -8 q7 7 14 0', '#c0655a', 4)
    + line('M40 -50 q6 -12 14 -4', '#6a4a35', 5) + box(2, -2, 96, 22, '#fff', 11) + at(-20, 44, heart, 0.7),

  dog: (look, variant) => {
    const [coat, ear] = pick([['#f3d9b0', '#c98a4f'], ['#e9e4de', '#9a8f88'], ['#d99a55', '#9a5f2b']], variant)
    return shape('M-150 52 H150 L128 122 C124 132 118 134 108 134 H-108 C-118 134 -124 132 -128 122Z', look.accent)
      + scatter(shape('M0 0 C-40 -8 -56 40 -34 78 C-14 86 2 50 0 0Z', ear), [[-52, -92]])
      + at(52, -92, mirrored(shape('M0 0 C-40 -8 -56 40 -34 78 C-14 86 2 50 0 0Z', ear)))
      + shape('M-70 -44 C-72 -124 72 -124 70 -44 C76 22 40 48 0 48 C-40 48 -76 22 -70 -44Z', coat) + oval(0, -4, 40, 32, '#fffaf2')
      + oval(0, -22, 16, 11, '#33282a') + line('M0 -12 V4 M-18 8 q18 14 36 0', '#33282a', 5) + disc(-32, -50, 9, '#33282a')
      + disc(32, -50, 9, '#33282a') + disc(-29, -53, 3, '#fff') + disc(35, -53, 3, '#fff')
      + scatter(disc(0, 0, 28, '#ffffff') + disc(-8, -9, 7, '#e2f4fb'), [[-118, 44], [-76, 54], [-34, 48], [10, 58], [54, 48], [92, 56], [124, 42]])
      + scatter(bubble, [[-126, -20], [122, -30], [104, -86]], 0.9) + disc(-6, -108, 20, '#fff') + disc(16, -112, 15, '#fff')
  },
}
