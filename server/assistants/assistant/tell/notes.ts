/** What people ask of a neighbour's service or a post that was just told. */
import type { Fact } from '../../../tools/hearing/conditions'
import { type Note, noteWords } from '../community/notes'
import { linesThatAnswer } from '../find/line-that-answers'
import { questionOf } from '../hear/question'
import type { Answer } from '../reply'
import { calls } from './suggestions'

/** All of it, whatever they ask. What no line speaks of may be meant for something else. */
export const tellOfNote = (note: Note, text: string, fact: Fact = 'detail'): Answer => ({
  text: noteWords(note), suggestions: note.phone ? [calls(note.whom, note.phone)] : [],
  isMissing: fact === 'detail' && !linesThatAnswer(note.lines.map(text => ({ text, from: 'intro' })), questionOf(text.replace(note.title, ''))).length,
})
