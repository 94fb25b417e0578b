/** What the phone says of itself. */
import { version as builtVersion } from '../../package.json'
import { openPanel } from './dialogs'
import { getStorage, setStorage, storedId } from './storage'

type Platform = 'android' | 'ios' | 'harmonyos'
interface DeviceInfo { platform: Platform; osName: string; deviceId: string }

/** The app's part of the screen, in pixels. */
export const getWindowInfo = () => ({
  statusBarHeight: styleLength('--status-bar'),
  windowWidth: Math.min(innerWidth, styleLength('--phone-width')),
  windowHeight: innerHeight,
  pixelRatio: devicePixelRatio,
})

export function getDeviceInfo(): DeviceInfo {
  const platform = platformOf(navigator.userAgent)
  return { platform, osName: platform, deviceId: storedId('system.device', 'web', 10) }
}

/** A computer, on which one only tries the app, counts as an Android phone. An iPad calls itself a Macintosh. */
const platformOf = (userAgent: string): Platform =>
  /iPhone|iPad/.test(userAgent) || /Macintosh/.test(userAgent) && isPhone() ? 'ios' : /HarmonyOS/.test(userAgent) ? 'harmonyos' : 'android'

/** A computer neither dials nor has a map of its own. */
export const isPhone = () => matchMedia('(pointer: coarse)').matches

/** Gives the keyboard's place to what comes next. A computer has none on its screen, and goes on typing. */
export function hideKeyboard() {
  if (isPhone() && document.activeElement instanceof HTMLElement) document.activeElement.blur()
}

/** Somebody is in the middle of a text. */
export const isTyping = () => document.activeElement?.matches('input, textarea') ?? false

const UPDATE = 'system.update'

/** The version of the installed app, as the runtime tells it: what an update brought counts until there is another build. */
export async function getInstalledVersion(): Promise<string> {
  const update = getStorage<{ version: string; over: string }>(UPDATE)
  return update?.over === builtVersion ? update.version : builtVersion
}

export const setInstalledVersion = (version: string) => setStorage(UPDATE, { version, over: builtVersion })

/** The address that served the app. */
export const ownOrigin = () => location.origin

/** The phone itself says that it has no network. */
export const isOffline = () => !navigator.onLine

/** A phone dials; a computer shows the number. */
export async function makePhoneCall(phoneNumber: string) {
  if (isPhone()) location.href = `tel:${encodeURIComponent(phoneNumber)}`
  else await openPanel(() => import('./panels/NotePanel.vue'), { title: '拨打电话', facts: { 号码: phoneNumber } })
}

/** True where the user asks for less to be fetched. */
export const savesData = () => (navigator as { connection?: { saveData?: boolean } }).connection?.saveData === true

/** From its second start on the app opens without a line. Whoever saves data keeps only what they open. */
export async function keepAppOnPhone() {
  if (!import.meta.env.PROD || savesData()) return
  const kept = await navigator.serviceWorker?.register('/service-worker.js').catch(error => console.error('[platform] the app does not stay on the phone:', error))
  // Who never closes the app has its next build ready all the same. Without a line it comes another time.
  await kept?.update().catch(() => {})
}

/** Resolves when the phone has nothing better to do. */
export const whenIdle = () => new Promise<void>(resolve => {
  if ('requestIdleCallback' in window) requestIdleCallback(() => resolve(), { timeout: 2000 })
  else setTimeout(resolve, 50)
})

export function vibrate(strength: 'short' | 'medium' | 'heavy' = 'short') {
  navigator.vibrate?.({ short: 15, medium: 30, heavy: 60 }[strength])
}

/** The number on the app's icon; 0 takes it away. */
export function setAppBadge(count: number) {
  void navigator.setAppBadge?.(count)
}

export async function setClipboard(text: string) {
  if (navigator.clipboard) return navigator.clipboard.writeText(text)
  // An app that is served without encryption has only the old way.
  const field = document.createElement('textarea')
  field.value = text
  document.body.append(field)
  field.select()
  const copied = document.execCommand('copy')
  field.remove()
  if (!copied) throw '复制失败'
}

/** The phone asks first whether the other app may open. */
const OPENS_WITHIN = 2500

/** Opens another app by its link; false when it isn't on the phone. A browser can't look for it: who still sees this app after a moment didn't leave. */
export function openApp(link: string): Promise<boolean> {
  return new Promise(resolve => {
    const patience = setTimeout(end, OPENS_WITHIN)
    function end() {
      clearTimeout(patience)
      document.removeEventListener('visibilitychange', end)
      resolve(document.hidden)
    }
    document.addEventListener('visibilitychange', end)
    location.href = link
  })
}

/** A length of the phone as the styles know it, in pixels. */
const styleLength = (name: string) => parseFloat(getComputedStyle(document.documentElement).getPropertyValue(name))

/** Hands an address to the phone's own browser. */
export function openInBrowser(url: string) {
  window.open(url, '_blank', 'noopener')
}
