import { openPanel } from '@/platform/dialogs'
import type { Reply } from '@/types/reply'

/** Sends a phone number with its code. Where the number may have changed hands, its owner says whose account it leads to, and it is sent again with the answer; nothing without one. */
export async function askWhose<Answer extends Reply>(send: (said: { is_mine?: boolean }) => Promise<Answer>): Promise<Answer | undefined> {
  const reply = await send({})
  const { held_by: name } = reply as { held_by?: string }
  if (!name) return reply
  const is_mine = await openPanel<boolean>(() => import('@/components/WhoseAccount.vue'), { name })
  return is_mine === undefined ? undefined : send({ is_mine })
}
