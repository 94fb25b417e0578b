/** Where a picture lies under the square frame in the middle: its scale, and how far its centre has moved from the frame's. */
export interface Placing { scale: number; x: number; y: number }
interface Size { width: number; height: number }

const MOST_ZOOM = 4

/** The scale at which the shorter side just fills the frame. */
export const coverScale = ({ width, height }: Size, frame: number) => frame / Math.min(width, height)

const within = (value: number, low: number, high: number) => Math.min(high, Math.max(low, value))

/** The nearest placing at which the frame is covered. */
export function placed(picture: Size, frame: number, wanted: Placing): Placing {
  const least = coverScale(picture, frame)
  const scale = within(wanted.scale, least, MOST_ZOOM * least)
  const farX = (picture.width * scale - frame) / 2
  const farY = (picture.height * scale - frame) / 2
  return { scale, x: within(wanted.x, -farX, farX), y: within(wanted.y, -farY, farY) }
}
