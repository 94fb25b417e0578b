/** Draws the sample documents that recognition knows. `npx tsx scripts/draw-sample-documents.ts`, after what stands on them has changed. */
import { chromium } from '@playwright/test'
import { people } from '../server/onboarding/applications/sample-documents'
import { knownChromium } from './setup.mjs'

/** What recognition doesn't read. */
const looks = {
  lin: {
    sex: '女', born: ['1988', '5', '20'], home: '湖北省咸宁市咸安区样本路8号', kind: '个体工商户', business: '餐饮服务；预包装食品销售',
    tone: ['#c8102e', '#7d0a1e'], skin: '#f6c9a0', hair: '#2b2430', coat: '#38597a', table: '#8a6244', turn: -2.5,
  },
  zhou: {
    sex: '男', born: ['1979', '11', '3'], home: '湖北省赤壁市样本大道21号', kind: '有限责任公司', business: '自行车及零配件销售、维修',
    tone: ['#0a4ea2', '#052c66'], skin: '#e9b489', hair: '#17181c', coat: '#3f4a3c', table: '#5d6b74', turn: 2,
  },
}

const personOf = (key: keyof typeof looks) => {
  const { 'idcard-front': front, 'idcard-back': back, license, bankcard } = people[key]
  return {
    ...looks[key], key, name: front.name, id: front.id_number, valid: back.valid_date, shop: license.company_name, code: license.credit_code,
    bank: bankcard.bank_name, card: bankcard.card_number,
  }
}
type Person = ReturnType<typeof personOf>

const face = (p: Person) => `<svg viewBox="0 0 200 250"><rect width="200" height="250" fill="#f3f6f8"/><path d="M20 250c0-60 40-76 80-76s80 16 80 76z" fill="${p.coat}"/><rect x="82" y="140" width="36" height="48" rx="16" fill="${p.skin}"/><ellipse cx="100" cy="105" rx="44" ry="54" fill="${p.skin}"/>${p.sex === '女'
  ? `<path d="M50 120C40 40 70 36 100 36s62 6 50 90c-4 26-6 50 4 66-24 4-26-20-20-60 2-24-6-44-18-52-20 16-40 18-56 20-2 30 2 80-16 92-16 0-4-40 6-72z" fill="${p.hair}"/>`
  : `<path d="M54 100c-6-46 20-66 48-66s50 18 44 66c-6-14-10-24-18-30-18 6-44 4-56-2-8 6-14 16-18 32z" fill="${p.hair}"/>`}<circle cx="84" cy="110" r="4" fill="#222"/><circle cx="116" cy="110" r="4" fill="#222"/><path d="M88 134q12 8 24 0" stroke="#9b4a3c" stroke-width="4" fill="none" stroke-linecap="round"/></svg>`
