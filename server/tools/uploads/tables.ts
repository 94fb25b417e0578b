import type { IdentityKind } from '../../../src/types/identity'
import { id, index, number, table, text, time } from '../../core/store/columns'

/** A file that somebody sent, and may take back; one row for each time. */
export const uploads = table('uploads', {
  id: id(), path: text().notNull(), ownerKind: text().$type<IdentityKind>().notNull(), ownerId: number(), at: time(),
}, row => [index('uploads_path').on(row.path)])

/** Files that nothing names any more, until they are gone from the disk. */
export const removals = table('removals', { id: id(), folder: text().$type<'uploads' | 'documents'>().notNull(), name: text().notNull() })
