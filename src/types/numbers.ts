/** Numbers that say what they are. A plain number may stand for any of them, but none for another. */
type Kind<Of extends string> = number & { readonly kind?: Of }

export type Fen = Kind<'fen'>
export type Yuan = Kind<'yuan'>
export type ShopId = Kind<'shop'>
export type MemberId = Kind<'member'>
