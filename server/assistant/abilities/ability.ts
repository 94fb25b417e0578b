/** What the assistant can do besides looking for things. By which questions it knows an ability stands in `hearing/questions/residents`, under the same name. */
import type { ChatSuggestion } from '../../../src/types/chat'
import type { Danger } from '../../hearing/danger'
import type { Answer } from '../answer'
import type { Asker } from '../asker'
import { calls } from '../suggestions'

export interface Ability { answer: (asker: Asker, question: string) => Answer }

export const says = (text: string, ...suggestions: ChatSuggestion[]): Ability => ({ answer: () => ({ text, suggestions }) })

export const inDanger = ({ advice, calls: phones }: Danger): Answer => ({ text: advice, suggestions: phones.map(([whom, phone]) => calls(whom, phone)) })
