import { type Ref, watch } from 'vue'
import { canPayHere, meetPayer } from '@/utils/identity/payer'

/** For a dialog in which one pays: WeChat says who that is while its page opens, and whoever can't pay here hears it before they choose anything. */
export function usePayDialog(open: Ref<boolean>) {
  void meetPayer()
  watch(open, isOpen => { if (isOpen) void canPayHere() })
}
