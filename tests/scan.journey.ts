/** The scanner, and what the chat does with a code: from the camera, a picture or the keyboard. */
import { renderSVG } from 'uqr'
import { members } from '../server/identity/accounts/tables'
import { expect, type Phone, test } from './phone'

const scanner = (phone: Phone) => phone.page.getByRole('dialog', { name: '扫一扫' })

async function openScanner(phone: Phone) {
  await phone.top.getByRole('button', { name: '扫一扫' }).dblclick()
  await expect(scanner(phone)).toBeVisible()
}

async function choosePicture(phone: Phone, picture: string) {
  const choosing = phone.page.waitForEvent('filechooser')
  await scanner(phone).getByRole('button', { name: '从相册选择' }).click()
  await (await choosing).setFiles({ name: 'picture.svg', mimeType: 'image/svg+xml', buffer: Buffer.from(picture) })
}

async function type(phone: Phone, text: string) {
  await scanner(phone).getByLabel('码上的文字').fill(text)
  await scanner(phone).getByRole('button', { name: '确定' }).click()
}

test('the picture of a shop’s poster leads to its cards and binds the inviter, once; a typed code brings the shop into the chat', async ({ phone }) => {
  const { backend, page } = phone
  const inviter = () => backend.store.find(members, 2)?.inviterId
  expect(inviter()).toBeUndefined()
  const { data } = await (await page.request.get(`${backend.url}/api/invite/merchant-qrcode/1?invite_code=V000001`)).json()
  const poster = await (await page.request.get(backend.url + data.url)).text()
  await phone.login('member', 2)
  await phone.open()

  for (const answer of ['已成功绑定推广关系', '您已有推荐人，无法重复绑定']) {
    await openScanner(phone)
    await choosePicture(phone, poster)
    await expect(phone.top).toHaveAttribute('data-page', 'pages/my/card-shop')
    expect(page.url()).toContain('business_id=1&invite_code=V000001')
    await expect(phone.toast(answer)).toBeVisible()
    await page.goBack()
  }
  expect(inviter()).toBe(1)

  await openScanner(phone)
  await type(phone, ' merchant_1 ')
  await expect(phone.top.getByText('[扫码进店] 我扫了商家二维码，商家ID：1')).toBeVisible()
  await phone.top.getByRole('listitem').last().getByRole('button', { name: '安家茶手作奶茶' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/mall/business-detail')
})

/** The bars of 6901234567892, as a package carries them. */
const bars = [...'10100010110100111011001100110110111101010001101010100111010100001000100100100011101001101100101']
  .map((bar, at) => Number(bar) ? `<path d="M${20 + at * 3} 20h3v120h-3z"/>` : '').join('')

test('a package’s bar code is read too, by an engine from the town itself', async ({ phone }) => {
  const engine = phone.page.waitForResponse(`${phone.backend.url}/assets/*.wasm`)
  await phone.open()
  await openScanner(phone)
  expect((await engine).headers()['content-type']).toBe('application/wasm')
  await choosePicture(phone, `<svg xmlns="http://www.w3.org/2000/svg" width="330" height="160"><rect width="330" height="160" fill="#fff"/>${bars}</svg>`)
  await expect(phone.top.getByText('6901234567892')).toBeVisible()
})

test('the camera finds a code, and is off when the scanner has closed', async ({ phone }) => {
  await phone.page.addInitScript(picture => {
    navigator.mediaDevices.getUserMedia = async () => {
      const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 480 })
      const pen = canvas.getContext('2d')!
      const code = new Image()
      code.src = `data:image/svg+xml,${encodeURIComponent(picture)}`
      await code.decode()
      pen.fillRect(0, 0, 640, 480)
      pen.drawImage(code, 200, 120, 240, 240)
      const stream = canvas.captureStream()
      Object.assign(window, { cameraTrack: stream.getTracks()[0] })
      return stream
    }
  }, renderSVG('https://town.test/pay/7'))
  await phone.open()
  await phone.top.getByRole('button', { name: '扫一扫' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/payment/pay')
  expect(phone.page.url()).toContain('business_id=7')
  expect(await phone.page.evaluate(() => (window as unknown as { cameraTrack: MediaStreamTrack }).cameraTrack.readyState)).toBe('ended')
})

test('without a camera or a code in the picture one may go on or give up; a late answer stays out of a new conversation', async ({ phone }) => {
  await phone.page.addInitScript(() => {
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException('Permission denied', 'NotAllowedError'))
  })
  await phone.open()
  await openScanner(phone)
  await expect(scanner(phone).getByText('相机没有打开')).toBeVisible()
  await choosePicture(phone, '<svg xmlns="http://www.w3.org/2000/svg" width="300" height="300"><circle r="90"/></svg>')
  await expect(scanner(phone).getByText('没有认出二维码')).toBeVisible()
  await choosePicture(phone, 'not a picture')
  await expect(scanner(phone).getByText('图片打不开')).toBeVisible()
  await phone.page.goBack()
  await expect(phone.toast('扫码取消或失败')).toBeVisible()

  let answer = () => {}
  await phone.page.route('**/api/ai-chat/scan', async route => {
    await new Promise<void>(resolve => { answer = resolve })
    await route.continue()
  })
  await openScanner(phone)
  await type(phone, 'WIFI:S:home;;')
  await expect(phone.top.getByText('正在进入店铺...')).toBeVisible()
  await phone.top.getByRole('button', { name: '我的' }).click()
  await phone.top.getByRole('menuitem', { name: '清空记录' }).click()
  await phone.top.getByRole('button', { name: '确认' }).click()
  await expect(phone.top.getByText('正在进入店铺...')).toBeHidden()
  const answered = phone.page.waitForResponse('**/api/ai-chat/scan')
  answer()
  await (await answered).finished()
  await expect(phone.top.getByRole('listitem')).toHaveText([/请问有什么可以帮您/])
})
