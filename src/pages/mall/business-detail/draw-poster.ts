/** Draws a shop's poster: who invites to it, what its cards offer, and the code that leads there. */
import type { DataOf } from '@/types/call'
import { drawRound, fillGround, type Pen, POSTER_WIDTH, rule, widthOf, write } from '@/utils/poster'

type PosterCard = MerchantPoster['cards'][number]
type MerchantPoster = DataOf<`GET /api/invite/merchant-poster/${string}`>
/** What couldn't be fetched is drawn as an empty place. */
export interface PosterPictures { logo?: CanvasImageSource; avatar?: CanvasImageSource; qrCode?: CanvasImageSource }

const MIDDLE = POSTER_WIDTH / 2
const SIDE = 20
const GAP = 8
const BOX_HEIGHT = 34
const ADDRESS_LINE = 16

const CYAN = '#00F0FF'
const GREEN = '#00FF9D'
const GOLD = '#FFD700'
const WHITE = '#FFFFFF'
const faint = (colour: string, opacity: string) => colour + opacity

const first = (text: string, length: number) => [...text].slice(0, length).join('')
const isLonger = (text: string, length: number) => [...text].length > length
const cut = (text: string, length: number, end = '') => isLonger(text, length) ? first(text, length) + end : text

const shownCards = ({ cards = [] }: MerchantPoster) => cards.slice(0, 4)

export function posterHeight(poster: MerchantPoster): number {
  const addressLines = isLonger(poster.merchant.address ?? '', ADDRESS_LINE) ? 2 : 1
  const rows = Math.ceil(shownCards(poster).length / 2)
  return 395 + 16 * addressLines + (rows && 40 + 40 * rows)
}

/** Each part starts where the one above it ended. */
export function drawPoster(pen: Pen, poster: MerchantPoster, pictures: PosterPictures) {
  const height = posterHeight(poster)
  const cards = shownCards(poster)
  drawGround(pen, height)
  let y = drawShop(pen, 15, poster.merchant, pictures.logo)
  if (cards.length) y = drawCards(pen, y, cards)
  y = drawInviter(pen, y + 5, poster.member, pictures.avatar)
  y = drawCode(pen, y, pictures.qrCode)
  write(pen, cards.length ? '扫码领取会员卡' : '扫码查看详情', y, 10, faint(WHITE, 'B3'))
  write(pen, 'Vorlane，让AI连接你我', y + 18, 9, faint(CYAN, '99'))
  rule(pen, y + 28, SIDE, 2, GREEN)
}

function drawGround(pen: Pen, height: number) {
  fillGround(pen, height, ['#0a0a1f', '#0d1b3e', '#0a1628'])
  rule(pen, 10, SIDE, 2, CYAN)
}

function drawShop(pen: Pen, y: number, { name, address = '' }: MerchantPoster['merchant'], logo?: CanvasImageSource): number {
  drawRound(pen, y + 32, 32, logo, { colour: CYAN, width: 2, empty: faint(CYAN, '33') })
  if (!logo) write(pen, '商户', y + 37, 13, CYAN)
  y += 72
  write(pen, first(name || '商户', 14), y + 14, 17, WHITE)
  y += 22

  write(pen, first(address, ADDRESS_LINE), y + 12, 11, faint(WHITE, '99'))
  if (isLonger(address, ADDRESS_LINE)) {
    write(pen, cut([...address].slice(ADDRESS_LINE).join(''), ADDRESS_LINE, '...'), y + 26, 11, faint(WHITE, '99'))
    y += 16
  }
  y += 24
  rule(pen, y, 25, 0.5, faint(CYAN, '66'))
  return y + 12
}

function drawCards(pen: Pen, y: number, cards: PosterCard[]): number {
  write(pen, '— 会员专享福利 —', y + 12, 12, GOLD)
  y += 22
  const inner = POSTER_WIDTH - 2 * SIDE
  const width = cards.length === 1 ? inner : (inner - GAP) / 2
  cards.forEach((card, index) => {
    const isAlone = index === cards.length - 1 && index % 2 === 0
    const x = isAlone ? MIDDLE - width / 2 : SIDE + index % 2 * (width + GAP)
    const top = y + Math.floor(index / 2) * (BOX_HEIGHT + GAP)
    drawBox(pen, x, top, width)
    if (cards.length === 1) writeWideCard(pen, card, top)
    else writeNarrowCard(pen, card, x, top, width)
  })
  return y + (cards.length > 2 ? 92 : 50)
}

function drawBox(pen: Pen, x: number, y: number, width: number) {
  const fill = pen.createLinearGradient(x, y, x + width, y + BOX_HEIGHT)
  fill.addColorStop(0, faint(CYAN, '1F'))
  fill.addColorStop(1, faint(GREEN, '14'))
  pen.beginPath()
  pen.roundRect(x, y, width, BOX_HEIGHT, 4)
  pen.fillStyle = fill
  pen.fill()
  pen.strokeStyle = faint(CYAN, '66')
  pen.lineWidth = 0.8
  pen.stroke()
}

function writeWideCard(pen: Pen, { name = '', card_type_name = '', selling_point = '' }: PosterCard, top: number) {
  write(pen, name, top + 16, 16, WHITE)
  const kindWidth = widthOf(pen, card_type_name, 10)
  const x = MIDDLE - (kindWidth + 16 + widthOf(pen, selling_point, 10)) / 2
  write(pen, card_type_name, top + 29, 10, GREEN, x, 'left')
  write(pen, '·', top + 29, 10, faint(WHITE, '66'), x + kindWidth + 4, 'left')
  write(pen, selling_point, top + 29, 10, GOLD, x + kindWidth + 16, 'left')
}

function writeNarrowCard(pen: Pen, { name = '', card_type_name = '', selling_point = '' }: PosterCard, x: number, top: number, width: number) {
  const title = first(name, width > 100 ? 8 : 6)
  const benefit = cut(selling_point, width > 200 ? 16 : width > 100 ? 10 : 6, '..')
  // Beside a long name there is no room; the line below has some.
  const isCrowded = widthOf(pen, title, 11) + widthOf(pen, benefit, 10) > width - 24
  write(pen, title, top + 14, 11, WHITE, x + 8, 'left')
  write(pen, card_type_name, top + 27, 9, GREEN, x + 8, 'left')
  write(pen, benefit, top + (isCrowded ? 27 : 20), 10, GOLD, x + width - 8, 'right')
}

function drawInviter(pen: Pen, y: number, { nickname }: MerchantPoster['member'], avatar?: CanvasImageSource): number {
  write(pen, '— 好友推荐 —', y + 10, 11, faint(GREEN, 'B3'))
  y += 18
  drawRound(pen, y + 18, 18, avatar, { colour: GREEN, width: 1, empty: faint(GREEN, '33') })
  y += 42
  write(pen, nickname || '用户', y + 10, 12, WHITE)
  y += 16
  write(pen, '邀你一起来体验', y + 10, 11, faint(WHITE, 'B3'))
  return y + 22
}

function drawCode(pen: Pen, y: number, qrCode?: CanvasImageSource): number {
  const centre = y + 63
  pen.fillStyle = qrCode ? '#FAFAFA' : faint(WHITE, '1A')
  pen.beginPath()
  if (qrCode) pen.roundRect(MIDDLE - 62, centre - 62, 124, 124, 8)
  else pen.rect(MIDDLE - 55, centre - 55, 110, 110)
  pen.fill()
  if (qrCode) pen.drawImage(qrCode, MIDDLE - 55, centre - 55, 110, 110)
  else write(pen, '加载中...', centre + 4, 11, faint(WHITE, '99'))
  return centre + 73
}
