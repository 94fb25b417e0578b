import { apiEndpoints } from '@/shared/endpoints'
import { furtherEndpoints } from '@/shared/further-endpoints'
import type { DataOf } from '@/types/call'
import { apiGet } from '@/utils/api'
import { logger } from '@/utils/log'
import { type Pen, posterPicture } from '@/utils/poster'
import { succeeded } from '@/utils/reply'
import { drawPoster, POSTER_HEIGHT, type PosterPictures, usualConfig } from './draw-poster'

export type Inviter = Partial<DataOf<'GET /api/invite/info'>>

/** Fetches what the poster needs while the page opens, so that it is drawn at once when it is asked for. */
export function usePoster() {
  let inviter: Inviter = {}
  let config = usualConfig
  const pictures: PosterPictures = {}
  let arriving: Promise<void> | undefined

  function fetchPictures(of: Inviter) {
    inviter = of
    return arriving = fetchAll()
  }

  async function fetchAll() {
    const reply = await apiGet(apiEndpoints.invitePoster).catch(() => undefined)
    if (!reply || !succeeded(reply) || !reply.data) return logger('pages/my/invite').warn('[海报] 加载海报配置失败')
    config = { ...usualConfig, ...reply.data }
    await Promise.all([
      posterPicture(config.bgImage).then(picture => { pictures.background = picture }),
      posterPicture(inviter.avatar).then(picture => { pictures.avatar = picture }),
      config.showQRCode && inviter.invite_code ? fetchCode(inviter.invite_code).then(picture => { pictures.qrCode = picture }) : undefined,
    ])
  }

  /** Nobody could follow a poster without its code, so it is worth a wait and a second try. */
  async function prepare() {
    await arriving
    if (config.showQRCode && !pictures.qrCode) await fetchAll()
    return { height: POSTER_HEIGHT, draw: (pen: Pen) => drawPoster(pen, config, { nickname: inviter.nickname, code: inviter.invite_code }, pictures) }
  }
  return { fetchPictures, prepare }
}

async function fetchCode(code: string) {
  const reply = await apiGet(`${furtherEndpoints.inviteQrcode}/${encodeURIComponent(code)}`).catch(() => undefined)
  if (!reply?.data?.url) logger('pages/my/invite').warn('[海报] 二维码加载失败')
  return posterPicture(reply?.data?.url)
}
