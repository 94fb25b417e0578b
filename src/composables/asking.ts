import { reactive } from 'vue'

export interface Said { role: 'user' | 'ai'; content: string }

const MOST_REMEMBERED = 20

/**
 * A conversation with an adviser: one question at a time, each answered or excused.
 * `ask` gets the last turns, the new question among them, and gives the answer.
 */
export function useAsking(ask: (question: string, history: Said[]) => Promise<string>) {
  const talk = reactive({
    said: [] as Said[],
    input: '',
    waiting: false,
    type(text: string) { talk.input = text },
    async send(question = talk.input) {
      const asked = question.trim()
      if (!asked || talk.waiting) return
      talk.input = ''
      talk.waiting = true
      talk.said.push({ role: 'user', content: asked })
      const content = await ask(asked, talk.said.slice(-MOST_REMEMBERED)).catch(() => '网络异常，请稍后重试。')
      talk.said.push({ role: 'ai', content })
      talk.waiting = false
    },
  })
  return talk
}
export type Talk = ReturnType<typeof useAsking>
