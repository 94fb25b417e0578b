/** What residents can switch off in the settings. */
import { getStorage } from '@/platform/storage'

export const privacySwitches = {
  recommendation: '__privacy_personalized_recommend__',
  tracking: '__privacy_behavior_tracking__',
  offers: '__privacy_push_notification__',
}

/** Until somebody switches it off. */
export const isSwitchedOn = (name: keyof typeof privacySwitches) => getStorage(privacySwitches[name]) !== false
