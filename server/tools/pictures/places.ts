/** Whole pictures of 640 × 480: shop fronts and views of the town. */
import { at, box, disc, type Drawing, faded, gradient, line, type Look, oval, pick, scatter, shape, times } from './shapes'

const lantern = line('M0 -44 V-30', '#8a5a2b', 4) + oval(0, 0, 27, 30, '#e2402f') + oval(0, 0, 13, 30, '#f0644c') + box(-13, -34, 26, 9, '#f2bd43', 3)
  + box(-13, 26, 26, 9, '#f2bd43', 3) + line('M0 36 V54', '#f2bd43', 5)
const bush = scatter(disc(0, 0, 24, '#4f9a55'), [[-26, 0], [0, -14], [26, 0]])
  + scatter(disc(0, 0, 5, '#ffd25a'), [[-30, -6], [-4, -24], [10, -6], [32, 2]])

/** A shop with its trade in the window and on the sign. */
export function shopFront(look: Look, variant: number, subject: string): string {
  const wall = pick(['#fff3df', '#f4e3d3', '#fdf7ec', '#eef1ea'], variant)
  const awning = times(9, index => shape(`M${70 + index * 55.6} 152 h55.6 v44 a27.8 24 0 0 1 -55.6 0Z`, index % 2 ? look.light : look.main))
  return box(0, 408, 640, 72, '#b9b3ae') + box(0, 408, 640, 12, '#d8d3cd')
    + box(80, 84, 480, 326, wall) + box(62, 62, 516, 92, look.deep, 10) + box(74, 72, 492, 72, look.main, 7)
    + disc(320, 106, 50, look.light) + at(320, 109, subject, 0.25) + line('M106 94 H246 M106 118 H206 M394 94 H534 M434 118 H534', look.light, 11)
    + box(104, 214, 268, 162, look.deep, 8) + box(114, 224, 248, 142, pick(['#cfeaf0', '#ffe9bd', '#d9efe2'], variant), 4)
    + faded(0.5, shape('M126 224 H186 L126 306Z M216 224 H240 L126 362 V336Z', '#fff')) + at(240, 308, subject, 0.44)
    + box(406, 214, 122, 196, look.deep, 8) + box(418, 226, 98, 184, look.accent, 4) + box(430, 240, 74, 104, '#ffffffb0', 4)
    + disc(498, 364, 6, look.light)
    + faded(0.2, box(80, 196, 480, 28, '#1c1a30')) + awning + box(92, 376, 292, 14, '#a8703f', 4)
    + (variant % 2 ? scatter(lantern, [[88, 266], [552, 266]]) : scatter(bush, [[50, 388], [592, 388]]))
}

const hill = (path: string, colour: string) => shape(`${path} V480 H0Z`, colour)
const house = (wall: string, roof: string) => box(-44, -70, 88, 70, wall) + shape('M-58 -66 L-40 -100 H40 L58 -66Z', roof)
  + box(-30, -52, 22, 24, '#ffe2a0', 3) + box(10, -40, 22, 40, '#8a5a3a', 3)
const osmanthus = box(-9, -56, 18, 60, '#8a5e3c', 4) + scatter(disc(0, 0, 44, '#4f9352'), [[-36, -78], [36, -78], [0, -112]])
  + scatter(disc(0, 0, 38, '#67ab62'), [[-26, -90], [18, -116], [20, -74]])
  + scatter(disc(0, 0, 5.5, '#ffc93e'), [[-56, -78], [-34, -104], [-12, -88], [8, -130], [30, -100], [48, -76], [-20, -60], [14, -64], [60, -92]])
const bamboo = times(6, index => box(-8, -72 - index * 66, 16, 62, index % 2 ? '#6fb05e' : '#5c9d50', 5))
  + scatter(shape('M0 0 C20 -16 52 -14 74 4 C48 12 20 12 0 0Z', '#4b8f4b'), [[6, -140, -24], [6, -144, 20], [-4, -270, 200], [-4, -274, 160]])
const stall = (colour: string) => box(-84, -100, 168, 100, '#6a4a3a', 6) + box(-84, -108, 168, 14, '#a8703f', 4)
  + line('M-78 -104 V-196 M78 -104 V-196', '#8a5a2b', 7)
  + times(5, part => shape(`M${-95 + part * 38} -204 h38 v26 a19 16 0 0 1 -38 0Z`, part % 2 ? '#fff3df' : colour))
  + disc(-40, -128, 18, '#f6cf6d') + disc(0, -128, 18, '#e2654a') + disc(40, -128, 18, '#9ac255')

