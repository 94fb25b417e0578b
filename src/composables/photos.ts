import type { Reply } from '@/types/reply'
import { merchantApi } from '@/utils/api/merchant'
import { logger } from '@/utils/log'
import { isLocal } from '@/utils/media'
import { succeeded } from '@/utils/reply'

interface SentPhotos {
  /** Where the photos went, in their order. */
  urls: string[]
  /** Names those that didn't arrive, as "第2、3张图片未能上传"; empty when all did. */
  lost: string
}

/**
 * Sends the photos of a `PhotoField` one after the other. What was sent before isn't sent again, also after another try;
 * one that can't be sent doesn't hold the others up, and is named.
 *
 *     const sendPhotos = usePhotos()
 *     const { urls, lost } = await sendPhotos(photos.value)
 */
export function usePhotos(send: (photo: string) => Promise<Reply<{ url?: string }>> = photo => merchantApi.uploadImage(photo)) {
  const sent = new Map<string, string>()

  async function sendOne(photo: string): Promise<string | undefined> {
    if (!isLocal(photo)) return photo
    const known = sent.get(photo)
    if (known) return known
    try {
      const reply = await send(photo)
      if (!succeeded(reply) || !reply.data?.url) throw reply
      sent.set(photo, reply.data.url)
      return reply.data.url
    } catch (error) {
      logger('composables/photos').error('图片上传失败:', error)
    }
  }

  return async (photos: string[]): Promise<SentPhotos> => {
    const urls: string[] = []
    const lost: number[] = []
    for (const [index, photo] of photos.entries()) {
      const url = await sendOne(photo)
      if (url) urls.push(url)
      else lost.push(index + 1)
    }
    return { urls, lost: lost.length ? `第${lost.join('、')}张图片未能上传` : '' }
  }
}
