/** What to write to a customer who isn't content, or who asks what a doctor should tell. */
import type { Abilities } from '../ability'
import { fixed, says } from '../fixed'
import type { Question } from '../question'

const REPLY = /怎么(?:回(?!事)|答|(?:跟|和|对)?[他她]?(?:说|讲|解释))|(?:帮|替)我[^，,]{0,3}回|回[他她一]/
const UNWELL = /发?麻|[疼痛晕]|孕|血压|过敏|发烧|受伤|扭[到伤了]|骨折|手术|心脏|伤口/

/** "客人问怀孕能不能按，怎么回" */
export const toDoctor = ({ words }: Question): string | undefined => REPLY.test(words) && UNWELL.test(words) && /能不能|可不可以|能.{0,6}[吗不]/.test(words)
  ? '别急着接，身体的事问医生。可以这样说：“您好，这个先去医院看看，医生说可以了您再来，身体要紧。”' : undefined

const told = fixed.written('complaint')
const THANKS = '夸你的，可以这样回：“谢谢您特意来夸我们！您满意，我们就高兴，下次来跟我说一声！”不满意的，先说一声对不起，再说怎么改。在“客户消息”里发给他，或者下次见面说；评价下面不能回。'

/** Whoever isn't content is never thanked for praise. */
const UNHAPPY = /不(?!错|用|得了|知道|怎么|会|能|要|好意思)|没(?!想到|话说|回)|太(?!好|棒|香|满意|喜欢)|差|(?<!不)错|嫌|投诉|骂|退|赔|抱怨|生气|难[吃喝受看]|[一二三]星|等了|[凉冷硬臭脏乱慢]/

export const complaints = {
  complaint: says({ ...told, 好评怎么回: ({ words }) => UNHAPPY.test(words) ? told.客人不满意怎么办 : THANKS }),
} satisfies Abilities
