/*
 * Derives the rows of two knowledge lists from their endpoints' call types, so no field is
 * declared here.
 */
import type { RowOf } from './call'

export type KnowledgeEntry = RowOf<'GET /api/knowledge/list'>
export type ProductScript = RowOf<'GET /api/knowledge/script/list'>
