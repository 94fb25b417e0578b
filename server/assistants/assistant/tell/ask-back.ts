/** Asks back instead of guessing: a few chips say what may have been meant. */
import { openers } from '../abilities/talk'
import type { Unclear } from '../hear/resident-means'
import { residents } from '../hear/wishes'
import type { Answer } from '../reply'
import { askButton } from './suggestions'

export function askBack({ why, likely }: Pick<Unclear, 'why' | 'likely'>): Answer {
  if (why === 'unnamed') return { text: '说的是哪一家？告诉我店名，或者先让我找几家。', suggestions: openers, isUnclear: true }
  const chips = likely.map(wish => askButton(residents.offer(wish)))
  return { isUnclear: true, ...chips.length ? { text: '没太听明白，你是想问这个吗？', suggestions: chips } : { text: '没太听明白。说个店名、想吃的，或者要修的东西，我就能找。', suggestions: openers } }
}
