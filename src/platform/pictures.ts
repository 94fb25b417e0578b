/** Pictures on the phone: taking them from the album or the camera, and looking at them closely. */
import { exportDrawing, newCanvas } from './canvas'
import { hideLoading, openPanel, showLoading, showToast } from './dialogs'

interface ImageChoice {
  /** At most this many; a camera takes one at a time. */
  count?: number
  /** By default the user may take either. */
  from?: 'album' | 'camera'
  /** As sharp as they are; otherwise they are made small enough to send. */
  fullSize?: boolean
  /** They don't leave the phone, so they are taken as they are. */
  unsent?: boolean
}

/** The phone's own picker lies over the app, and its browser may report the page as hidden. */
let picking = false
export const isPicking = () => picking

/** Counted over the whole picture, so that a panorama keeps its height. */
const MOST_PIXELS = 1600 * 1200
const QUALITY = 0.8
/** More, some phones can't draw, and no town takes. */
const FULL_PIXELS = 4096 * 4096
const FULL_QUALITY = 0.92
/** Screenshots and drawings. A photo tells where it was taken, until it is drawn anew. */
const PLAIN = 'image/png'

/** The local addresses of the chosen pictures, in their order; none when the user gave up. Each lasts until `deleteImage`. */
export async function chooseImages({ count = 9, from, fullSize = false, unsent = false }: ImageChoice = {}): Promise<string[]> {
  const chosen = await pickFiles(count > 1, from)
  // A browser can't limit how many are chosen.
  if (chosen.length > count) showToast({ title: `最多选择${count}张图片` })
  if (unsent) return chosen.slice(0, count).map(keepImage)
  const addresses: string[] = []
  showLoading('图片处理中...')
  // One at a time: each takes much memory while it is drawn.
  for (const file of chosen.slice(0, count)) {
    const picture = await drawAnew(file, fullSize).catch(() => undefined)
    if (picture) addresses.push(keepImage(picture))
    else showToast({ title: '这张图片打不开，请换一张' })
  }
  hideLoading()
  return addresses
}

/** Keeps a picture that the app made, under a local address, until `deleteImage`. */
export const keepImage = (picture: Blob) => URL.createObjectURL(picture)

export const deleteImage = (filePath: string) => URL.revokeObjectURL(filePath)

/** Shows pictures over the whole screen, to swipe and to enlarge, from the one at `start`. */
export const previewImages = (images: string[], start = 0) => openPanel(() => import('./panels/PicturePanel.vue'), { images, start })

function pickFiles(multiple: boolean, from: ImageChoice['from']): Promise<File[]> {
  const input = document.createElement('input')
  Object.assign(input, { type: 'file', accept: 'image/*', multiple, hidden: true })
  if (from === 'camera') input.capture = 'environment'
  // Some browsers forget an input that stands nowhere while its dialog is open.
  document.body.append(input)
  picking = true
  const ended = new AbortController()
  return new Promise(resolve => {
    const done = () => {
      if (ended.signal.aborted) return
      ended.abort()
      input.remove()
      picking = false
      resolve([...input.files ?? []])
    }
    input.addEventListener('change', done)
    input.addEventListener('cancel', done)
    // Before Chromium 113 nobody tells of a dialog that was given up. Whoever taps the page sees none; a photo may still be on its way.
    addEventListener('pointerdown', () => setTimeout(done, 1000), { capture: true, once: true, signal: ended.signal })
    input.click()
  })
}

/** Rejects when the browser can't draw it. */
async function drawAnew(file: File, fullSize: boolean): Promise<Blob> {
  const picture = await createImageBitmap(file)
  const pixels = picture.width * picture.height
  const isPlain = file.type === PLAIN && pixels <= FULL_PIXELS
  if (isPlain && fullSize) {
    picture.close()
    return file
  }
  const scale = Math.min(1, Math.sqrt((fullSize ? FULL_PIXELS : MOST_PIXELS) / pixels))
  const canvas = newCanvas(Math.round(picture.width * scale) || 1, Math.round(picture.height * scale) || 1)
  const pen = canvas.getContext('2d')!
  pen.fillStyle = 'white'
  pen.fillRect(0, 0, canvas.width, canvas.height)
  pen.drawImage(picture, 0, 0, canvas.width, canvas.height)
  picture.close()
  const drawn = await exportDrawing(canvas, 'image/jpeg', fullSize ? FULL_QUALITY : QUALITY)
  // A small screenshot stays as sharp as it was.
  return isPlain && drawn.size >= file.size ? file : drawn
}
