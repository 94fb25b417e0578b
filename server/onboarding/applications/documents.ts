/** Photos of documents: kept apart from the town's pictures, and read at addresses that end. */
import { basename } from 'node:path'
import type { ShopId } from '../../../src/types/numbers'
import { waitFor } from '../../core/area'
import { type Backend, type Call, refuse } from '../../core/call'
import type { Row } from '../../core/store'
import { DAY } from '../../core/town-time'
import { isScout } from '../partners/reach'
import { type Documents, documents, type DocumentType, entryApplications, paymentApplications } from './tables'

const FOLDER = '/media/documents/'
const MEDIA = 'media_'
/** Enough for some applications from one house. */
const PER_HOUR = 40
const OF_A_LOGIN = 300

/** Where a document can be seen for a day by whoever is told. */
export const documentAddress = ({ locker }: Pick<Backend, 'locker'>, name: string) =>
  name && FOLDER + locker.lock(`${Date.now() + DAY} ${name}`)

/** The same document in the words of the payment service. */
export const mediaId = (name: string) => name && MEDIA + name

export const sendDocument = waitFor(async ({ backend, context }) => {
  const [until, name] = backend.locker.open(context.req.param('address')!).split(' ')
  return Number(until) > Date.now() ? backend.documents.read(name) : undefined
}, ({ context }, file) => file
  ? context.body(file.body, 200, { 'Content-Type': file.type, 'Cache-Control': 'private, max-age=3600' })
  : context.notFound())

export async function keepDocument(call: Call): Promise<string> {
  call.limitStrangers('documents', PER_HOUR)
  call.limitLogin('documents', OF_A_LOGIN)
  const file = call.file()
  call.limitKept(file)
  return basename(await call.backend.documents.keep(file))
}

/** Gives its name. */
export function noteDocument({ store, caller }: Call, name: string): string {
  store.add(documents, { name, ownerKind: caller?.kind, ownerId: caller?.id })
  return name
}

/** The document behind an address, which can't be guessed: who has one has sent the document, or may see it. */
export const documentAt = (call: Call, address: string) => documentNamed(call, call.backend.locker.open(address.split(FOLDER)[1] ?? '').split(' ')[1])

/** A media id lets a document be sent again, but not be read. */
const documentOf = (call: Call, given: string) => given.includes(FOLDER) ? documentAt(call, given) : documentNamed(call, given.replace(MEDIA, ''))

const documentNamed = ({ store }: Call, name = '') => store.first(documents, { name }) ?? refuse('证件照片已失效，请重新上传')

const isOwn = ({ caller }: Call, { ownerKind, ownerId }: Row<typeof documents>) => caller?.kind === ownerKind && caller?.id === ownerId

/** Who may not see an identity card doesn't get to by calling it a licence. */
const standsAs = (type: string, { name, shopId = 0 }: Row<typeof documents>, { store }: Call) =>
  [...store.all(entryApplications, { shopId }), ...store.all(paymentApplications, { shopId })].some(application => application.documents[type as DocumentType] === name)

/**
 * The documents that a form names, by the names of its fields. From now on they are this shop's; another shop's stay with it.
 * Who applies for others has sent them themselves, or leaves them as they are.
 */
export function takeDocuments<Field extends string>(call: Call<{ [Of in Field]?: unknown }>, shopId: ShopId, fields: Partial<Record<DocumentType, Field>>): Documents {
  const given = Object.entries(fields).filter(([, field]) => call.text(field))
  return Object.fromEntries(given.map(([type, field]) => {
    const document = documentOf(call, call.text(field))
    const isAnothers = isScout(call) && !isOwn(call, document) && !standsAs(type, document, call)
    if (document.shopId && document.shopId !== shopId || isAnothers) refuse('证件照片已失效，请重新上传')
    call.store.change(documents, document.id, { shopId })
    return [type, document.name]
  }))
}
