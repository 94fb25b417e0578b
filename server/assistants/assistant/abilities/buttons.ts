/** The buttons that stand in brackets with a written answer: "[我的订单]" opens the page of that name, and any other one asks what it says. */
import type { ChatSuggestion } from '../../../../src/types/chat'
import { myBalance, myCards, myCenter, myClubs, myCoupons, myFootprints, myOrders, myPayments, myProfile, toLogin, toNeighbours } from '../tell/pages'
import { askButton, opens } from '../tell/suggestions'

const publish = '/pages/community/publish?type='

const pages = [
  myBalance, myCards, myCenter, myClubs, myCoupons, myFootprints, myOrders, myPayments, myProfile, toLogin, toNeighbours,
  opens('设置', '/pages/settings/index'), opens('主题与显示', '/pages/settings/theme'), opens('手机认证', '/pages/my/bind-phone'), opens('隐私政策', '/pages/privacy/policy?type=privacy_policy'),
  opens('扫码支付', '/pages/payment/scan'), opens('购物车', '/pages/mall/cart'), opens('消息列表', '/pages/chat/messages'), opens('我的互动', '/pages/my/my-interaction'), opens('推广中心', '/pages/my/invite'),
  opens('去申诉', '/pages/merchant/appeal'), opens('申请入驻', '/pages/merchant/apply'), opens('商户登录', '/pages/merchant/login'), opens('合伙人申请', '/pages/partner/apply'), opens('合伙人登录', '/pages/partner/login'),
  opens('社区', '/pages/community/community'), opens('便民服务', '/pages/community/community?tab=service'), opens('我的帖子', '/pages/community/community?tab=mine'),
  opens('发动态', `${publish}post`), opens('发一条约人', `${publish}post`), opens('去发帖', `${publish}post`), opens('发便民服务', `${publish}service`), opens('发招聘', `${publish}job-posting`), opens('发二手', `${publish}secondhand`),
]

const BUTTON = / ?\[(.+?)\]/g

export const buttonsIn = (text: string): ChatSuggestion[] => Array.from(text.matchAll(BUTTON), ([, name]) => pages.find(({ text }) => text === name) ?? askButton(name))
export const withoutButtons = (text: string) => text.replace(BUTTON, '')
