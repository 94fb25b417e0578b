/** A newer version of the app, as the update dialog shows it. */
export interface VersionInfo {
  version: string
  changelog: string
  downloadUrl: string
  forceUpdate?: boolean
  /** SHA-256 of the package, in hexadecimal. */
  digest?: string
}
