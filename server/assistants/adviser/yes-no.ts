/** Who asks for a yes or no hears it first. */
import type { Asked } from './question'

/** "涨了吗" */
export const whether = ({ said }: Pick<Asked, 'said'>, isSo: boolean, [yes, no] = ['是的', '没有']): string => said.wants.yesNo ? `${isSo ? yes : no}，` : ''

/** "有人充值吗" */
export const thereIs = (asked: Pick<Asked, 'said'>, count: number): string => whether(asked, count > 0, ['有', '没有'])
