import { onMounted, onScopeDispose, type Ref } from 'vue'

const NEAR = 8

/**
 * Keeps a scroller at its end while its content grows, before the growth is drawn.
 * What stands at `mustStay` isn't pushed out of sight by that, if it still is in sight.
 * Who scrolls up is left alone until they are back at the end, or until `follow` brings them there.
 * The scroller must not scroll smoothly: on its way to the end it would drag the reader's finger along.
 */
export function useFollowEnd(scroller: Ref<HTMLElement | null>, content: Ref<HTMLElement | null>, mustStay: () => number | undefined = () => undefined) {
  let following = true
  let lastTop = 0

  function toEnd() {
    if (!following || !scroller.value) return
    const { scrollTop, scrollHeight } = scroller.value
    const start = mustStay() ?? scrollHeight
    scroller.value.scrollTop = scrollTop <= start ? start : scrollHeight
  }
  const sizes = new ResizeObserver(toEnd)
  onMounted(() => {
    sizes.observe(scroller.value!)
    sizes.observe(content.value!)
  })
  onScopeDispose(() => sizes.disconnect())

  /** For the scroller's scroll events. */
  function onScroll() {
    const { scrollTop, clientHeight, scrollHeight } = scroller.value!
    if (scrollTop + clientHeight >= scrollHeight - NEAR) following = true
    else if (scrollTop < lastTop) following = false
    lastTop = scrollTop
  }

  /** At once: the event of a finger that scrolled just before would end it again. */
  function follow() {
    following = true
    toEnd()
  }
  return { onScroll, follow }
}
