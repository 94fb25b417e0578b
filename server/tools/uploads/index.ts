/** Files that people send and may take back. */
import { basename } from 'node:path'
import { area, post, waitFor } from '../../core/area'
import { type Call, refuse } from '../../core/call'
import { documentAddress, keepDocument, noteDocument } from '../../onboarding/applications/documents'
import { removeFiles } from './removal'
import { uploads } from './tables'

declare module '../../core/calls' { interface Areas { upload: typeof uploadAnswers } }
export const uploadAnswers = area({
  uploadImage: post(waitFor(keepUpload, noteUpload)),
  uploadImageDelete: post(takeBack),
  // An employee's phone sends it with whatever login is at hand.
  aiProductUploadFile: post(waitFor(keepPicture, notePicture)),
  aiProductUploadImage: post(waitFor((call: Call<{ image?: File }, 'employee'>) => (call.employee, keepOwn(call, call.file('image'))), notePicture)),
})

const PER_HOUR = 20
const OF_A_LOGIN = 300
const isDocument = (call: Call<{ type?: string }>) => call.text('type') === 'document'
const ownerOf = (call: Call) => call.caller ?? refuse('请先登录', 401)

function keepOwn(call: Pick<Call, 'backend' | 'caller' | 'limitLogin' | 'limitKept'>, file: File) {
  call.limitLogin('pictures', OF_A_LOGIN)
  call.limitKept(file)
  return call.backend.uploads.keep(file, call.caller && `${call.caller.kind} ${call.caller.id}`)
}

/** Who applies for a shop has no login yet. */
function keepUpload(call: Call<{ type?: string }>): Promise<string> {
  if (isDocument(call)) return keepDocument(call)
  call.limitStrangers('pictures', PER_HOUR)
  return keepOwn(call, call.file())
}

function noteUpload(call: Call<{ type?: string }>, name: string) {
  if (isDocument(call)) return { url: documentAddress(call.backend, noteDocument(call, name)) }
  return call.caller ? notePicture(call, name) : { url: name }
}

async function keepPicture(call: Call): Promise<string> {
  ownerOf(call)
  return keepOwn(call, call.file())
}

function notePicture(call: Call, path: string) {
  const { kind, id } = ownerOf(call)
  call.store.add(uploads, { path, ownerKind: kind, ownerId: id })
  return { url: path }
}

function takeBack(call: Call<{ url: string }>) {
  const { store, backend } = call
  const { kind, id } = ownerOf(call)
  const upload = store.first(uploads, { path: call.text('url'), ownerKind: kind, ownerId: id }) ?? refuse('图片不存在')
  store.remove(uploads, upload.id)
  // They may have sent it for something else as well.
  if (!store.has(uploads, { path: upload.path })) removeFiles(backend, 'uploads', [basename(upload.path)])
}