const waves = (colour: string, count = 14) => `<svg class="waves" viewBox="0 0 900 560" preserveAspectRatio="none">${Array.from({ length: count }, (_, i) => `<path d="M0 ${i * 42}c150-70 300 70 450 0s300-70 450 0" stroke="${colour}" fill="none" stroke-width="3"/>`).join('')}</svg>`
const page = (p: Person, w: number, h: number, card: string, ground: string) => `<meta charset="utf-8"><style>
*{box-sizing:border-box;margin:0} body{width:1200px;height:900px;overflow:hidden;font-family:'Noto Sans CJK SC',sans-serif;display:grid;place-items:center;
 background:repeating-linear-gradient(92deg,#0000 0 178px,#0002 178px 182px),linear-gradient(130deg,${p.table},color-mix(in srgb,${p.table} 70%,#000))}
.card{position:relative;width:${w}px;height:${h}px;border-radius:34px;overflow:hidden;background:${ground};transform:rotate(${p.turn}deg);box-shadow:0 24px 60px #0007;color:#20242b}
.waves{position:absolute;inset:0;width:100%;height:100%} .card>*:not(.waves){position:absolute}
.sample{font-weight:900;opacity:.16;font-size:120px;letter-spacing:30px;transform:rotate(-18deg)}
dl{display:grid;grid-template-columns:auto 1fr;gap:22px 26px;font-size:34px} dt{color:#3b7fa6} .big{letter-spacing:3px;font-weight:600}
</style><div class="card">${card}</div>`
const documents = (p: Person) => ({
  [`idcard-front-${p.key}`]: page(p, 980, 620, `${waves('#b9dcea')}
    <dl style="left:56px;top:60px;width:580px"><dt>姓名</dt><dd style="font-size:40px">${p.name}</dd><dt>性别</dt><dd>${p.sex}　<span style="color:#3b7fa6">民族</span>　汉</dd>
    <dt>出生</dt><dd>${p.born[0]} 年 ${p.born[1]} 月 ${p.born[2]} 日</dd><dt>住址</dt><dd style="line-height:1.5">${p.home}</dd></dl>
    <div style="right:60px;top:64px;width:270px;height:338px">${face(p)}</div>
    <p style="left:56px;bottom:56px;font-size:34px;color:#3b7fa6">公民身份号码</p><p class="big" style="left:310px;bottom:50px;font-size:42px">${p.id}</p>
    <p class="sample" style="left:230px;top:220px;color:#0d5c86">样本</p>`, 'linear-gradient(120deg,#e9f6fb,#d4eaf2 60%,#e8eef6)'),
  [`idcard-back-${p.key}`]: page(p, 980, 620, `${waves('#f0c9c4')}
    <svg style="left:60px;top:56px;width:150px" viewBox="0 0 100 100"><circle cx="50" cy="50" r="46" fill="#c8303a"/><path d="M50 20l8 22h24L63 56l7 24-20-14-20 14 7-24-19-14h24z" fill="#f6d26b"/></svg>
    <p style="left:250px;top:64px;font-size:50px;letter-spacing:14px;font-weight:600">演示共和国</p><p style="left:250px;top:150px;font-size:64px;letter-spacing:18px;font-weight:800">居民身份证</p>
    <dl style="left:210px;bottom:70px"><dt style="color:#222">签发机关</dt><dd>样本市公安局</dd><dt style="color:#222">有效期限</dt><dd class="big">${p.valid}</dd></dl>
    <p class="sample" style="left:300px;top:230px;color:#8c1f2b">样本</p>`, 'linear-gradient(120deg,#fdeeea,#f2e3ee 55%,#e6f0f3)'),
  [`license-${p.key}`]: page(p, 1060, 750, `<div style="inset:22px;border:8px double #b98a2e;border-radius:18px"></div>
    <svg style="left:480px;top:52px;width:100px" viewBox="0 0 100 100"><circle cx="50" cy="50" r="46" fill="${p.tone[0]}"/><path d="M50 20l8 22h24L63 56l7 24-20-14-20 14 7-24-19-14h24z" fill="#f6d26b"/></svg>
    <p style="left:0;right:0;top:158px;text-align:center;font-size:72px;font-weight:900;letter-spacing:36px;text-indent:36px">营业执照</p>
    <p style="left:70px;top:96px;font-size:22px;line-height:1.6">统一社会信用代码<br><b style="font-size:26px">${p.code}</b></p>
    <dl style="left:90px;top:296px;width:880px;gap:20px 34px;font-size:31px"><dt style="color:#8a6a2a">名称</dt><dd><b>${p.shop}</b></dd><dt style="color:#8a6a2a">类型</dt><dd>${p.kind}</dd>
    <dt style="color:#8a6a2a">${p.kind === '个体工商户' ? '经营者' : '法定代表人'}</dt><dd>${p.name}</dd><dt style="color:#8a6a2a">经营范围</dt><dd>${p.business}</dd><dt style="color:#8a6a2a">住所</dt><dd>${p.home}</dd></dl>
    <svg style="right:90px;bottom:54px;width:190px;opacity:.8" viewBox="0 0 200 200"><circle cx="100" cy="100" r="88" fill="none" stroke="#d0202c" stroke-width="8"/><path d="M100 52l12 34h36l-29 21 11 35-30-21-30 21 11-35-29-21h36z" fill="#d0202c"/></svg>
    <p class="sample" style="left:330px;top:350px;color:#8a6a2a">样本</p>`, 'linear-gradient(160deg,#fffdf4,#f8f0da)'),
  [`bankcard-${p.key}`]: page(p, 980, 620, `${waves('#ffffff22', 20)}
    <p style="left:60px;top:52px;font-size:52px;font-weight:800;color:#fff">${p.bank}</p><p style="right:60px;top:70px;font-size:30px;color:#fffc">储蓄卡 · 样本</p>
    <svg style="left:66px;top:190px;width:130px" viewBox="0 0 130 100"><rect width="130" height="100" rx="16" fill="#e8c66a"/><path d="M0 34h44v32H0M130 34H86v32h44M44 0v100M86 0v100" stroke="#a98322" stroke-width="4" fill="none"/></svg>
    <p style="left:60px;bottom:170px;font-size:62px;letter-spacing:2px;color:#fff;font-weight:600;white-space:nowrap">${p.card!.replace(/(\d{4})(?=\d)/g, '$1 ')}</p>
    <p style="left:66px;bottom:64px;font-size:34px;color:#fffd">${p.name}</p>`, `linear-gradient(125deg,${p.tone[0]},${p.tone[1]})`),
})
const browser = await chromium.launch({ executablePath: knownChromium(), args: ['--no-sandbox'] })
const tab = await browser.newPage({ viewport: { width: 1200, height: 900 }, deviceScaleFactor: 2 / 3 })
for (const key of ['lin', 'zhou'] as const) {
  for (const [name, html] of Object.entries(documents(personOf(key)))) {
    await tab.setContent(html)
    await tab.screenshot({ path: `server/tools/photos/samples/document-${name}.jpg`, type: 'jpeg', quality: 75 })
  }
}
await browser.close()
