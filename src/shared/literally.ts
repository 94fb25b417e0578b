/** What somebody wrote, as a pattern finds it: a category may be called "**热卖**", and an extra "+珍珠". */
export const literally = (text: string): string => text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')
