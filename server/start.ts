/** Opens the town with what its settings say, and serves it until somebody ends it. */
import { randomBytes } from 'node:crypto'
import { existsSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { missingOperator, operator } from '../src/legal/operator'
import { wakeAssistants } from './assistants/wake'
import { readPayAccounts } from './billing/wechat-pay/account'
import { isSampleTown } from './core/sample'
import { settings } from './core/settings'
import { keepTime, machineZone } from './core/town-time'
import { startBackend } from './runtime/backend'
import { openModel } from './tools/language-model'

export async function start() {
  const { port, host, secret, dataFolder, sample, appFolder, speech, proxies, sms, wechat, wechatPay, languageModel: given } = settings()
  const payAccounts = readPayAccounts(wechatPay, wechat?.id)
  const languageModel = given && await openModel(given)
  const servesApp = existsSync(appFolder)
  // Whoever tries the sample finds its shops open by day. A town that stands already has its own time.
  if (sample) keepTime(machineZone)
  console.log(`Opening the town in ${dataFolder}.`)
  const commandKey = randomBytes(32).toString('hex')
  const backend = await startBackend({
    port, host, secret, dataFolder, sample, appFolder: servesApp ? appFolder : undefined, commandKey, settings: { speech, languageModel, proxies, sms, wechat, payAccounts },
    // A migration before it has the memory to itself.
    prepare: wakeAssistants,
  })
  console.log(`${servesApp ? 'Vorlane' : 'Backend'}: ${backend.url}`)

  void languageModel?.tryOut().then(console.log)
  if (isSampleTown(backend.store)) {
    console.log('This is the sample town: everybody can read its passwords in the README. SAMPLE=no begins a real one, in another folder.')
  } else {
    if (missingOperator.length) console.warn(`合同里写的公司是虚构的。请用这些设置写明谁在运营：${missingOperator.join('、')}。`)
    if (!process.env.VITE_HOME_CITY) console.warn('App以为这里是咸宁。请用设置 VITE_HOME_CITY 写明城市，例如 510100 成都。')
    if (!sms) console.warn('验证码发不出去：用手机号登录的人要向您要，`npm run town -- sms 手机号` 会显示。设置 SMS 写明短信服务以后就会自动发送。')
    if (!languageModel) console.warn('助手按固定的规则回答，多聊几句就常常答错。设置 LANGUAGE_MODEL 给它们一个语言模型。')
    else if (!languageModel.isOwn && !operator.modelCompany) console.warn('隐私政策没有写明大家的提问交给了谁。请用设置 OPERATOR_MODEL_COMPANY 写明语言模型是哪家公司的。')
  }

  // `npm run town` finds the backend by this file, which only its own user can read.
  const running = `${dataFolder}/running.json`
  writeFileSync(`${running}.new`, JSON.stringify({ url: backend.url, key: commandKey }), { mode: 0o600 })
  // A command may read it at any moment, and shall find all of it or nothing.
  renameSync(`${running}.new`, running)

  for (const signal of ['SIGINT', 'SIGTERM'] as const) {
    process.once(signal, () => {
      rmSync(running, { force: true })
      void backend.close().then(() => process.exit(0))
    })
  }
}
