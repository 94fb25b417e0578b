import { usePhotos } from '@/composables/photos'
import { chooseImages, deleteImage, previewImages } from '@/platform/pictures'
import { merchantPost } from '@/utils/api'
import { merchantApi } from '@/utils/api/merchant'
import { logger } from '@/utils/log'
import { mediaUrl } from '@/utils/media'
import { failureText, succeeded } from '@/utils/reply'
import { ui } from '@/utils/ui'
import { numbered, type StorePhoto } from './profile'

export const MOST_PHOTOS = 9
const log = logger('pages/merchant/merchant-seo')

/** The shop's photos. Each change is saved at once, one after the other: an older album must not replace a newer one. */
export function useAlbum(photos: () => StorePhoto[], change: (photos: StorePhoto[]) => void, onSaved: (photos: StorePhoto[]) => void) {
  const send = usePhotos(photo => merchantApi.uploadAiProductFile(photo, 'long'))
  let lastSave = Promise.resolve(true)

  function save(done?: string): Promise<boolean> {
    return lastSave = lastSave.then(async () => {
      const sent = numbered(photos())
      try {
        const reply = await merchantPost('/api/merchant-profile/photos', { photos: sent })
        if (!succeeded(reply)) throw reply
        onSaved(sent)
        ui.showToast(done ?? '相册已保存', { icon: 'success' })
        await merchantPost('/api/merchant-profile/reindex').catch(error => log.error('[SEO画像] 重建索引失败:', error))
        return true
      } catch (cause) {
        log.error('[SEO画像] 保存相册异常:', cause)
        ui.showToast(failureText(cause, '保存失败，请重试'))
        return false
      }
    })
  }

  async function add() {
    const room = MOST_PHOTOS - photos().length
    if (room <= 0) return ui.showToast(`最多${MOST_PHOTOS}张照片`)
    const picked = await chooseImages({ count: room })
    if (!picked.length) return
    let arrived = 0
    for (const photo of picked) {
      ui.showLoading(`上传中 ${arrived}/${picked.length}`)
      const { urls: [url] } = await send([photo])
      deleteImage(photo)
      if (!url) continue
      change([...photos(), { url, caption: '', order: photos().length, isCover: !photos().length }])
      arrived++
    }
    ui.hideLoading()
    const lost = picked.length - arrived
    if (arrived) await save(`已上传${arrived}张${lost ? `，${lost}张未能上传` : ''}`)
    else ui.showToast('上传失败')
  }

  async function editCaption(photo: StorePhoto) {
    const caption = await ui.prompt({ title: '照片描述', value: photo.caption, placeholder: '描述这张照片（如：门店门头、招牌菜）', maxlength: 50 })
    if (caption === undefined) return
    change(photos().map(other => other.url === photo.url ? { ...other, caption } : other))
    void save()
  }

  function setCover({ url }: StorePhoto) {
    change(photos().map(other => ({ ...other, isCover: other.url === url })))
    void save('已设封面')
  }

  async function remove({ url, isCover }: StorePhoto) {
    if (!await ui.confirm({ title: '确认删除', content: '删除后不可恢复，确定删除这张照片？' })) return
    const left = numbered(photos().filter(other => other.url !== url))
    change(isCover ? left.map((photo, index) => ({ ...photo, isCover: !index })) : left)
    void save('已删除')
  }

  /** The same three ways as below the photo, for a finger that rests on it. */
  async function choose(photo: StorePhoto) {
    const index = await ui.choose('照片', ['编辑描述', '设为封面', '删除'])
    if (index !== undefined) await [editCaption, setCover, remove][index](photo)
  }

  const preview = (index: number) => void previewImages(photos().map(({ url }) => mediaUrl(url)), index)
  return { add, editCaption, setCover, remove, choose, preview }
}
