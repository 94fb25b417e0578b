import { operator } from './operator'

export interface Edition { version: string; since: string }

export const first: Edition = { version: '1.0', since: '2026年1月1日' }
export const second: Edition = { version: '2.0', since: '2026年8月8日' }

/** What people agree to with the privacy policy. Whoever else gets their questions makes it another one, and they are asked again. */
export const privacyEdition = [second.version, operator.modelCompany].filter(Boolean).join(' ')
