/** What to write to a customer who isn't content, and to who is. */
import type { Abilities } from '../ability'
import { fixed, says } from '../fixed'

const told = fixed.written('complaint')
const THANKS = '夸你的，可以这样回：“谢谢您特意来夸我们！您满意，我们就高兴，下次来跟我说一声！”不满意的，先说一声对不起，再说怎么改。在“客户消息”里发给他，或者下次见面说；评价下面不能回。'

export const complaints = {
  complaint: says({ ...told, 好评怎么回: THANKS }),
} satisfies Abilities

const SAID = /(?:客人|顾客|客户|有人|[他她])们?(?:说|嫌|讲|反映)(?!.*(?:想|要|能不能|好[吃喝看]|谢))([^，,\s]{2,})/

/** "有个客人说鸡蛋碎了两个，怎么回他": for what no answer was written, one is sorry in the customer's words. */
export function sorryFor(words: string): string | undefined {
  const [, what] = SAID.exec(words) ?? []
  return what && `可以这样回：“真对不起，${what}，是我们没做好。您看是给您补上，还是退给您？”`
}
