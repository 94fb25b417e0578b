/** Files that people send: kept in a folder of their own, under names that the backend gives. */
import { randomUUID } from 'node:crypto'
import { mkdir, readFile, rm, writeFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { area, post } from './area'
import { refuse, type Call } from './call'
import type { Upload } from './town'

export const uploads = area({
  uploadImage: post(keepPicture),
  uploadImageDelete: post(takeBack),
}, {
  'POST /api/ai-product/upload-file': call => call.merchant && keepPicture(call),
})

async function keepPicture(call: Call) {
  const owner = call.caller ?? refuse('请先登录', 401)
  const path = await call.backend.uploads.keep(call.file())
  call.store.add('uploads', { path, owner })
  return { url: path }
}

async function takeBack(call: Call) {
  const { caller, store } = call
  const isIt = ({ path, owner }: Upload) => path === call.text('url') && owner.kind === caller?.kind && owner.id === caller.id
  const upload = call.town.uploads.find(isIt) ?? refuse('图片不存在')
  await call.backend.uploads.remove(basename(upload.path))
  store.remove('uploads', isIt)
}

const types: Record<string, string> = {
  'image/jpeg': 'jpg',
  'image/png': 'png',
  'image/webp': 'webp',
  'image/gif': 'gif',
  'audio/wav': 'wav',
  'audio/mpeg': 'mp3',
}
const typeOf = Object.fromEntries(Object.entries(types).map(([type, extension]) => [extension, type]))

export interface StoredFile { type: string; body: Uint8Array<ArrayBuffer> }

export class Uploads {
  /** Without a folder they last as long as the process. */
  #held = new Map<string, StoredFile>()
  constructor(private readonly folder?: string) {}

  /** Keeps a file and gives the path under which it can be read. */
  async keep(file: File, kind: 'image' | 'audio' = 'image'): Promise<string> {
    const extension = types[file.type]
    if (!extension || !file.type.startsWith(kind)) refuse('不支持的文件类型')
    const name = `${randomUUID()}.${extension}`
    const body = new Uint8Array(await file.arrayBuffer())
    if (this.folder) {
      await mkdir(this.folder, { recursive: true })
      await writeFile(join(this.folder, name), body)
    } else {
      this.#held.set(name, { type: file.type, body })
    }
    return `/media/uploads/${name}`
  }

  async read(name: string): Promise<StoredFile | undefined> {
    const type = typeOf[name.split('.')[1]]
    if (!type || !/^[0-9a-f-]+\.\w+$/.test(name)) return undefined
    if (!this.folder) return this.#held.get(name)
    const body = await readFile(join(this.folder, name)).catch(() => undefined)
    return body && { type, body: new Uint8Array(body) }
  }
  async remove(name: string) {
    if (this.folder) await rm(join(this.folder, name), { force: true })
    else this.#held.delete(name)
  }
}
