import { appConfig } from './config'

/** The whole address of a picture or file: records name the backend's own by their path. */
export const mediaUrl = (path: string) => /^(https?|data|blob):/.test(path) ? path : appConfig.apiBaseUrl + path

/** True for a picture that is on this phone and wasn't sent yet. */
export const isLocal = (path: string) => path.startsWith('blob:')

/** The picture of a shared page: of what it shows, else the app's own. */
export const sharePicture = (path?: string) => path ? mediaUrl(path) : appConfig.shareImage
