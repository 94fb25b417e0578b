/** Fixed answers: each with the words that call for it, and a question that must get it. */
export type Row = readonly [said: RegExp, example: string, ...answer: unknown[]]

/** The first whose words a sentence has. A test asks each row its own question, so that none is hidden by one above it. */
export const rowFor = <Own extends Row>(rows: readonly Own[], sentence: string): Own | undefined => rows.find(([said]) => said.test(sentence))
