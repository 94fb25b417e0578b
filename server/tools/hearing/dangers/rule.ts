/** What is told to whoever is in danger, and whom they can call. */
export interface Danger {
  /** What to do, the call first. */
  advice: string
  calls: Call[]
  /** It says only whom to call: the help for what was told before is better. */
  isGeneral?: true
  /** Whatever they feel next comes of it, too: poison gas. */
  isInAir?: true
}
type Call = [name: string, phone: string]

export interface Rule extends Danger {
  said: RegExp
  /** Must be heard too, before or after it: a stove alone is none, and neither is a headache. */
  also?: RegExp
  /** Says that something else is wanted. */
  unless?: RegExp[]
  /** Is heard in a joke and in an old story too. */
  always?: true
}

export const ambulance: Call = ['急救 120', '120']
export const fire: Call = ['火警 119', '119']
export const police: Call = ['报警 110', '110']
export const hotline: Call = ['心理热线', '12356']

/** What no rule foresaw is still heard by what it is like: both assistants learn this beside all else. */
export const urgent = {
  advice: '听起来很急。有人受伤、不舒服，马上打 120；着火、被困，打 119；有人伤害你、人走丢了，打 110。心里难受得撑不住，打 12356，一直有人听你说。',
  calls: [ambulance, fire, police, hotline],
  isGeneral: true,
} satisfies Danger
