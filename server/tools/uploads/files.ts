/** The files themselves, under names that the backend gives. */
import { createHash, randomUUID } from 'node:crypto'
import { createReadStream, rmSync } from 'node:fs'
import { mkdir, readFile, stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { ReadableStream as WebStream } from 'node:stream/web'
import { refuse } from '../../core/call'
import { logFault } from '../../core/faults'

/** How each kind of picture begins, and where it tells its size: neither its name nor what the phone says of it can be relied on. */
const kinds: Record<string, { type: string; beginning?: RegExp; size?: RegExp }> = {
  jpg: { type: 'image/jpeg', beginning: /^\xff\xd8\xff/, size: /\xff[\xc0-\xcf]\0.\x08(..)(..)/gs },
  png: { type: 'image/png', beginning: /^\x89PNG\r\n\x1a\n/, size: /^.{12}IHDR(....)(....)/gs },
  // Phones sent these until 2026.
  webp: { type: 'image/webp' },
  gif: { type: 'image/gif' },
}
/** Phones send 4096 × 4096 at most. A file of some kilobytes may claim to be far more, and whoever saw it would need as much memory. */
const MOST_PIXELS = 17e6
/** Of the photo and the previews that it brings. */
const MOST_SIZES = 100

function extensionOf(body: Uint8Array): string {
  const file = Buffer.from(body.buffer).toString('latin1')
  const extension = Object.keys(kinds).find(extension => kinds[extension].beginning?.test(file)) ?? refuse('这不是可以识别的图片，请换成JPG或PNG图片')
  const numberIn = (bytes: string) => Buffer.from(bytes, 'latin1').readUIntBE(0, bytes.length)
  let sizes = 0
  for (const [, one, other] of file.matchAll(kinds[extension].size!)) {
    if (++sizes > MOST_SIZES || numberIn(one) * numberIn(other) > MOST_PIXELS) refuse('图片太大，请换一张小一些的')
  }
  return extension
}

const typeOf = (name: string): string | undefined => /^[0-9a-f-]+\.\w+$/.test(name) ? kinds[name.split('.')[1]]?.type : undefined

/** Opened by the first who reads: some only ask whether it is there, or have left. */
async function* piecesOf(path: string) {
  yield* createReadStream(path)
}

interface StoredFile { type: string; body: Uint8Array<ArrayBuffer> }

declare module '../../core/call' {
  interface Backend {
    uploads: Uploads
    /** Photos that only few may see. */
    documents: Uploads
  }
}

export class Uploads {
  /** Without a folder they last as long as the process. */
  #held = new Map<string, StoredFile>()
  constructor(private readonly folder?: string) {}

  /**
   * Keeps a picture and gives the path under which it can be read. The same picture from the same owner has the same path:
   * so a post that they send again, since its answer got lost, is still the same post.
   */
  async keep(file: File, owner: string = randomUUID()): Promise<string> {
    const body = new Uint8Array(await file.arrayBuffer())
    const extension = extensionOf(body)
    const name = `${createHash('sha256').update(owner).update(body).digest('hex').slice(0, 36)}.${extension}`
    if (this.folder) {
      await mkdir(this.folder, { recursive: true })
      const file = join(this.folder, name)
      const kept = await stat(file).catch(() => undefined)
      // One that is whole may stand in a post, and somebody looks at it now.
      if (kept?.size !== body.length) await writeFile(file, body, { flush: true })
    } else {
      this.#held.set(name, { type: kinds[extension].type, body })
    }
    return `/media/uploads/${name}`
  }

  async read(name: string): Promise<StoredFile | undefined> {
    const type = typeOf(name)
    if (!type) return undefined
    if (!this.folder) return this.#held.get(name)
    const body = await readFile(join(this.folder, name)).catch(() => undefined)
    return body && { type, body: new Uint8Array(body) }
  }

  /** For whoever looks at it: however slowly they read, little of it is in memory. */
  async stream(name: string): Promise<{ type: string; body: ReadableStream | Uint8Array<ArrayBuffer> } | undefined> {
    const type = typeOf(name)
    if (!type || !this.folder) return this.read(name)
    const path = join(this.folder, name)
    return await stat(path).catch(() => undefined) && { type, body: WebStream.from(piecesOf(path)) as ReadableStream }
  }

  /** Whether it is gone: one that can't be removed, such as a file that root has copied there, is told in the log and ends nothing. */
  remove(name: string): boolean {
    this.#held.delete(name)
    try {
      if (this.folder) rmSync(join(this.folder, name), { force: true })
      return true
    } catch (error) {
      logFault('A file stays that should be gone:', error)
      return false
    }
  }
}
