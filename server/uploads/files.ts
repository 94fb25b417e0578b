/** The files themselves, under names that the backend gives. */
import { randomUUID } from 'node:crypto'
import { mkdir, readFile, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { refuse } from '../call'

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
