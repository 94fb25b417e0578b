/** Small helpers for what people have written. */

/** With its stop, where it lacks one. */
export const sentence = (text: string) => /[\p{L}\p{N}]$/u.test(text) ? `${text}。` : text

/** Each without its stop. */
export const sentencesIn = (text: string): string[] => text.split(/[。！？!?\n]/).map(one => one.trim()).filter(Boolean)

/** Without its stop: it may stand alone, or within another sentence. */
export const firstSentence = (text: string): string => sentencesIn(text).at(0) ?? ''

/** Whoever reads it among the town's own lines takes it for one, and no more. */
export const oneLine = (text: string) => text.replace(/\s+/g, ' ').trim()

/** "剪发、烫发, 染发" */
export const namesIn = (text: string): string[] => [...new Set(text.split(/[、，,；;#\n]/).map(name => name.trim()).filter(Boolean))]
