import { appConfig } from './config'

/** The whole address of a picture or file: records name the backend's own by their path. */
export const mediaUrl = (path: string) => /^(https?|data|blob):/.test(path) ? path : appConfig.apiBaseUrl + path
