/** Things that shops and neighbours sell. */
import { bloom, bubble, darkLeaf, heart, leaf, sprig } from './pieces'
import { at, box, disc, type Drawing, faded, line, oval, pick, ring, scatter, shape, times } from './shapes'

/**
 * The strings joined with `+` are SVG, which paints in document order, so each later piece covers
 * the earlier ones. The garments put this hook first to keep its foot behind the cloth; its top at
 * y -152 is the highest fixed point they have.
 */
const hanger = line('M0 -122 V-134 q0 -18 16 -18 q14 0 12 14', '#7b6656', 7)

const apple = disc(-15, 0, 34, '#dd4338') + disc(15, 0, 34, '#c9342c') + oval(-22, -12, 7, 11, '#ff9a86')
  + line('M0 -26 q2 -18 12 -24', '#7a4b2b', 6) + at(8, -34, leaf, 0.45, 70)
const orange = disc(0, 0, 40, '#f5962a') + faded(0.4, oval(-14, -14, 11, 8, '#fff')) + at(0, -36, leaf, 0.4, 60) + at(0, -36, leaf, 0.4, -50)
const pear = shape('M0 -56 C22 -56 18 -24 34 0 C50 30 28 50 0 50 C-28 50 -50 30 -34 0 C-18 -24 -22 -56 0 -56Z', '#cbd35a')
  + faded(0.5, oval(-18, 10, 8, 15, '#fff')) + line('M0 -54 q2 -14 10 -18', '#7a4b2b', 6)
/**
 * The berries overlap, and later spots in the list lie on top, so reordering the spots changes
 * which berry is in front. The stalk comes last and runs from y -62 down over the top berries.
 */
const grapes = scatter(disc(0, 0, 17, '#7d4aa5') + disc(-5, -6, 5, '#c9a3e3'),
  [[-34, -24], [0, -28], [34, -24], [-18, 0], [18, 0], [0, 24], [-34, 4], [34, 4], [-14, 30], [14, 30], [0, 50]]) + line('M0 -40 V-62', '#7a4b2b', 6)
/**
 * Hoops and staves narrow with the sides. The hoops start at x -142, -134 and -126, each ending at
 * the mirrored x; the staves stand 42 apart at the top and 34 at the bottom, so the outer one runs
 * from -126 to -102. The rim covers y 18 to 42 and hides the stave tops at y 36, so it has to come
 * last.
 */
const basket = (colour: string, shade: string) =>
  shape('M-156 30 H156 L124 126 C122 132 116 134 110 134 H-110 C-116 134 -122 132 -124 126Z', colour)
  + times(3, index => line(`M${-142 + index * 8} ${58 + index * 24} H${142 - index * 8}`, shade, 6))
  + times(7, index => line(`M${-126 + index * 42} 36 L${-102 + index * 34} 130`, shade, 5)) + box(-166, 18, 332, 24, shade, 12)

const tomato = disc(0, 0, 46, '#e2483b') + faded(0.4, oval(-16, -16, 12, 8, '#fff')) + scatter(leaf, [[0, -38, 80], [0, -38, -80], [0, -38, 30]], 0.4)
/**
 * The leaves come first so that the root covers the point where they meet.
 */
const carrot = scatter(leaf, [[0, -60, -24], [0, -60], [0, -60, 24]], 0.7)
  + shape('M-24 -56 C-16 -72 16 -72 24 -56 L6 64 Q0 74 -6 64Z', '#f28a30') + line('M-16 -30 h18 M-2 -4 h14', '#d36d19', 5)
/**
 * The lighter oval is smaller and shifted by -1, -1, which leaves a dark edge 4 wide at the right
 * and bottom but only 2 at the left and top.
 */
const egg = oval(0, 0, 31, 39, '#cf9a68') + oval(-1, -1, 28, 36, '#f2c79a') + faded(0.6, oval(-10, -14, 8, 11, '#fff'))
/**
 * Grain pairs sit at y -10, -27, -44 and -61, below the stem's tip at -74. Each grain is drawn
 * above its own origin, so turning it by 48 either way fans it out from the stem.
 */
