/** What lives in the operator's WeChat mini program instead of the app: shops, products and buying member cards there. */
import { launchMiniProgram } from '@/platform/mini-program'
import { withQuery } from '@/platform/request'
import { appConfig } from '@/utils/config'
import { logger } from '@/utils/log'
import { ui } from '@/utils/ui'

type Id = string | number

const log = logger('utils/jump')
const { appId, originalId, paths } = appConfig.miniProgram

const merchantPath = (id: Id) => withQuery(paths.merchantDetail, { id })
const productPath = (id: Id, merchantId?: Id) => withQuery(paths.productDetail, { id, merchantId })

const getPlatform = () => 'app'

let isLaunching = false

/** Shows the mini program's page, and what can be done there: one at a time, however often it is tapped. A failure is told to the user, not to the caller. */
async function launch(path: string, act?: () => Promise<void>) {
  if (isLaunching) return
  isLaunching = true
  try {
    const outcome = await launchMiniProgram(originalId, path)
    if (outcome === 'launched') {
      log.log('跳转小程序成功')
      return await act?.()
    }
    log.error('跳转小程序失败:', outcome)
    ui.showToast(outcome === 'no-wechat' ? '未检测到微信服务' : '跳转小程序失败，请确保微信已安装', { icon: 'error' })
  } catch (error) {
    log.error('获取分享服务失败:', error)
    ui.showToast('跳转小程序失败', { icon: 'error' })
  } finally {
    isLaunching = false
  }
}

function toMerchantDetail(merchantId: Id) {
  const path = merchantPath(merchantId)
  log.log('跳转商家详情:', getPlatform(), path)
  void launch(path)
}

function toProductDetail(productId: Id, merchantId: Id) {
  const path = productPath(productId, merchantId)
  log.log('跳转商品详情:', getPlatform(), path)
  void launch(path)
}

function toCardRecharge(cardId?: Id) {
  log.log('跳转会员卡充值:', cardId)
  void launch(withQuery(paths.cardRecharge, { card_id: cardId || undefined }), cardId ? async () => (await import('./cards')).fillCard(cardId) : undefined)
  return { needJump: true }
}

function toCardShop(templateId?: Id) {
  log.log('跳转会员卡办卡:', templateId)
  void launch(withQuery(paths.cardShop, { template_id: templateId || undefined }), templateId ? async () => (await import('./cards')).buyCard(templateId) : undefined)
  return { needJump: true }
}

/** Where a link to the mini program leads, for those who open it themselves. */
function getJumpParams(kind: string, id: Id, options: { merchantId?: Id } = {}) {
  if (kind === 'merchant') return { appId, path: merchantPath(id) }
  if (kind === 'product') return { appId, path: productPath(id, options.merchantId) }
  return { appId, path: '' }
}

export const jump = {
  getPlatform,
  isWechatBrowser: () => false,
  toMerchantDetail,
  toProductDetail,
  toCardRecharge,
  toCardShop,
  getJumpParams,
}