/** Views are told apart by their own light, so the variant changes the hour of the day. */
const sky = (variant: number) => {
  const [high, low, sun] = pick([['#bfe6f2', '#fdf1d3', '#ffd76a'], ['#f7b58f', '#ffe3b5', '#ff8f5c'], ['#2d376b', '#7a6fae', '#fff3c8']], variant)
  return gradient('sky', high, low) + box(0, 0, 640, 480, 'url(#sky)') + disc(486, 104, 46, sun) + faded(0.3, disc(486, 104, 70, sun))
}

export const views: Record<string, Drawing> = {
  river: (_, variant) => sky(variant) + hill('M0 250 C90 150 190 180 270 230 C370 130 500 150 640 240', '#8fbfa3')
    + hill('M0 290 C120 220 260 270 360 280 C470 230 560 260 640 290', '#69a586')
    + scatter(house('#fff3df', '#5d6b7d'), [[96, 318], [206, 326]]) + at(560, 322, osmanthus, 0.9)
    + shape('M0 320 C160 340 300 316 640 330 V480 H0Z', '#6cb8cc')
    + faded(0.6, line('M60 372 h90 M220 400 h130 M430 368 h90 M110 440 h70 M470 436 h120', '#e9fbff', 6))
    + shape('M300 330 C330 268 430 268 460 330 H438 C416 292 344 292 322 330Z', '#d9cdbd') + line('M284 322 C330 250 430 250 476 322', '#b3a592', 9),
  osmanthus: (_, variant) => sky(variant) + hill('M0 300 C140 220 300 250 420 290 C520 250 590 270 640 290', '#9cc98f')
    + hill('M0 380 C200 340 420 350 640 380', '#6fae6b')
    + at(320, 408, osmanthus, 2.3) + at(112, 392, osmanthus, 1.2) + at(546, 394, osmanthus, 1.3)
    + scatter(disc(0, 0, 5, '#ffc93e'), [[210, 420], [260, 440], [330, 430], [398, 444], [440, 420], [150, 436], [500, 436], [300, 456]]),
  bamboo: (_, variant) => sky(variant) + hill('M0 330 C160 270 420 300 640 320', '#a9d39b')
    + faded(0.5, scatter(bamboo, [[150, 420], [270, 410], [400, 420], [520, 410]], 0.9))
    + scatter(bamboo, [[70, 480], [200, 480], [470, 480], [590, 480]], 1.15)
    + shape('M290 480 C300 420 340 380 326 330 H350 C372 384 380 430 420 480Z', '#f1dfb8'),
  spring: (_, variant) => sky(variant) + hill('M0 270 C120 170 260 210 360 250 C460 180 560 210 640 260', '#7fb592')
    + hill('M0 330 C200 290 420 300 640 330', '#5d9a78') + oval(320, 404, 270, 64, '#a99d8f') + oval(320, 398, 244, 50, '#7fd0d3')
    + oval(300, 390, 190, 30, '#a7e6e4')
    + scatter(oval(0, 0, 40, 24, '#8f8578') + oval(-6, -6, 28, 12, '#aaa093'), [[70, 410], [130, 446], [520, 444], [580, 404], [320, 464]])
    + faded(0.85, times(5, index => line(`M${180 + index * 70} ${352 - index % 2 * 22} q-22 -22 0 -46 t0 -46`, '#fff', 12)))
    + at(572, 350, osmanthus, 1),
  street: (_, variant) => sky(variant) + box(0, 396, 640, 84, '#b7aea6') + box(0, 396, 640, 10, '#ddd5cc')
    + scatter(house('#fff3df', '#c65a3c'), [[86, 398], [552, 398]], 1.7) + at(240, 398, house('#f6d7b0', '#5d6b7d'), 2.1)
    + at(410, 398, house('#e4eee2', '#7c5a48'), 1.6)
    + scatter(lantern, [[60, 90], [160, 112], [262, 104], [364, 84]], 0.9) + line('M0 34 C160 90 300 60 420 20', '#8a5a2b', 4)
    + line('M60 440 h70 M200 440 h70 M340 440 h70 M480 440 h70', '#fff3df', 8),
  nightmarket: look => box(0, 0, 640, 480, '#2b2f5c') + disc(560, 70, 30, '#fff0bd')
    + scatter(disc(0, 0, 3, '#fff'), [[60, 40], [160, 80], [250, 36], [390, 60], [470, 30], [620, 130]])
    + line('M0 96 C200 160 440 160 640 96', '#f2bd43', 4) + scatter(lantern, [[80, 160], [200, 186], [320, 194], [440, 186], [560, 160]], 0.95)
    + at(116, 440, stall(look.main)) + at(320, 440, stall(look.accent)) + at(524, 440, stall('#f2a93a')) + box(0, 438, 640, 42, '#3d3f6b'),
}
