/** The words for the first field that is empty, in the order of `needed`. */
export const firstMissing = <Form extends object>(form: Form, needed: { [Field in keyof Form]?: string }): string | undefined =>
  Object.entries(needed).find(([field]) => !form[field as keyof Form])?.[1] as string | undefined

/** What forms call a field for which a sentence that begins like this has another word. */
const otherNames: Record<string, string[]> = {
  密码至少6位: ['登录密码'],
  新密码: ['新密码'],
  两次输入的密码不一致: ['确认密码'],
  请输入正确的手机号: ['手机号', '联系电话'],
  请输入法人身份证: ['身份证号'],
  线下门店场景必须上传门头照片: ['门头照片'],
  线下门店场景必须上传店内环境照片: ['店内环境照片'],
  请选择开户银行所在省市: ['开户银行所在区县'],
  '请输入优惠金额/折扣': ['满减金额', '折扣', '代金券面值'],
  门槛金额须高于优惠的: ['门槛金额', '使用门槛'],
  请选择有效期的开始和结束时间: ['开始时间'],
  请选择预约日期: ['选择日期'],
  请选择预约时间: ['选择时间'],
  预约时间: ['选择时间'],
  该时间不营业: ['时间'],
  请选择日期和时间: ['日期'],
  库存只有: ['数量'],
  请先同意协议: ['我已阅读并同意'],
  请先授权隐私信息: ['我同意授权'],
  请先同意隐私政策和用户协议: ['我已阅读并同意'],
  提现金额最低100元: ['提现金额'],
  余额不足: ['提现金额'],
  '分润比例必须在0-100之间': ['分润比例'],
}

/** "请输入正确的联系电话" → "联系电话". */
const thingIn = (why: string) => why.replace(/^请?先?(输入|填写|选择|上传|完成)?(正确的?|有效的?)?/, '')

/** How the field of such a sentence is found in its form; one that asks for several means the first that is empty. */
export const soughtField = (why: string) => ({
  names: Object.entries(otherNames).find(([words]) => why.startsWith(words))?.[1] ?? [thingIn(why)], orEmpty: /填写|输入/.test(why),
})
