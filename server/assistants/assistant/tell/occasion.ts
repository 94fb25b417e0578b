/** What an answer is made of: who asked, what they look for, and what was found. */
import { isWork } from '../../../tools/hearing/needs'
import type { Asker } from '../asker'
import type { Finding } from '../find/find'
import type { Search } from '../hear/search'

export interface Occasion {
  asker: Asker
  search: Search
  finding: Finding
  /** Others were asked for than those shown. */
  more: boolean
}

/** Who is in a hurry hears first whom to call. */
export const hurried = ({ search: { asked } }: Occasion, phone: string | null | undefined) => phone && /赶紧|赶快|快点|快来|马上|立刻|急/.test(asked.text) ? `快打${phone}。` : ''

const PLACE = /[店馆院所站吧厅园场局处社班行]$/

/** What the town lacks: a place or some work in their own words, for what is broken or dirty is no name for who sees to it. */
export const lacking = ({ need, said }: Search): string => said && (need?.verb !== '找' || PLACE.test(said) || isWork(said) || need.called === '这种培训') ? `“${said}”` : need?.called ?? '这个'
