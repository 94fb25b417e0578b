import { gone, id, index, table, text, time, uniqueIndex } from './columns'

/** What was answered to a phone that named its intent, to be said again when it asks again. */
export const answers = table('answers', {
  id: id(), caller: text().notNull(), intent: text().notNull(), reply: text().notNull(), at: time(),
}, row => [uniqueIndex('answers_intent').on(row.caller, row.intent), index('answers_at').on(row.at)])

/** Changes of meaning that this town has been through. */
export const steps = table('steps', { id: id(), name: text().notNull(), at: time() }, row => [uniqueIndex('steps_name').on(row.name)])

gone('segmentMarks')
