/** Who is paid by WeChat Pay, with the keys by which the two know each other. */
import { createPrivateKey, createPublicKey, type KeyObject, X509Certificate } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import { StartupError } from '../../core/startup-error'

export interface PayAccount {
  /** The operator's account in WeChat: payers are known by it. */
  appId: string
  merchantId: string
  key: KeyObject
  /** The number of the certificate that belongs to the key. */
  serial: string
  /** Locks what the service tells by itself. */
  secret: string
  /** The service's own key, and its name. */
  serviceKey: KeyObject
  serviceKeyId: string
  /** Where the service answers. */
  service: string
}

/** Shops are paid through the operator, their service provider. What the operator sells is paid under another number, since a provider has no wallet. */
export interface PayAccounts { shops: PayAccount; operator?: PayAccount }

declare module '../../core/call' {
  interface Settings {
    /** Without them nobody pays by WeChat, but for the sample's people, who pretend it. */
    payAccounts?: PayAccounts
  }
}

const SERVICE = 'https://api.mch.weixin.qq.com'

/** Three files as the service gives them, and in `account.json` what its pages show. */
export function readPayAccounts(folder?: string, appId?: string): PayAccounts | undefined {
  if (!folder) return undefined
  if (!appId) throw new StartupError('有设置 WECHAT_PAY，就还要写 WECHAT_ID 和 WECHAT_SECRET：微信靠它们告诉城市是谁在付款。')
  const accountIn = (name: string) => {
    try {
      return readAccount(`${folder}/${name}`, appId)
    } catch (error) {
      throw new StartupError(`设置 WECHAT_PAY 的文件夹 ${folder} 里，${name} 用不了：${(error as Error).message}。`)
    }
  }
  return { shops: accountIn('shops'), operator: existsSync(`${folder}/operator`) ? accountIn('operator') : undefined }
}

function readAccount(folder: string, appId: string): PayAccount {
  const read = (name: string) => readFileSync(`${folder}/${name}`, 'utf8')
  const { mchid, apiv3_key, public_key_id, service = SERVICE } = JSON.parse(read('account.json')) as Record<string, string | undefined>
  if (!mchid || !public_key_id || apiv3_key?.length !== 32) throw new Error('account.json 里要有 mchid、public_key_id 和32位的 apiv3_key')
  const key = createPrivateKey(read('apiclient_key.pem'))
  const certificate = new X509Certificate(read('apiclient_cert.pem'))
  if (!certificate.checkPrivateKey(key)) throw new Error('apiclient_cert.pem 和 apiclient_key.pem 不是一对')
  return {
    appId, merchantId: mchid, key, serial: certificate.serialNumber, secret: apiv3_key,
    serviceKey: createPublicKey(read('pub_key.pem')), serviceKeyId: public_key_id, service,
  }
}
