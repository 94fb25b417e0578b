import { getStorage, removeStorage } from '@/platform/storage'
import { ownOrigin } from '@/platform/system'
import { apiEndpoints } from '../shared/endpoints'

/** The backends, set when the app is built; by default the one that serves the app. */
export const REMOTE_API_BASE_URL: string = import.meta.env.VITE_REMOTE_API_BASE_URL || ownOrigin()
export const LOCAL_API_BASE_URL: string = import.meta.env.VITE_LOCAL_API_BASE_URL || 'http://127.0.0.1:8091'

/** Where the app's own sounds and pictures lie. */
export const FILES_BASE_URL: string = import.meta.env.VITE_FILES_BASE_URL || `${ownOrigin()}/static`
/** The service that reads a text aloud; by default the backend does. */
export const ONLINE_SPEECH_URL: string = import.meta.env.VITE_ONLINE_SPEECH_URL || `${REMOTE_API_BASE_URL}/api/speech`

/** The service that draws the codes of staff; by default the backend does. */
export const CODE_PICTURE_URL: string = import.meta.env.VITE_CODE_PICTURE_URL || REMOTE_API_BASE_URL

export type ApiMode = 'remote' | 'local' | 'dual'

const getApiMode = () => getStorage<ApiMode>('api_mode') || 'remote'

/** Always the deployment's local base: another stored address is dropped at its first read. */
function getLocalApiUrl(): string {
  const stored = getStorage('local_api_url')
  if (stored && stored !== LOCAL_API_BASE_URL) removeStorage('local_api_url')
  return LOCAL_API_BASE_URL
}

const socketUrl = (path: string) => appConfig.apiBaseUrl.replace(/^http/, 'ws') + path

/** The app's one configuration record. Getters are worked out at each read, so a change of mode counts at once. */
export const appConfig = {
  siteId: 7,
  siteName: 'Ziroba同城',
  encKey: import.meta.env.VITE_ENC_KEY ?? '',
  pageSize: 10,
  /** Shown with a shared page that has no picture of its own. */
  shareImage: import.meta.env.VITE_SHARE_IMAGE || '/static/icons/app.svg',

  get apiMode() { return getApiMode() },
  get apiBaseUrl() { return getApiMode() === 'local' ? getLocalApiUrl() : REMOTE_API_BASE_URL },
  get remoteApiBaseUrl() { return REMOTE_API_BASE_URL },
  get localApiBaseUrl() { return getLocalApiUrl() },
  get wsUrl() { return socketUrl('/ws/payment') },
  get speechWsUrl() { return socketUrl('/ws/speech') },

  apiEndpoints,

  miniProgram: {
    appId: import.meta.env.VITE_MINI_PROGRAM_APP_ID ?? 'wx-vorlane-local',
  },

  categoryMap: {
    奶茶咖啡: 17,
    蛋糕甜品: 16,
    教育培训: 15,
    亲子母婴: 14,
    美食餐饮: 1,
    生活服务: 2,
    休闲娱乐: 3,
    购物零售: 4,
  },

  /** The city whose name the app knows by its code. */
  get homeCity() {
    const [code, name] = (import.meta.env.VITE_HOME_CITY ?? '421200 咸宁').split(' ')
    return { code, name }
  },

  /** Whose pages the app shows inside itself: its own, its backend's, and those that the deployment names. */
  get webHosts() {
    const own = [ownOrigin(), REMOTE_API_BASE_URL].map(address => new URL(address).hostname)
    return [...own, ...(import.meta.env.VITE_WEB_HOSTS ?? 'open.weixin.qq.com').split(',')]
  },

  /** Payment announcements whose clips fail go to the online speech service before the phone's own voice. */
  ttsConfig: { enabled: true } as { enabled?: boolean; per?: number; spd?: number; pit?: number; vol?: number } | undefined,
}
