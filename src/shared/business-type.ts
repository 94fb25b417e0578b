/** How a kind of shop is called; some pages say "服务" for the one that is visited. */
export const businessTypeName = (type: number | undefined, visited = '到店', other = '其他'): string =>
  ({ 1: '零售', 2: visited, 3: '上门', 4: '餐饮' })[type ?? 0] ?? other
