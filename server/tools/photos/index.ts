/** Reads photographed documents, menus, price lists, shelves and packages, in a process of its own. */
import { type Call, Refusal, refuse } from '../../core/call'
import { inChild } from '../../core/child-process'
import type { DocumentKind } from './documents'
import type { Goods } from './goods'
import { isPhoto } from './picture'
import type { Job, Reading } from './reader'

const read = inChild<Job, Reading>(new URL('./reader.ts', import.meta.url))

type Sender = Pick<Call, 'limitLogin'>

/** A big shop's shelves on one evening; the reader could look at ten times as many. */
const OF_A_LOGIN = 200

/** Nothing where the reader broke, or doesn't run at all, as on a machine that its library knows nothing of. */
async function look(sender: Sender, job: Job): Promise<Reading | undefined> {
  // Rubbish costs nothing.
  if (!isPhoto(job.photo)) return {}
  sender.limitLogin('photos', OF_A_LOGIN)
  try {
    return await read(job)
  } catch (error) {
    if (error instanceof Refusal) throw error
    console.error('照片识别出错：', error)
  }
}

/** Which document it is, if any, and what is sure of it when it is the wanted one. */
export const readDocument = async (sender: Sender, photo: Uint8Array, wanted: DocumentKind) => await look(sender, { photo, wanted }) ?? {}
export async function readGoods(sender: Sender, photo: Uint8Array): Promise<Goods[]> {
  const { goods = [] } = await look(sender, { photo, wanted: 'goods' }) ?? refuse('暂时识别不了照片，请逐个添加')
  return goods
}
export const readPackage = async (sender: Sender, photo: Uint8Array) => (await look(sender, { photo, wanted: 'package' }))?.package ?? {}
