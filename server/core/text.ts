/** Small helpers for what people have written. */

/** With its stop, where it lacks one. */
export const sentence = (text: string) => /[\p{L}\p{N}]$/u.test(text) ? `${text}。` : text

/** Without its stop: it may stand alone, or within another sentence. */
export const firstSentence = (text: string) => text.trim().split(/[。！？!?\n]/, 1)[0]
