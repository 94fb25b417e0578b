/** The tables that tell what stands as "= {我的券}" among the taught questions. */
export const tables = {
  我的订单: ['orders'], 我的券: ['coupons', 'unclaimed'], 我的卡: ['cards', 'plans', 'clubs'], 我的零钱: ['balance', 'wallet', 'unclaimed'], 我的积分: ['points'], 我的消费: ['spending'],
  我的评价: ['reviews'], 我的帖子: ['posts', 'remarks', 'liked'], 我的消息: ['talks', 'letters'], 我关注的店: ['followed'], 我的购物车: ['cart'], 我推荐的人: ['invitation', 'invited'], 我的账号: ['account'],
}
export type Kind = keyof typeof tables
export const kinds = Object.keys(tables) as Kind[]
