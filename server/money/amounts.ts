/** Records hold fen; pages read yuan. */
export const yuan = (fen: number) => fen / 100
export const fen = (yuan: number) => Math.round(yuan * 100)
