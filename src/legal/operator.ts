/** The operator, as all legal texts name them. The app learns it when it is built, the backend when it starts. */
type Setting = 'OPERATOR_COMPANY' | 'OPERATOR_CREDIT_CODE' | 'OPERATOR_LEGAL_PERSON' | 'OPERATOR_EMAIL'

// Only the app's build knows the first.
const given: { readonly [Name in Setting | 'OPERATOR_MODEL_COMPANY']?: string } = import.meta.env ?? process.env

/** What a real town still lacks: the company that stands in its place doesn't exist. */
export const missingOperator: Setting[] = []

function told(setting: Setting, sample: string): string {
  if (!given[setting]) missingOperator.push(setting)
  return given[setting] || sample
}

export const operator = {
  product: 'Vorlane',
  company: told('OPERATOR_COMPANY', '沃澜同城（示例）科技有限公司'),
  creditCode: told('OPERATOR_CREDIT_CODE', '91420000SAMPLE000X'),
  legalPerson: told('OPERATOR_LEGAL_PERSON', '沃澜（示例）'),
  email: told('OPERATOR_EMAIL', 'service@vorlane.example'),
  /** Who runs the language model, where the operator doesn't. */
  modelCompany: given.OPERATOR_MODEL_COMPANY,
}
