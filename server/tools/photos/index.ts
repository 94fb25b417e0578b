/** Reads photographed documents, menus, price lists, shelves and packages, in a process of its own. */
import { Refusal } from '../../core/call'
import { inChild } from '../../core/child-process'
import type { DocumentKind } from './documents'
import { isPhoto } from './picture'
import type { Job, Reading } from './reader'

const read = inChild<Job, Reading>(new URL('./reader.ts', import.meta.url))

/** Where the reader doesn't run, as on a machine that its library knows nothing of, nothing is recognised. */
async function readOr(job: Job): Promise<Reading> {
  // Rubbish costs nothing.
  if (!isPhoto(job.photo)) return {}
  try {
    return await read(job)
  } catch (error) {
    if (error instanceof Refusal) throw error
    return {}
  }
}

/** Which document it is, if any, and what is sure of it when it is the wanted one. */
export const readDocument = (photo: Uint8Array, wanted: DocumentKind) => readOr({ photo, wanted })
export const readGoods = async (photo: Uint8Array) => (await readOr({ photo, wanted: 'goods' })).goods ?? []
export const readPackage = async (photo: Uint8Array) => (await readOr({ photo, wanted: 'package' })).package ?? {}
