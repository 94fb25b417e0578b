/** Prices in fen for a month. */
export const adPackages = [
  { id: 1, name: '曝光加油包', price: 9900, description: '在首页推荐里多露面，适合新店开张', exposure: 2, aiRecommend: false, sleepWake: false, plazaPriority: 0 },
  { id: 2, name: 'AI推荐包', price: 19900, description: '居民提问时由AI主动推荐，并在领券广场优先展示', exposure: 3, aiRecommend: true, sleepWake: false, plazaPriority: 1 },
  { id: 3, name: '全城旺铺包', price: 39900, description: '曝光、推荐和沉睡顾客唤醒都包含在内', exposure: 5, aiRecommend: true, sleepWake: true, plazaPriority: 2 },
]
export type AdPackage = typeof adPackages[number]
