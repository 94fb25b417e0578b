/** A model may ask its tools for anything, at any length and without an end: nobody else in the town waits for that. */
import { asSchema, type ToolSet } from 'ai'
import { ownTurn } from '../../core/turns'
import { LONGEST } from '../../tools/hearing/words'
import { checked } from './checked'

/** For one answer; no question needs more. */
const MOST_CALLS = 20
const MOST_WORDS = 10

const short = (input: unknown): unknown => JSON.parse(JSON.stringify(input), (_, value: unknown) =>
  typeof value === 'string' ? value.slice(0, LONGEST) : Array.isArray(value) ? value.slice(0, MOST_WORDS) : value)

/** Others are answered between two of its calls. What a tool can't read is refused, and the model writes it otherwise. */
export function modest(tools: ToolSet): ToolSet {
  let calls = 0
  return Object.fromEntries(Object.entries(tools).map(([name, tool]) => [name, {
    ...tool,
    async execute(input: unknown, options: Parameters<NonNullable<typeof tool.execute>>[1]): Promise<unknown> {
      if (++calls > MOST_CALLS) return '查得够多了，用已经查到的回答'
      await ownTurn()
      const given = checked(await asSchema(tool.inputSchema).jsonSchema, short(input))
      return 'error' in given ? given : tool.execute!(given.input, options)
    },
  }]))
}
