/** In place of the price of what has none yet. */
export const unpricedText = (type: number | undefined) => type === 3 ? '上门定价' : '到店定价'

/** How a kind of shop is called; some pages say "服务" for the one that is visited. */
export const businessTypeName = (type: number | undefined, visited = '到店', other = '其他'): string =>
  ({ 1: '零售', 2: visited, 3: '上门', 4: '餐饮' })[type ?? 0] ?? other
