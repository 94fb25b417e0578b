/** Files that the app fetches as a whole, with their progress. */
import { atMost } from './request'

interface DownloadOptions {
  url: string
  /** The total is 1 where the server doesn't tell it. */
  onProgress?: (received: number, total: number) => void
  timeout?: number
  signal?: AbortSignal
}

/** Resolves with whatever the server sent; fails when the connection does, or when it takes too long. */
export async function downloadFile({ url, onProgress, timeout = 120_000, signal }: DownloadOptions): Promise<{ statusCode: number; file: Blob }> {
  const response = await fetch(url, { signal: atMost(timeout, signal) })
  const total = Number(response.headers.get('Content-Length')) || 1
  const reader = response.body?.getReader()
  const pieces: Uint8Array<ArrayBuffer>[] = []
  let received = 0
  for (;;) {
    const piece = await reader?.read()
    if (!piece?.value) break
    pieces.push(piece.value)
    received += piece.value.length
    onProgress?.(received, total)
  }
  return { statusCode: response.status, file: new Blob(pieces) }
}

/** Puts a file among the browser's downloads, where the user can open it. */
export function saveFile(file: Blob, fileName: string) {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = fileName
  link.click()
  // The browser reads the file after the tap.
  setTimeout(() => URL.revokeObjectURL(link.href), 60000)
}

/** The SHA-256 of a file in hexadecimal. Fails where the browser keeps cryptography from an insecure address. */
export async function digestOf(file: Blob): Promise<string> {
  const digest = await crypto.subtle.digest('SHA-256', await file.arrayBuffer())
  return Array.from(new Uint8Array(digest), byte => byte.toString(16).padStart(2, '0')).join('')
}
