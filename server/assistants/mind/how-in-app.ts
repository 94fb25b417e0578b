/** How something is done in the app, as a tool for the language model: the fixed answers under the questions that are most like its own. */
import { jsonSchema, tool } from 'ai'
import type { FixedAnswers } from '../fixed-answers'

/** How sure the listener is tells nothing of what nobody wrote about: the model sees the questions and judges. */
const MOST = 3

/** The rules speak of themselves, and of buttons that stand below their own answers alone. */
const OF_RULES = /我是按规则回答的小管家，?|点下面的?(?=[申发])/g

export const howInApp = <Topic extends { answers: object }>(fixed: FixedAnswers<Topic>, tell: (name: string, question: string) => string | undefined) => tool({
  description: '查App的说明书：某件事在App里怎么做、在哪里。用一句平常的话问，返回最像的三条；问的不是一回事，就是说明书里没有，照实说。',
  inputSchema: jsonSchema<{ question: string }>({ type: 'object', required: ['question'], properties: { question: { type: 'string' } } }),
  execute({ question }) {
    const found = fixed.likeliest(question, MOST).flatMap(name => {
      const answer = tell(name, question)
      return answer ? [{ question: name, answer: answer.replace(OF_RULES, '') }] : []
    })
    return found.length ? found : '说明书里没有'
  },
})
