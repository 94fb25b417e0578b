/** Why so many can't be ordered; nothing where they can. What nobody has counted never ends. */
export const shortageText = (stock: number | undefined, wanted: number): string => stock !== undefined && wanted > stock ? `库存只有${stock}份，要更多请打电话` : ''
