/** What the app must know of its town before it pretends anything. */
import { isInWechat } from '@/platform/wechat'
import { furtherEndpoints } from '@/shared/further-endpoints'
import { apiGet } from './api'
import { accepted } from './reply'

let known: ReturnType<typeof ask> | undefined
const ask = async () => accepted(await apiGet(furtherEndpoints.town))

/** It stays the same for as long as the app is open, so it is asked once; fails with a text while nobody answers. */
export function aboutTown() {
  known ??= ask()
  known.catch(() => { known = undefined })
  return known
}

/** Whether the town began with the sample's people: only there the app pretends what a browser can't do. The backend asks its own `isSampleTown`. */
export const isSampleTown = async () => (await aboutTown()).is_sample

/** How people log in here. Only WeChat's own browser can ask WeChat. */
export async function wayIn(): Promise<'simulated' | 'wechat' | 'phone'> {
  const { is_sample, wechat_login } = await aboutTown()
  return is_sample ? 'simulated' : wechat_login && isInWechat() ? 'wechat' : 'phone'
}
