/** Codes go out by whatever service the operator has a contract with: its address holds the key and the approved text. */
const PATIENCE = 10_000

/** Whatever stands behind the "?" goes as a form, with this number and this code in their places. */
export async function sendSms(service: string, phone: string, code: string): Promise<void> {
  const address = new URL(service)
  const form = [...address.searchParams].map(([name, value]) => [name, value.replace('{phone}', phone).replace('{code}', code)])
  address.search = ''
  try {
    const reply = await fetch(address, { method: 'POST', body: new URLSearchParams(form), signal: AbortSignal.timeout(PATIENCE) })
    if (!reply.ok) throw new Error(`${reply.status} ${(await reply.text()).slice(0, 200)}`)
  } catch (error) {
    console.error(`验证码没有发给 ${phone.slice(0, 3)}****${phone.slice(-4)}，短信服务说：`, (error as Error).message)
  }
}
