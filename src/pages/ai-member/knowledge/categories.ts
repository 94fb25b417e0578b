/**
 * Pairs category values with their names; a value that isn't listed is shown as it is.
 */
export const catOptions = [
  { value: 'industry', name: '行业' },
  { value: 'service', name: '服务' },
  { value: 'rule', name: '规则' },
  { value: 'marketing', name: '营销' },
  { value: 'faq', name: '问答' },
]
export const catLabel = (category: string) => catOptions.find(({ value }) => value === category)?.name ?? category
