/** What to write to a customer who isn't content, and to who is. */
import type { Abilities } from '../ability'
import { fixed, says } from '../fixed'

const told = fixed.written('complaint')
const THANKS = '夸你的，可以这样回：“谢谢您特意来夸我们！您满意，我们就高兴，下次来跟我说一声！”不满意的，先说一声对不起，再说怎么改。在“客户消息”里发给他，或者下次见面说；评价下面不能回。'

export const complaints = {
  complaint: says({ ...told, 好评怎么回: THANKS }),
} satisfies Abilities
