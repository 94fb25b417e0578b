/** The page that an outside service would show its merchant: here it stands for it, and says so. */
import { randomBytes } from 'node:crypto'
import { lt } from 'drizzle-orm'
import { shops } from '../../catalog/shops/tables'
import { type Call, type MerchantCall, refuse } from '../../core/call'
import { DAY } from '../../core/town-time'
import { serviceOf, servicesIn } from './catalogue'
import { connections, invitations } from './tables'

const VALID = 30 * DAY

export function invite(call: MerchantCall<{ platformName?: string; redirectUrl?: string }>) {
  const { store, ownShop } = call
  const service = servicesIn(store).find(({ key }) => key === call.text('platformName'))
  if (!service?.authMode || service.authMode === 'appkey') return refuse('该平台暂未开放授权')
  const secret = randomBytes(24).toString('base64url')
  store.remove(invitations, lt(invitations.at, new Date(Date.now() - DAY).toISOString()))
  store.add(invitations, { shopId: ownShop.id, service: service.key, secret })
  return { authUrl: `${call.origin}/api/platform-agreement/${secret}` }
}

const escaped = (text: string) => text.replace(/[&<>"]/g, sign => `&#${sign.charCodeAt(0)};`)
const page = (title: string, body: string, status = 200) => new Response(`<!doctype html><html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>${title}</title>
<style>body{font:16px/1.6 system-ui;max-width:24rem;margin:15vh auto;padding:0 1rem;color:#16202e}button,a{display:block;width:100%;padding:.8rem;border:0;border-radius:12px;background:#0b6bdc;color:#fff;font:inherit;text-align:center;text-decoration:none;box-sizing:border-box}</style>
<h1>${title}</h1>${body}</html>`, { status, headers: { 'Content-Type': 'text/html; charset=utf-8', 'Cache-Control': 'no-store', 'Referrer-Policy': 'no-referrer' } })

const found = ({ store, context }: Call) => store.first(invitations, { secret: context.req.param('secret') ?? '' })
const gone = () => page('链接已失效', '<p>它已经用过或过期了，请在应用里重新获取。</p>', 410)

export function showAgreement(call: Call) {
  const invitation = found(call)
  if (!invitation) return gone()
  const [shop, service] = [call.store.find(shops, invitation.shopId), serviceOf(invitation.service)]
  return page(
    `授权${service!.name}`,
    `<p>“${escaped(shop!.name)}”想同步它在${service!.name}的商品、交易、会员和订单。</p><p>这里无法连到真实的平台：这一页代替它，同步的数量是模拟的。</p><form method="post"><button>同意授权</button></form>`,
  )
}

export function agree(call: Call) {
  const { store } = call
  const invitation = found(call)
  if (!invitation) return gone()
  const { shopId, service } = invitation
  store.remove(invitations, invitation.id)
  const now = Date.now()
  const link = { state: 'authorized' as const, enabled: true, authorizedAt: new Date(now).toISOString(), expiresAt: new Date(now + VALID).toISOString() }
  if (!store.change(connections, { shopId, service }, link)) store.add(connections, { shopId, service, ...link })
  return page('授权成功', '<p>回到应用，下拉刷新就能看到。</p><a href="/#/pages/external-connection/index">回到应用</a>')
}
