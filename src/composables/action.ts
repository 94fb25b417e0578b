import { hasInjectionContext, inject, onScopeDispose, ref } from 'vue'
import { closePage, isOpen } from '@/platform/navigation'
import { closeOnBack, pageKey, pageTimer } from '@/platform/page'
import { isOffline } from '@/platform/system'
import { showBusy } from '@/platform/tapped'
import type { Reply } from '@/types/reply'
import { doneBefore, failureText, succeeded } from '@/utils/reply'
import { type Question, ui } from '@/utils/ui'

type Text<From extends unknown[]> = string | ((...from: From) => string | undefined)

interface ActionOptions<Args extends unknown[], Answer extends Reply | true> {
  /** Does it. `true` means done without a reply; a `void` answer means that the user's input didn't pass, and was told so. */
  run: (...args: Args) => Promise<Answer | void | undefined>
  /** Asked first, if there is anything to ask; only a "yes" goes on. */
  ask?: Question | ((...args: Args) => Question | undefined)
  /** The loading text, which holds the whole page; without it, what was tapped shows that it is busy. */
  loading?: string
  isSuccess?: (reply: Answer & Reply) => boolean
  /** The toast after success; a function may take it from the reply. */
  success?: Text<[reply: Answer, ...args: Args]>
  /** The toast after a refusal that gives no reason, and where no answer came, unless `lost` says so in other words. */
  failure?: string
  lost?: string
  onSuccess?: (reply: Answer, ...args: Args) => void | Promise<void>
  onFailure?: (cause: unknown, ...args: Args) => void
  /** Leaves the page this many ms after success; until then the action can't run again. */
  leaveAfter?: number
  /** Nobody goes back before the answer, which says what is said only once. It needs a loading text. */
  holdsPage?: boolean
}

/**
 * Something that must happen once: from the tap until the page has left or the action has failed,
 * further taps do nothing. A refusal is told in the server's words and changes nothing on the page.
 * Who has left the page meanwhile hears no more of it, and is led nowhere: what must follow in any case belongs to `run`.
 */
export function useAction<Args extends unknown[], Answer extends Reply | true = Reply>(options: ActionOptions<Args, Answer>) {
  const { ask, isSuccess = succeeded, failure = '操作失败' } = options
  const busy = ref(false)
  const { after } = pageTimer()
  const page = hasInjectionContext() ? inject(pageKey, undefined) : undefined
  let isLoading = false
  // Whoever goes back doesn't wait for what they left.
  onScopeDispose(endLoading)

  function endLoading() {
    if (isLoading) ui.hideLoading()
    isLoading = false
  }
  const hasLeft = () => page !== undefined && !isOpen(page)
  if (options.holdsPage) closeOnBack(() => busy.value, () => {})

  async function run(...args: Args): Promise<boolean> {
    if (busy.value) return false
    busy.value = true
    let leaving = false
    let endBusy = () => {}
    try {
      const question = typeof ask === 'function' ? ask(...args) : ask
      if (question && !await ui.confirm(question)) return false
      if (!options.loading) endBusy = showBusy()
      const reply = await perform(args)
      if (!reply || hasLeft()) return Boolean(reply)
      const text = doneBefore(reply) ?? (typeof options.success === 'function' ? options.success(reply, ...args) : options.success)
      if (text) ui.showToast(text, { icon: 'success' })
      await options.onSuccess?.(reply, ...args)
      if (page && options.leaveAfter !== undefined) {
        leaving = true
        after(options.leaveAfter, () => closePage(page))
      }
      return true
    } finally {
      endBusy()
      if (!leaving) busy.value = false
    }
  }

  /** Gives the reply when it went well; tells the user when it didn't. */
  async function perform(args: Args): Promise<Answer | void> {
    try {
      const reply = await whileLoading(() => options.run(...args))
      if (reply && reply !== true && !isSuccess(reply)) throw reply
      return reply
    } catch (cause) {
      if (hasLeft()) return
      const text = failureText(cause, failure, options.lost)
      ui.showToast(isOffline() && /失败|错误|异常/.test(text) && !text.includes('网络') ? `${text}，请检查网络` : text)
      options.onFailure?.(cause, ...args)
    }
  }

  async function whileLoading<Result>(work: () => Promise<Result>): Promise<Result> {
    if (!options.loading) return work()
    ui.showLoading(options.loading)
    isLoading = true
    try {
      return await work()
    } finally {
      endLoading()
    }
  }

  return { run, busy }
}
