import type { NewRow, Store } from '../../core/store'
import { activities, banners } from './tables'

const shown: NewRow<typeof banners>[] = [
  { title: '淦河边的夜市，天黑就开张', picture: '/media/town/view-nightmarket-2.svg', linkType: 1, link: '5' },
  { title: '今天的优惠都在这里', picture: '/media/town/view-street-1.svg', linkType: 3, link: '/pages/square-coupon/index' },
  { title: '桂花开了，做成一杯奶茶', picture: '/media/town/view-osmanthus-0.svg', linkType: 1, link: '1', regionCode: '421200' },
]

const happening: NewRow<typeof activities>[] = [
  { title: '旧书换新书', subtitle: '带一本来，换一本走', picture: '/media/town/item-books-3.svg' },
  { title: '温泉路足浴夜场', subtitle: '晚上八点后第二位半价', picture: '/media/town/service-footbath-1.svg', tag: '限时' },
  { title: '冬至吃汤圆', subtitle: '十二家老铺子同一天开锅', picture: '/media/town/dish-sweetsoup-1.svg', tag: '本周末' },
]

export default function fill(store: Store) {
  for (const banner of shown) store.add(banners, banner)
  for (const activity of happening) store.add(activities, activity)
}
