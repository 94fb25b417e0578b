/** The pages to which several answers lead, each as its chip. */
import { opens } from './suggestions'

export const myOrders = opens('我的订单', '/pages/my/my-order')
export const myPayments = opens('交易记录', '/pages/payment/records')
export const myFootprints = opens('消费足迹', '/pages/my/footprint-merchants')
export const myCoupons = opens('我的优惠券', '/pages/my/my-coupon')
export const myCards = opens('我的会员卡', '/pages/my/my-cards')
export const myBalance = opens('余额明细', '/pages/my/balance-detail')
export const myClubs = opens('已入会商家', '/pages/my/my-memberships')
export const myProfile = opens('会员档案', '/pages/my/member-profile')
export const myCenter = opens('个人中心', '/pages/my/my')
export const toLogin = opens('去登录', '/pages/login/login')
export const toNeighbours = opens('问问街坊', '/pages/community/publish?type=post')
