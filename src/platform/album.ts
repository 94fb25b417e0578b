/** A browser has no way into the phone's album but by its user. */
import { openPanel } from './dialogs'
import { saveFile } from './download'
import { openSheet } from './share'
import { isPhone } from './system'
import { isInWechat } from './wechat'

/**
 * Hands a picture over to the phone: by its own sheet, which offers the album, or in WeChat's browser to look at, where a long press does.
 * Otherwise it goes to the downloads. Nothing when the user gave up.
 */
export async function saveToAlbum(picture: Blob, fileName: string): Promise<'album' | 'shown' | 'downloads' | undefined> {
  if (isInWechat()) {
    await openPanel(() => import('./panels/SavePicturePanel.vue'), { picture: await dataAddress(picture) })
    return 'shown'
  }
  const isShared = isPhone() ? await openSheet({ files: [new File([picture], fileName, { type: picture.type })] }) : undefined
  if (isShared !== undefined) return isShared ? 'album' : undefined
  saveFile(picture, fileName)
  return 'downloads'
}

/** WeChat saves no picture that has only a local address. */
function dataAddress(picture: Blob) {
  const reader = new FileReader()
  return new Promise((resolve, reject) => {
    reader.onload = () => resolve(reader.result)
    reader.onerror = reject
    reader.readAsDataURL(picture)
  })
}
