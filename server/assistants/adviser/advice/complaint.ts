/** What to write to a customer who isn't content, and to who is. */
import type { Abilities } from '../ability'
import { fixed, says } from '../fixed'

const told = fixed.written('complaint')
const THANKS = '夸你的，可以这样回：“谢谢您特意来夸我们！您满意，我们就高兴，下次来跟我说一声！”不满意的，先说一声对不起，再说怎么改。在“客户消息”里发给他，或者下次见面说；评价下面不能回。'

/** Whoever isn't content is never thanked for praise. */
const UNHAPPY = /不(?!错|用|得了|知道|怎么|会|能|要|好意思)|没(?!想到|话说|回)|太(?!好|棒|香|满意|喜欢)|差|(?<!不)错|嫌|投诉|骂|退|赔|抱怨|生气|难[吃喝受看]|[一二三]星|等了|[凉冷硬臭脏乱慢]/

export const complaints = {
  complaint: says({ ...told, 好评怎么回: ({ words }) => UNHAPPY.test(words) ? told.客人不满意怎么办 : THANKS }),
} satisfies Abilities
