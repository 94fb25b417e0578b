/**
 * A record's key, as number or text: 7 and "7" name the same record yet differ under ===.
 */
export type Id = number | string
