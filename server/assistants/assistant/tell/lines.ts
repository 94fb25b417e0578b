/** A list in an answer, one thing a line. */
export const lines = <Row>(rows: readonly Row[], line: (row: Row) => string) => rows.map(row => `\n· ${line(row)}`).join('')
