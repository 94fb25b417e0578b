import { reactive, ref } from 'vue'
import type { IdentityKind } from '@/types/identity'
import { uploadWechatPayMedia } from '@/utils/api'
import { logger } from '@/utils/log'
import { failureText } from '@/utils/reply'
import { ui } from '@/utils/ui'

export type Paper = 'store_entrance' | 'indoor_pic' | 'idcard_front' | 'idcard_back' | 'business_license' | 'contact_id_doc_front' | 'contact_id_doc_back'

const log = logger('pages/partner/onboarding')

/**
 * The photos of an application: some are sent when they are taken, the others with the application. What was sent, or is on record, isn't sent again;
 * a new photo takes the place of both at once.
 */
export function usePapers(as?: IdentityKind) {
  const photos = reactive<Partial<Record<Paper, string>>>({})
  const media = ref<Partial<Record<Paper, string>>>({})
  /** On their way, by their photos. */
  const sending = new Map<string, Promise<string>>()

  const has = (paper: string) => Boolean(photos[paper as Paper] || media.value[paper as Paper])

  function place(paper: Paper, photo: string) {
    photos[paper] = photo
    media.value[paper] = undefined
  }

  /** What is on record, where nothing was photographed here. */
  function know(onRecord: Partial<Record<Paper, string>>) {
    for (const paper of Object.keys(onRecord) as Paper[]) if (!photos[paper]) media.value[paper] = onRecord[paper]
  }

  async function upload(paper: Paper, photo: string): Promise<string> {
    const { media_id } = await uploadWechatPayMedia(photo, paper, as)
    // Another photo may stand there by now.
    if (photos[paper] === photo) media.value[paper] = media_id
    return media_id
  }

  /** Gives nothing when it failed, which was told. */
  async function send(paper: Paper): Promise<string | undefined> {
    const photo = photos[paper]
    if (media.value[paper] || !photo) return media.value[paper]
    const sent = sending.get(photo) ?? upload(paper, photo).finally(() => sending.delete(photo))
    sending.set(photo, sent)
    try {
      return await sent
    } catch (error) {
      log.error('上传失败:', error)
      ui.showToast(`上传失败: ${failureText(error, '网络错误')}`, { icon: 'error' })
    }
  }

  async function sendNow(paper: Paper, done: string) {
    if (await send(paper)) ui.showToast(done, { icon: 'success' })
  }

  /** One after the other; `needed` ones that don't get there stop the application. */
  async function sendAll(needed: Partial<Record<Paper, string>>, others: Paper[] = []): Promise<Record<string, string>> {
    const ids: Record<string, string> = {}
    for (const paper of [...Object.keys(needed), ...others] as Paper[]) {
      const id = await send(paper)
      if (id) ids[paper] = id
      else if (needed[paper]) throw `${needed[paper]}上传失败`
    }
    return ids
  }
  return { photos, media, has, know, place, sendNow, sendAll }
}
export type Papers = ReturnType<typeof usePapers>
