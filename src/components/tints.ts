/** What a tint tells: goods orange, people blue, money green, coupons and cards red, advice and reach violet, other shops cyan, settings grey. */
export type Tint = 'blue' | 'green' | 'orange' | 'red' | 'violet' | 'cyan' | 'grey'

export const tintClasses: Record<Tint, string> = {
  blue: 'text-blue', green: 'text-green', orange: 'text-orange', red: 'text-red', violet: 'text-violet', cyan: 'text-cyan', grey: 'text-muted',
}

/** What a colour says of a figure or state. */
export type Tone = 'money' | 'good' | 'warn' | 'bad' | 'accent'

export const toneClasses: Record<Tone, string> = { money: 'text-money', good: 'text-good', warn: 'text-warn', bad: 'text-bad', accent: 'text-accent' }
