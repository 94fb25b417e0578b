/** Addresses of web pages that come from outside: scanned, or given to the page that shows them. */
import { appConfig } from './config'

/** Nothing where the text is no address. */
export function readAddress(text: string): URL | undefined {
  try {
    return new URL(text)
  } catch {
    return undefined
  }
}

/** Sites that the app trusts open within it. */
export const isTrusted = ({ protocol, hostname }: URL) =>
  protocol === 'https:' && appConfig.webHosts.some(host => hostname === host || hostname.endsWith(`.${host}`))
