/** Opens the town with what its settings say, and serves it until somebody ends it. */
import { randomBytes } from 'node:crypto'
import { existsSync, rmSync, writeFileSync } from 'node:fs'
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
    if (missingOperator.length) console.warn(`The contracts name a company that doesn’t exist. These settings say who runs the town: ${missingOperator.join(', ')}.`)
    if (!process.env.VITE_HOME_CITY) console.warn('The app takes this for a town in 咸宁. VITE_HOME_CITY names its city, such as "510100 成都".')
    if (!sms) console.warn('No codes go to phones: whoever logs in by their number has to ask you for theirs, which `npm run town -- sms PHONE` shows. SMS names a service that sends them.')
    if (!languageModel) console.warn('The assistants answer by plain rules, and are often wrong in a longer talk. LANGUAGE_MODEL gives them a language model.')
    else if (!languageModel.isOwn && !operator.modelCompany) console.warn('The privacy policy doesn’t name who gets people’s questions. OPERATOR_MODEL_COMPANY names the company that runs the language model.')
  }

  // `npm run town` finds the backend by this file, which only its own user can read.
  const running = `${dataFolder}/running.json`
  writeFileSync(running, JSON.stringify({ url: backend.url, key: commandKey }), { mode: 0o600 })

  for (const signal of ['SIGINT', 'SIGTERM'] as const) {
    process.once(signal, () => {
      rmSync(running, { force: true })
      void backend.close().then(() => process.exit(0))
    })
  }
}
