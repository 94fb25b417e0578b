/** What the backend is told at its start: read here alone, and checked before anything is touched. docs/settings.md lists it. */
import { existsSync } from 'node:fs'
import { isIP } from 'node:net'
import { areaList } from '@vant/area-data'
import { choiceOf } from './choices'
import { StartupError } from './startup-error'

type Given = Record<string, string | undefined>

/** A proxy that runs beside the backend is believed without a word. */
export const thisMachine = ['127.0.0.1', '::1']

let known: ReturnType<typeof readSettings> | undefined
export const settings = () => known ??= readSettings(process.env)

export function readSettings(given: Given) {
  const number = (name: string, usual: number, most: number, isWhole = false) => {
    const value = Number(given[name]?.trim() || usual)
    return value >= 0 && value <= most && (Number.isInteger(value) || !isWhole) ? value : fail(name, `0 到 ${most} 的${isWhole ? '整数' : '数字'}`)
  }
  const addresses = (name: string, usual: string[]) => {
    const list = given[name]?.split(',').map(address => address.trim()).filter(Boolean) ?? usual
    return list.every(isIP) ? list : fail(name, '像 10.0.0.2 这样的地址，用英文逗号隔开')
  }
  const flag = (name: string, usual: boolean) => {
    const value = given[name]?.trim().toLowerCase() || (usual ? 'yes' : 'no')
    return value === 'yes' || value !== 'no' && fail(name, 'yes 或 no')
  }
  const model = (name: string) => {
    const folder = given[name] || undefined
    return !folder || existsSync(`${folder}/tokens.txt`) ? folder : fail(name, '语音模型的文件夹，里面有 tokens.txt')
  }
  const city = (name: string, usual: string) => {
    const [code, cityName] = (given[name]?.trim() || usual).split(' ')
    const known = [areaList.province_list, areaList.city_list, areaList.county_list].flatMap(names => choiceOf(names, code) ?? [])
    return cityName && known.some(full => full.startsWith(cityName)) ? code : fail(name, `城市的代码和名称，例如 510100 成都${known.length ? `；${code} 是${known[0]}` : ''}`)
  }
  const languageModel = () => {
    const [address = '', name, more] = given.LANGUAGE_MODEL?.trim().split(/\s+/) ?? []
    const key = given.LANGUAGE_MODEL_KEY?.trim() || undefined
    if (!address) return key ? fail('LANGUAGE_MODEL', 'LANGUAGE_MODEL_KEY 这个密钥的模型') : undefined
    // The key itself stays out of the log.
    if (key && !/^[!-~]+$/.test(key)) throw new StartupError('设置 LANGUAGE_MODEL_KEY 里有密钥不会有的符号。')
    return /^https?:\/\/./.test(address) && URL.canParse(address) && name && !more ? { address, name, key } : fail('LANGUAGE_MODEL', '接口地址和模型名称，例如 http://127.0.0.1:11434/v1 qwen2.5:7b')
  }
  const fail = (name: string, wanted: string): never => { throw new StartupError(`设置 ${name} 写的是“${given[name] ?? ''}”，应该是${wanted}。`) }
  // The contracts name it, as all others read them.
  if (given.OPERATOR_EMAIL && !/^[!-?A-~]+@[\w-]+(\.[\w-]+)+$/.test(given.OPERATOR_EMAIL.trim())) fail('OPERATOR_EMAIL', '像 service@town.example 这样的邮箱，@ 是英文的')
  if (Boolean(given.WECHAT_ID) !== Boolean(given.WECHAT_SECRET)) throw new StartupError('设置 WECHAT_ID 和 WECHAT_SECRET 要一起写，现在只有一个。')
  return {
    port: number('PORT', 8090, 65535, true),
    host: given.HOST || undefined,
    dataFolder: given.DATA || '.data',
    /** Whether a new town begins with the sample's people and shops. */
    sample: flag('SAMPLE', true),
    /** Where the built app lies; `npm run dev` serves it itself. */
    appFolder: given.APP_FOLDER ?? 'dist',
    secret: given.TOKEN_SECRET || undefined,
    /** The model that answers and writes. */
    languageModel: languageModel(),
    /** The folder of the model that hears speech. */
    speech: model('SPEECH'),
    proxies: addresses('PROXIES', thisMachine),
    /** The operator's part of what shops are paid, in percent. Unless it is set, the town decides: `commissionRate`. */
    commission: given.COMMISSION?.trim() ? number('COMMISSION', 0, 100) : undefined,
    /** Where what names no place belongs, until a shop stands; the app is built with it. */
    homeCity: city('VITE_HOME_CITY', '421200 咸宁'),
    /** What sends codes to phones. */
    sms: !given.SMS || /^https?:\/\/.+\?.*\{code\}/.test(given.SMS) && given.SMS.includes('{phone}') ? given.SMS || undefined : fail('SMS', '一个地址，“?”后面有 {phone} 和 {code}'),
    /** The operator's service account, by which WeChat tells who its user is. */
    wechat: given.WECHAT_ID && given.WECHAT_SECRET ? { id: given.WECHAT_ID, secret: given.WECHAT_SECRET } : undefined,
    /** The folder with the operator's accounts at WeChat Pay. */
    wechatPay: given.WECHAT_PAY || undefined,
  }
}
