import type { IdentityKind } from '../../src/types/identity'
import { id, number, table, text, time, uniqueIndex } from '../store/columns'

/** A file that somebody sent, and may take back. */
export const uploads = table('uploads', {
  id: id(), path: text().notNull(), ownerKind: text().$type<IdentityKind>().notNull(), ownerId: number(), at: time(),
}, row => [uniqueIndex('uploads_path').on(row.path)])
