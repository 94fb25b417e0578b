/** A product as it was recognised; fields that no page knows travel with it. */
export interface RecognizedProduct { name: string; price?: number | string; stock?: number | string; image?: string; [field: string]: unknown }

/** What was recognised beside what the employee made of it. */
export interface Proposal { original: RecognizedProduct; product: RecognizedProduct; selected: boolean }

export const correctionsOf = ({ original, product }: Proposal) => Object.keys(product)
  .filter(field => JSON.stringify(product[field]) !== JSON.stringify(original[field]))
  .map(field => ({ field, original: original[field], corrected: product[field] }))
