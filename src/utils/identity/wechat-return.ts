/** The app was left for WeChat, which has sent its user back: what they had begun goes on before a page opens. */
import { getStorage } from '@/platform/storage'
import { backFromWechat } from '@/platform/wechat-visit'
import { furtherEndpoints } from '@/shared/further-endpoints'
import { apiPost } from '@/utils/api'
import { accepted, failureText } from '@/utils/reply'
import { ui } from '@/utils/ui'
import { fromWechat, prove, type WechatVisit } from './log-in'
import { notePayer } from './payer'

export async function goOnFromWechat() {
  const back = backFromWechat<WechatVisit>()
  if (!back) return
  const { code, purpose } = back
  try {
    if (!purpose) return notePayer(accepted(await apiPost(furtherEndpoints.authWechatOpenid, { code })).openid)
    const former = getStorage('mid')
    const { member } = accepted(await prove({ code }, purpose))!
    notePayer(member.openid)
    fromWechat.isLoggedIn = true
    // With another number WeChat's former link ends: the number leads back.
    fromWechat.isOther = Boolean(former) && former !== member.id && !member.phone
    if (fromWechat.isOther) ui.showToast('这是另一个账号。绑定您的手机号，就回到原来的')
    else ui.showToast('登录成功', { icon: 'success' })
  } catch (error) {
    fromWechat.hasFailed = true
    ui.showToast(failureText(error, '登录失败'))
  }
}