const ear = line('M0 0 V-74', '#fff3c4', 6)
  + times(4, index => scatter(oval(0, -12, 7, 13, '#fff3c4'), [[0, -10 - index * 17, -48], [0, -10 - index * 17, 48]]))

/**
 * The origin is the middle of the bottom edge, so a book of whatever height stands on a shelf when
 * placed at the shelf's y. The upper band follows the height, while the lower one stays 30 above
 * the foot.
 */
const book = (colour: string, width: number, height: number) =>
  box(-width / 2, -height, width, height, colour, 5) + box(-width / 2 + 6, -height + 16, width - 12, 7, '#ffffffa0', 3)
  + box(-width / 2 + 6, -30, width - 12, 7, '#ffffffa0', 3)

/**
 * Each drawing is centred on x 0 and has its foot near y 134, where `index.ts` lays the shadow; a
 * drawing that ends higher would seem to float. The keys become part of the picture names, and the
 * name pattern there accepts only lower-case letters in them.
 */
export const goods: Record<string, Drawing> = {
  // The faded piece in the deep colour shades the right side, as on many goods below, so the light
  // seems to come from the left. The pattern goes on after it and stays clear of the shade's edge
  // colours by using `look.light`.
  dress: (look, variant) => hanger + line('M-52 -104 L0 -124 L52 -104', '#7b6656', 7)
    + shape('M-46 -112 C-28 -84 28 -84 46 -112 L66 -100 C52 -62 50 -44 54 -16 H-54 C-50 -44 -52 -62 -66 -100Z', look.main)
    + shape('M-54 -18 H54 L118 118 C60 140 -60 140 -118 118Z', look.main)
    + faded(0.45, shape('M54 -16 L118 118 C90 130 58 134 34 134 L22 -16Z', look.deep)) + box(-56, -26, 112, 18, look.accent, 8)
    + pick([
      scatter(disc(0, 0, 7, look.light), [[-60, 60], [-20, 34], [24, 62], [66, 92], [-76, 104], [-24, 102], [30, 16], [-26, -56], [22, -62]]),
      line('M-92 76 C-40 98 40 98 92 76 M-106 104 C-44 126 44 126 106 104', look.light, 7),
    ], variant),

  // Nothing clips the stripes: they span x -76 to 76 because the body does, and start at y -14,
  // 20, 54 and 88, the last ending at 101 above the hem at 126. A change to the body's width needs
  // the same change here.
  shirt: (look, variant) => hanger
    + shape('M-50 -116 C-24 -96 24 -96 50 -116 L134 -74 L108 -6 L76 -20 V126 H-76 V-20 L-108 -6 L-134 -74Z', look.main)
    + faded(0.45, shape('M50 -116 L134 -74 L108 -6 L76 -20 V126 H36 V-60Z', look.deep)) + line('M-50 -116 C-24 -92 24 -92 50 -116', look.light, 9)
    + pick([
      times(4, index => box(-76, -14 + index * 34, 152, 13, look.light)),
      box(-46, -22, 92, 58, look.light, 12) + disc(0, 6, 18, look.accent),
    ], variant),

  // One shoe is drawn and placed twice; the second spot is lower and painted later, so it stands
  // in front. The laces start at -32 -30, -12 -18 and 8 -6, following the slope of the upper.
  shoes: look => scatter(
    shape('M-96 -42 C-76 -26 -54 -30 -44 -46 L8 -14 C28 0 88 0 96 34 V46 H-100 C-104 16 -104 -18 -96 -42Z', look.main)
    + shape('M-102 42 H98 V54 C98 64 92 66 84 66 H-88 C-98 66 -102 62 -102 54Z', look.light)
    + shape('M54 6 C80 10 94 20 96 42 H46 C42 26 46 14 54 6Z', look.deep)
    + times(3, index => line(`M${-32 + index * 20} ${-30 + index * 12} l-15 19`, look.light, 7))
    + line('M-92 6 C-60 20 -40 8 -26 22', look.accent, 9),
    [[-26, -30, -4], [28, 66]], 1.08),

  // The handle goes behind the bag, and the two short straps go over its front. In the third
  // pattern a disc in the bag's own colour covers part of the accent disc and leaves a crescent,
  // so that colour must match the cloth beneath it.
  bag: (look, variant) => line('M-54 -40 C-54 -142 54 -142 54 -40', look.deep, 14)
    + shape('M-116 -48 H116 L130 122 C130 130 126 134 118 134 H-118 C-126 134 -130 130 -130 122Z', look.main)
    + faded(0.4, shape('M70 -48 H116 L130 122 C130 130 126 134 118 134 H84Z', look.deep)) + line('M-54 -40 V0 M54 -40 V0', look.light, 14)
    + pick([
      at(0, 100, sprig, 1.3),
      at(0, 62, bloom(look.light, look.accent), 1.2),
      disc(0, 60, 42, look.accent) + disc(16, 50, 36, look.main),
    ], variant),

  // The books stand at y 118, the top edge of the shelf. The leaning one is set at 116, because
  // its turn of 12 degrees about the foot lowers the right corner by about 4.
  books: (look, variant) => box(-170, 118, 340, 16, '#a8703f', 6)
    + at(-112, 118, book(look.main, 44, 196)) + at(-66, 118, book(look.accent, 40, 168))
    + at(-22, 118, book('#e9b44c', 42, 184)) + at(24, 118, book('#5a7fa8', 42, 156))
    + at(72, 116, book(pick([look.deep, '#6aa06b'], variant), 40, 180), 1, 12)
    + box(116, 64, 52, 54, look.light, 8) + at(142, 68, sprig, 0.8),

  notebook: look => {
    // The deep box reaches 8 further right and down than the main one, which shows as the back
    // cover. The six rings lie at y -94 to 96 and cross the left edge at x -98, so they come last.
    const cover = box(-98, -118, 190, 244, look.deep, 14) + box(-98, -122, 182, 240, look.main, 14) + box(-66, -78, 118, 74, look.light, 8)
      + line('M-46 -54 H32 M-46 -30 H8', look.main, 8) + times(6, index => line(`M-108 ${-94 + index * 38} h24`, '#e9e4da', 9))
    // The point is built in layers: the accent body runs to the tip, the wood covers it from y 86
    // and the dark lead from y 108. The lead is 5 wide on each side there because the taper from
    // 13 has shrunk to about that.
    const pencil = shape('M-13 -110 H13 V86 L0 122 L-13 86Z', look.accent) + shape('M-13 86 H13 L0 122Z', '#f6dcb4')
      + shape('M-5 108 H5 L0 122Z', '#33343f') + box(-13, -124, 26, 24, '#f3a6a0', 7)
    // Both parts are drawn around their own origin so that each can lean its own way, -5 and 12
    // degrees.
    return at(-14, 0, cover, 1, -5) + at(110, 0, pencil, 1, 12)
  },

  bouquet: (look, variant) => {
    // The flower colours depend on the variant alone; the look colours only the wrapping and the
    // ribbon.
    const [first, second] = pick([['#ef6f7f', '#fff1f0'], ['#f5c13f', '#fff8dc'], ['#b388dd', '#f5e9ff'], ['#fff5ee', '#ef8f9c']], variant)
    // Leaves, wrapping, large blooms, small blooms and ribbon go from back to front. The lowest
    // blooms overlap the paper's upper edge, so they must follow it.
    return scatter(darkLeaf, [[-86, -4, -58], [86, -4, 58], [-52, -60, -28], [52, -60, 28], [0, -78]], 1.15)
      + shape('M-118 -18 C-60 10 60 10 118 -18 L34 112 L52 136 H-52 L-34 112Z', look.light) + shape('M118 -18 L34 112 L52 136 H6 L0 30Z', look.main)
      + faded(0.25, shape('M118 -18 L34 112 L52 136 H30 L16 60Z', look.deep))
      + scatter(bloom(first, '#f4b63f'), [[-72, -30], [2, -92], [74, -32], [-4, -26, 20]], 1.1)
      + scatter(bloom(second, '#f4b63f'), [[-42, -74, 10], [48, -78, 30], [-40, 8], [38, 8, 14]], 0.85)
      + line('M-38 100 C-12 112 12 112 38 100', look.accent, 13) + shape('M0 106 C-30 84 -44 108 -34 124 Z M0 106 C30 84 44 108 34 124Z', look.accent)
  },

  // Only the pile changes with the variant. The basket is painted after it and hides the lower
  // part of the front fruit, which makes the fruit seem to lie inside; the label then goes on the
  // basket.
  fruit: (look, variant) => pick([
    scatter(orange, [[-92, 0], [92, 0]]) + at(0, -52, pear, 1.1) + scatter(apple, [[-44, -18], [44, -18]], 1.1),
    scatter(orange, [[-104, 0], [-34, -14], [36, -14], [106, 0], [-68, -62], [2, -76], [72, -62]], 1.02),
    at(-84, -26, grapes, 1.1) + at(88, -12, pear, 1.1) + scatter(apple, [[10, -14]], 1.3) + at(48, -74, orange, 0.9),
    scatter(apple, [[-100, 0], [-34, -10], [34, -10], [102, 0], [-66, -58], [0, -70], [68, -58]], 1.05),
  ], variant) + basket('#d9a45c', '#b37c38') + box(-44, 70, 88, 40, look.light, 7) + line('M-24 84 h48 M-24 97 h28', look.main, 6),

  vegetables: look => scatter(leaf, [[-98, 30, -30], [-98, 30], [-98, 30, 30], [-74, 30, 14]], 1.6)
    + at(0, -28, tomato) + scatter(carrot, [[76, 12, 20], [118, 22, 34]])
    + basket('#8c6b4a', '#6d5036') + box(-50, 66, 100, 44, look.light, 7) + line('M-28 82 h56 M-28 96 h32', look.main, 6),

  // The three eggs of the back row are listed before the four of the front row, so the front ones
  // overlap them.
  eggs: look => scatter(egg, [[-68, -40, -6], [0, -48], [66, -40, 6], [-100, 6, -8], [-36, 0], [32, 0], [98, 6, 8]], 1.12)
    + basket('#d9b273', '#b98b45') + at(0, 74, disc(0, 0, 24, look.main) + line('M-9 0 l7 8 l12 -15', '#fff', 6)),

  bear: (look, variant) => {
    // The variant sets the fur, and the look reaches only the bow and its knot, so one bear can
    // appear with differently coloured bows.
    const [fur, dark] = pick([['#c98a55', '#a56b3b'], ['#e3c09a', '#c49b70'], ['#b9a4c9', '#957fa8']], variant)
    // The order is feet, body, arms, ears, head, face, bow. The head hides the lower part of the
    // ears and ends at y 20, and the bow at about y 16 covers the place where it meets the body.
    return oval(-64, 104, 38, 30, fur) + oval(64, 104, 38, 30, fur) + oval(-64, 108, 22, 18, '#f7e3cb') + oval(64, 108, 22, 18, '#f7e3cb')
      + oval(0, 64, 76, 70, fur) + oval(0, 74, 44, 46, '#f7e3cb') + at(-74, 34, oval(0, 0, 24, 42, dark), 1, 34)
      + at(74, 34, oval(0, 0, 24, 42, dark), 1, -34)
      + disc(-58, -106, 30, fur) + disc(58, -106, 30, fur) + disc(-58, -106, 16, '#f7e3cb') + disc(58, -106, 16, '#f7e3cb')
      + oval(0, -54, 84, 74, fur) + oval(0, -30, 38, 28, '#f7e3cb')
      + disc(-32, -62, 8, '#3a2a24') + disc(32, -62, 8, '#3a2a24') + oval(0, -42, 12, 8, '#3a2a24')
      + line('M0 -34 V-24 M-14 -20 q14 10 28 0', '#3a2a24', 5)
      + shape('M0 16 C-44 -6 -50 40 0 22 C50 40 44 -6 0 16Z', look.main) + disc(0, 18, 10, look.deep)
  },

  // The milk is painted over the half-clear glass and kept 8 inside it at the sides and bottom,
  // which leaves a visible wall. The marks at y 4, 32, 60 and 88 all fall within the milk, whose
  // top is at y -14.
  babybottle: look => shape('M-22 -126 C-22 -150 22 -150 22 -126 L34 -104 H-34Z', '#f4c8a0') + box(-58, -108, 116, 32, look.main, 10)
    + box(-66, -74, 132, 208, '#ffffffd8', 34)
    + shape('M-58 -14 H58 V98 C58 118 48 126 32 126 H-32 C-48 126 -58 118 -58 98Z', '#fff5df')
    + times(4, index => line(`M26 ${4 + index * 28} h22`, look.accent, 6))
    + at(-16, 54, shape('M0 22 C-34 -2 -18 -26 0 -10 C18 -26 34 -2 0 22Z', look.main)),

  // The label's edges bend like the tin's foot: control points 30 lower pull the middle of a curve
  // down by three quarters of that, 22.5. Keep these depths equal or the label no longer seems to
  // wrap round.
  tin: (look, variant) => oval(0, 116, 104, 24, look.deep) + shape('M-104 -80 V116 C-96 146 96 146 104 116 V-80Z', look.main)
    + faded(0.4, shape('M104 -80 V116 C98 132 70 138 44 139 V-60Z', look.deep))
    + oval(0, -80, 110, 28, '#e8e3d8') + oval(0, -90, 110, 28, '#ffffff') + oval(0, -91, 92, 21, '#e8e3d8')
    + shape('M-104 -24 C-90 6 90 6 104 -24 V74 C90 104 -90 104 -104 74Z', look.light)
    + pick([at(0, 88, sprig, 1.05), at(0, 46, heart, 1.1)], variant),

  // The three faces share their corners: 18 54 occurs in all of them, and -150 -8 and 150 -8 in
  // two each. Move a corner in every face that has it, or a gap opens.
  teabrick: look => shape('M-150 -8 L-20 -62 L150 -8 L18 54Z', '#7c5a3c') + shape('M-150 -8 L18 54 V124 L-150 52Z', '#5f432b')
    + shape('M150 -8 L18 54 V124 L150 54Z', '#4a3320') + shape('M-66 -42 L76 14 V92 L34 110 V46 L-110 -24Z', look.main)
    + at(-2, -4, oval(0, 0, 38, 17, look.light) + oval(0, 0, 25, 10, look.accent))
    + scatter(line('M-8 0 q8 -6 16 0', '#a27c55', 5), [[-88, 0, 20], [66, -22, 10], [94, -8, 30], [30, -36, 10], [110, 40, -60], [-70, 50, 30]])
    + scatter(leaf, [[-130, 120, -76], [-104, 128, -50]], 0.75),

  // Spout and handle come first so that the body covers their ends. In the steam, `t` mirrors the
  // previous control point, so the second half bends the other way and makes an S.
  teapot: look => line('M-88 10 C-132 4 -128 -50 -160 -62', look.main, 28) + line('M92 -34 C156 -40 150 62 84 62', look.deep, 18)
    + faded(0.8, line('M-156 -84 q-14 -14 0 -28 t0 -28', '#fff', 8))
    + shape('M-106 28 C-106 -46 -60 -70 0 -70 C60 -70 106 -46 106 28 C106 88 62 114 0 114 C-62 114 -106 88 -106 28Z', look.main)
    + faded(0.45, shape('M36 -66 C80 -56 106 -30 106 28 C106 88 62 114 0 114 C54 90 74 0 36 -66Z', look.deep))
    + oval(0, -66, 58, 14, look.deep) + shape('M-54 -68 C-40 -98 40 -98 54 -68Z', look.main) + disc(0, -100, 14, look.accent)
    + at(-10, 70, leaf, 1.1, -16) + box(-56, 108, 112, 16, look.deep, 8),

  // The filling stays 10 inside the glass at the sides and starts 32 below its top, which leaves
  // an empty space under the lid. Its colour comes from the variant, and the flower's colours are
  // fixed.
  jar: (look, variant) => box(-84, -118, 168, 40, look.main, 10)
    + line('M-64 -104 V-92 M-32 -104 V-92 M0 -104 V-92 M32 -104 V-92 M64 -104 V-92', look.deep, 6) + box(-102, -82, 204, 216, '#ffffffb8', 34)
    + box(-92, -50, 184, 176, pick(['#f2a93a', '#b5482f', '#c98f3f'], variant), 26)
    + scatter(disc(0, 0, 7, '#ffe199'), [[-66, -30], [-20, -36], [40, -28], [70, -14], [-74, 100], [-30, 108], [30, 104], [70, 98]])
    + box(-72, -8, 144, 88, look.light, 10) + at(0, 36, bloom('#f7b733', '#d9822b'), 0.8) + line('M-54 10 h108 M-54 62 h108', look.main, 4),

  // The ear is pale, so it needs the disc in the main colour behind it. The variant changes only
  // its size: from y 74 it rises to about y 4 at 0.95 and y 15 at 0.8.
  sack: (look, variant) => shape('M-104 -84 C-70 -60 70 -60 104 -84 C126 -10 130 74 112 124 C60 140 -60 140 -112 124 C-130 74 -126 -10 -104 -84Z', '#f0dfbd')
    + faded(0.5, shape('M104 -84 C126 -10 130 74 112 124 C92 131 66 135 44 136 C74 60 74 -20 60 -68Z', '#cdb587'))
    + shape('M-96 -92 C-60 -122 -30 -96 0 -112 C30 -96 60 -122 96 -92 C60 -66 -60 -66 -96 -92Z', '#dcc596')
    + line('M-98 -82 C-50 -60 50 -60 98 -82', look.accent, 9) + disc(0, 34, 58, look.main) + at(0, 74, ear, pick([0.95, 0.8], variant)),

  // The bottle and the lower bar both end at y 134, and the upper bar ends at y 60, exactly where
  // the lower one starts.
  soap: look => scatter(bubble, [[-136, -60], [-112, -104], [134, -84]])
    + box(-112, -54, 100, 188, look.main, 22) + box(-84, -84, 44, 34, look.deep, 6) + line('M-62 -84 V-112 H-104', look.deep, 14)
    + box(-98, 0, 72, 78, look.light, 10) + at(-62, 68, leaf, 0.8)
    + box(12, 60, 132, 74, look.accent, 22) + faded(0.4, box(28, 72, 70, 12, '#fff', 6))
    + box(24, 8, 108, 52, look.light, 16) + line('M40 26 h76 M40 42 h76', look.main, 6),

  // The band's ends at y 40 lie inside the cups, which are painted later and hide them.
  headphones: look => line('M-104 40 C-120 -150 120 -150 104 40', look.main, 24) + line('M-84 -40 C-60 -108 60 -108 84 -40', look.light, 8)
    + box(-134, 12, 58, 112, look.deep, 26) + box(76, 12, 58, 112, look.deep, 26) + box(-96, 20, 34, 96, '#2b2f42', 16)
    + box(62, 20, 34, 96, '#2b2f42', 16),

  lamp: look => {
    // The shade is drawn upright around its own origin, so that it can be tilted as one piece
    // below.
    const shade = shape('M-62 34 C-62 -34 62 -34 62 34Z', look.main) + oval(0, 34, 62, 12, '#fff3b8') + box(-12, -34, 24, 18, look.deep, 6)
    // The beam is written in the lamp's coordinates and does not turn with the shade; a new tilt
    // needs new beam corners. The accent disc covers the bend of the arm at 52 -10.
    return faded(0.5, shape('M-30 -40 L-150 130 H80 L54 -22Z', '#fff3b8'))
      + line('M96 122 L52 -10 L110 -92 L40 -100', '#6b6f82', 13) + disc(52, -10, 13, look.accent)
      + at(24, -74, shade, 1, 16) + oval(96, 124, 62, 13, look.deep)
  },

  // The leaves fan out from points at y 26 to 34, which the pot and its rim, painted later, cover.
  // The variant enlarges only the dark leaves at the back.
  plant: (look, variant) => scatter(darkLeaf, [[0, 34, -80], [0, 34, 80], [0, 28, -24], [0, 28, 24]], pick([2.2, 2.5], variant))
    + scatter(leaf, [[0, 34, -64], [0, 34, 64], [0, 30, -36], [0, 30, 36], [0, 26, -12], [0, 26, 14]], 1.9)
    + shape('M-78 26 H78 L58 122 C56 130 50 134 42 134 H-42 C-50 134 -56 130 -58 122Z', look.main)
    + faded(0.45, shape('M78 26 L58 122 C56 130 50 134 42 134 H12 L30 26Z', look.deep)) + box(-88, 14, 176, 28, look.light, 9),

  bicycle: look => {
    // The slanted spokes end at 37 because 37 times the root of 2 is about 52, the length of the
    // straight ones. The light disc leaves a tyre 12 wide.
    const wheel = disc(0, 0, 66, '#3a4054') + disc(0, 0, 54, look.light) + line('M0 -52 V52 M-52 0 H52 M-37 -37 L37 37 M-37 37 L37 -37', '#b7b9c4', 3)
    // The frame's path repeats the wheel centres, -104 66 and 104 66, and the pedal disc's centre,
    // 4 66, so moving one of these means editing the path too.
    return scatter(wheel, [[-104, 66], [104, 66]])
      + line('M-104 66 L-40 -30 H62 L4 66 H-104 M-40 -30 L4 66 M62 -30 L104 66 M62 -30 L50 -74 H88 M-40 -30 L-50 -60', look.main, 13)
      + box(-86, -76, 66, 18, '#3a4054', 9) + disc(4, 66, 17, look.accent) + line('M88 -74 q18 0 14 16', '#3a4054', 11)
  },

  // Back, cushions, seat and arms are layered from far to near. The loose cushion is centred on
  // its own origin, so it leans about its middle.
  sofa: look => box(-150, -66, 300, 130, look.deep, 34) + box(-132, -50, 128, 96, look.main, 22) + box(4, -50, 128, 96, look.main, 22)
    + box(-128, 38, 256, 54, look.light, 16) + box(-174, -6, 54, 112, look.main, 26) + box(120, -6, 54, 112, look.main, 26)
    + box(-130, 84, 260, 26, look.deep, 8) + line('M-132 112 V130 M132 112 V130', '#7a5233', 13)
    + at(-78, 12, box(-28, -28, 56, 56, look.accent, 12), 1, 14),

  // The blades are one shape turned to 20, 140 and 260, a third of a circle apart, and the hub
  // covers where they meet. The rings, with radii 42, 64 and 86, go over the blades as a guard and
  // stay within the light disc of 94.
  fan: look => oval(0, 124, 76, 14, look.deep) + line('M0 40 V116', look.deep, 18) + disc(0, -36, 104, look.deep) + disc(0, -36, 94, look.light)
    + scatter(shape('M0 0 C-44 -14 -44 -74 -4 -82 C24 -70 22 -30 0 0Z', look.main), [[0, -36, 20], [0, -36, 140], [0, -36, 260]])
    + disc(0, -36, 18, look.accent) + times(3, index => ring(0, -36, 42 + index * 22, '#ffffff90', 4)),
}
