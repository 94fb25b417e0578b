/** Tags that follow from what a member has bought, by plain rules, which pages call the AI's. Nobody gives them: whoever fits carries them. */
import type { SQL } from 'drizzle-orm'
import { inStage, isRegular, isValued } from '../customers/standing'

export const rules: Record<string, { color: string; fits: (usualSpending: number) => SQL }> = {
  高价值: { color: '#FFB300', fits: isValued },
  高频常客: { color: '#00A86B', fits: isRegular },
  新会员: { color: '#0088FF', fits: () => inStage('new')! },
  沉睡: { color: '#FF8800', fits: () => inStage('dormant')! },
  流失: { color: '#FF5252', fits: () => inStage('lost')! },
}
