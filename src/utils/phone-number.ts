/** A mobile number of this country. */
export const isMobile = (text: string) => /^1[3-9]\d{9}$/.test(text)
