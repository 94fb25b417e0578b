import { ref } from 'vue'
import { onShow, pageListener, pageTimer } from '@/platform/page'

interface LoginSheetOptions {
  /** Whether what the page is for is being sent right now. */
  isUnderWay: () => boolean
  /** Does it again after the login. */
  goOn: () => Promise<unknown>
  /** Reads what belongs to whoever has logged in; `goesOn` says that the above follows. */
  onLogin: (goesOn: boolean) => void
}

const BEFORE_GOING_ON = 500

/**
 * A login in the middle of something, with `WxAuthModal`. Any call may find that the old one has ended;
 * only what was under way goes on after the new one, and only once: a login that ends at once would lead in a circle.
 */
export function useLoginSheet({ isUnderWay, goOn, onLogin }: LoginSheetOptions) {
  const { after } = pageTimer()
  const showAuthModal = ref(false)
  let waits = false
  let isGoingOn = false

  function askForLogin(toGoOn: boolean) {
    waits = toGoOn
    showAuthModal.value = true
  }

  // Nobody is asked while the page opens: they may only want to look.
  let isOpen = false
  onShow(() => { isOpen = true })
  pageListener('token-expired', () => {
    if (isOpen && !showAuthModal.value) askForLogin(isUnderWay() && !isGoingOn)
  })

  function closeAuthModal() {
    waits = false
    showAuthModal.value = false
  }

  function onAuthSuccess() {
    const goesOn = waits
    closeAuthModal()
    onLogin(goesOn)
    if (goesOn) after(BEFORE_GOING_ON, async () => {
      isGoingOn = true
      await goOn()
      isGoingOn = false
    })
  }
  return { showAuthModal, askForLogin, closeAuthModal, onAuthSuccess }
}
