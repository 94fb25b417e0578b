/** The town's pictures, drawn here. Their names tell what they show: dish-noodles-2.svg, shop-noodles-2.svg, avatar-7.svg. */
import { food } from './food'
import { goods } from './goods'
import { looks } from './looks'
import { avatar, logo } from './people'
import { shopFront, views } from './places'
import { services } from './services'
import { at, disc, type Drawing, faded, oval, pick, svg } from './shapes'

/**
 * The gradient stays at 0.65 up to 35% of the disc's radius, about 95 of 270, then fades to
 * nothing at the edge, so no outline shows.
 */
const glow = '<radialGradient id="glow"><stop offset="0.35" stop-color="#fff" stop-opacity="0.65"/>'
  + '<stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient>'
  + disc(320, 230, 270, 'url(#glow)')
const shadow = faded(0.16, oval(0, 134, 178, 18, '#1c1a30'))

/**
 * The shadow is scaled together with the drawing, so it stays at its foot: 236 + 134 * 1.15 puts
 * it at about y 390 of 480.
 */
const alone = (draw: Drawing): Drawing => (look, variant) => glow + at(320, 236, shadow + draw(look, variant), 1.15)
const inShop = (draw: Drawing): Drawing => (look, variant) => shopFront(look, variant, draw(look, variant))
const named = (kind: string, drawings: Record<string, Drawing>, placed = (draw: Drawing) => draw) =>
  Object.entries(drawings).map(([subject, draw]) => [`${kind}-${subject}`, placed(draw)] as const)

/**
 * The shop entries merge three records, so a subject found in two of them keeps only the later
 * drawing there.
 */
const pictures = new Map<string, Drawing>([
  ...named('dish', food, alone),
  ...named('item', goods, alone),
  ...named('service', services, alone),
  ...named('shop', { ...food, ...goods, ...services }, inShop),
  ...named('view', views),
])

/** `signs` tells what stands on the logos, by the number of each shop. */
export function drawPicture(name: string, signs: Record<number, string> = {}): string | undefined {
  // `dish-noodles-2.svg` gives `dish-noodles` and `2`. A name that does not match leaves both
  // undefined, finds no picture and ends as undefined.
  const [, what, digits] = /^([a-z]+(?:-[a-z]+)?)-(\d{1,3})\.svg$/.exec(name) ?? []
  const number = Number(digits)
  if (what === 'avatar') return avatar(number)
  if (what === 'logo') return signs[number] && logo(number, signs[number])
  const look = pick(looks, number)
  // The same number chooses the look and serves as the variant, so the two cannot be set apart.
  const content = pictures.get(what)?.(look, number)
  return content && svg(640, 480, look.ground, content)
}
