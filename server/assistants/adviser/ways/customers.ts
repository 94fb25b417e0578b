/** Where a shop writes to its members, with a coupon or without. */
export const LETTER = '打开“生意Marrowind”→“标签”→“精准营销”'
