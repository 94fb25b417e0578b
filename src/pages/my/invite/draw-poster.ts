/** A resident's invitation to the town. What has not arrived yet is drawn as its empty place. */
import { drawRound, fillGround, type Pen, POSTER_WIDTH, write } from '@/utils/poster'

export const POSTER_HEIGHT = 500

interface PosterConfig {
  bgImage: string
  bgColor: string
  textColor: string
  avatarSize: number
  inviteText: string
  showQRCode: boolean
  qrCodeSize: number
  codeBgColor: string
  codeTextColor: string
  codeFontSize: number
  bottomText: string
}

export const usualConfig: PosterConfig = {
  bgImage: '', bgColor: '#667eea', textColor: '#ffffff', avatarSize: 80, inviteText: '邀请你下载VorlaneAPP',
  showQRCode: true, qrCodeSize: 120, codeBgColor: '#ffffff', codeTextColor: '#667eea', codeFontSize: 36, bottomText: 'Vorlane · 本地生活服务平台',
}

export interface PosterPictures { background?: CanvasImageSource; avatar?: CanvasImageSource; qrCode?: CanvasImageSource }

const MIDDLE = POSTER_WIDTH / 2
const AVATAR = 90
const CODE = 260
const white = (opacity: string) => `#ffffff${opacity}`

export function drawPoster(pen: Pen, config: PosterConfig, { nickname, code }: { nickname?: string; code?: string }, { background, avatar, qrCode }: PosterPictures) {
  const ink = config.textColor || usualConfig.textColor
  const radius = (config.avatarSize || usualConfig.avatarSize) / 2
  const size = config.qrCodeSize || usualConfig.qrCodeSize

  if (background) pen.drawImage(background, 0, 0, POSTER_WIDTH, POSTER_HEIGHT)
  else fillGround(pen, POSTER_HEIGHT, [config.bgColor || usualConfig.bgColor, '#764ba2'])
  write(pen, 'VorlaneAPP', 35, 20, ink)
  drawRound(pen, AVATAR, radius, avatar, { colour: white('80'), width: 2, empty: white('4d') })
  write(pen, nickname || '用户昵称', AVATAR + radius + 22, 16, ink)
  write(pen, config.inviteText || '邀请你使用VorlaneAPP', AVATAR + radius + 45, 13, ink)

  if (config.showQRCode) drawCode(pen, size, qrCode)
  else drawCodeBox(pen, config, code)
  write(pen, config.showQRCode ? '扫码下载APP，自动绑定推广关系' : '扫码下载APP，输入推广码注册', CODE + size / 2 + 35, 12, ink)
  write(pen, config.bottomText || 'Vorlane · 本地生活服务平台', 475, 11, white('b3'))
}

function drawCode(pen: Pen, size: number, qrCode?: CanvasImageSource) {
  const [x, y] = [MIDDLE - size / 2, CODE - size / 2]
  pen.fillStyle = white('')
  pen.fillRect(x - 10, y - 10, size + 20, size + 20)
  if (qrCode) pen.drawImage(qrCode, x, y, size, size)
  else write(pen, '二维码加载中...', CODE + 4, 12, '#999999')
}

function drawCodeBox(pen: Pen, { codeBgColor, codeTextColor, codeFontSize }: PosterConfig, code = '') {
  pen.fillStyle = codeBgColor || usualConfig.codeBgColor
  pen.fillRect(70, 230, 160, 60)
  write(pen, code || '---', 270, codeFontSize || 32, codeTextColor || usualConfig.codeTextColor)
}
