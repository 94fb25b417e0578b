/** Who runs the app, as all legal texts name him. A deployment puts its own data here. */
export const operator = {
  product: 'Vorlane',
  company: '沃澜同城（示例）科技有限公司',
  creditCode: '91420000SAMPLE000X',
  legalPerson: '沃澜（示例）',
  email: 'service@vorlane.example',
}
