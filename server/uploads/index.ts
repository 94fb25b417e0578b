/** Files that people send and may take back. */
import { basename } from 'node:path'
import { area, post, waitFor } from '../area'
import { refuse, type Call } from '../call'
import { uploads } from './tables'

/**
 * Both picture uploads share one pair of steps: `keepPicture` stores the file and gives its path,
 * which `notePicture` records under its owner.
 */
export const uploadAnswers = area({
  uploadImage: post(waitFor(keepPicture, notePicture)),
  uploadImageDelete: post(takeBack),
  // An employee's phone sends it with whatever login is at hand.
  aiProductUploadFile: post(waitFor(keepPicture, notePicture)),
})

const ownerOf = (call: Call) => call.caller ?? refuse('请先登录', 401)

export async function keepPicture(call: Call): Promise<string> {
  // Called only for its refusal: without a caller the request ends with 401 before a file is kept.
  ownerOf(call)
  return call.backend.uploads.keep(call.file())
}

export function notePicture(call: Call, path: string) {
  const { kind, id } = ownerOf(call)
  call.store.add(uploads, { path, ownerKind: kind, ownerId: id })
  return { url: path }
}

function takeBack(call: Call) {
  const { store, backend } = call
  const { kind, id } = ownerOf(call)
  // The owner is part of the lookup, so somebody else's path is refused just like one that doesn't
  // exist.
  const upload = store.first(uploads, { path: call.text('url'), ownerKind: kind, ownerId: id }) ?? refuse('图片不存在')
  store.remove(uploads, upload.id)
  // Only the file name goes to the backend: '/a/b.png' becomes 'b.png'. With `void`, nothing waits
  // for the removal.
  store.afterwards(() => void backend.uploads.remove(basename(upload.path)))
}
