import { onHide, onShow, pageTimer } from '@/platform/page'

const MINUTE = 60_000

/** For a page that is left open on a counter: what others do reaches it without a message. It rests while the page is hidden. */
export function eachMinute(renew: () => unknown) {
  const { every, cancel } = pageTimer()
  let watch: ReturnType<typeof every> | undefined
  onShow(() => {
    cancel(watch)
    watch = every(MINUTE, () => void renew())
  })
  onHide(() => cancel(watch))
}
