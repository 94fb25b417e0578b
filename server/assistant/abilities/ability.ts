/**
 * What the assistant can do besides looking for things. To teach it something, write it into the file of its subject: questions as residents type them, the more kinds the better, and a function that answers.
 * Words that it doesn't know yet belong into `hearing/lexicon.ts`, things that people look for into `needs.ts`.
 */
import type { ChatSuggestion } from '../../../src/types/chat'
import type { Danger } from '../../hearing/danger'
import type { Hearable } from '../../hearing/listener'
import type { Answer } from '../answer'
import type { Asker } from '../asker'
import { calls } from '../suggestions'

export interface Ability extends Hearable { answer: (asker: Asker, question: string) => Answer }

export const says = (asked: string, text: string, ...suggestions: ChatSuggestion[]): Ability => ({ asked, answer: () => ({ text, suggestions }) })

export const inDanger = ({ advice, calls: phones }: Danger): Answer => ({ text: advice, suggestions: phones.map(([whom, phone]) => calls(whom, phone)) })
