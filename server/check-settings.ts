import { readPayAccounts } from './billing/wechat-pay/account'
import { checkPort } from './core/port'
import { settings } from './core/settings'
import { endWith } from './core/startup-error'
import { holdFolder } from './core/store/database'

/** All that the settings say, and what they lead to, before anything is built or opened. */
export default async function checkSettings() {
  try {
    const { port, host, dataFolder, wechat, wechatPay } = settings()
    holdFolder(dataFolder)()
    readPayAccounts(wechatPay, wechat?.id)
    await checkPort(port, host)
  } catch (error) {
    endWith(error)
  }
}
