import { onScopeDispose } from 'vue'
import { chooseImages, deleteImage } from '@/platform/pictures'
import { ui } from '@/utils/ui'

const sources = ['camera', 'album'] as const

/** One photo, from the camera or the album as the user wants. It is made small enough to send, and lasts as long as the page. */
export function usePhotoChoice(title = '选择拍照方式', names = ['拍照', '从相册选择']) {
  const taken: string[] = []
  onScopeDispose(() => taken.forEach(deleteImage))

  /** Nothing when the user gave up. */
  return async (): Promise<string | undefined> => {
    const source = await ui.choose(title, names)
    if (source === undefined) return undefined
    const [photo] = await chooseImages({ count: 1, from: sources[source] })
    if (photo) taken.push(photo)
    return photo
  }
}
