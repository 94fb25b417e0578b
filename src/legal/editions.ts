import { operator } from './operator'

export interface Edition { version: string; since: string }

/** Who changes a text gives it a new number, and the day from which it holds: for residents a week away at least, as the home screen tells them of it until then. */
export const forBusiness: Edition = { version: '1.1', since: '2026年12月26日' }
export const forResidents: Edition = { version: '2.1', since: '2027年1月8日' }
export const privacy: Edition = { version: '2.1', since: '2026年12月26日' }

/** What people agree to with the privacy policy. Whoever else gets their questions makes it another one, and they are asked again. */
export const privacyEdition = [privacy.version, operator.modelCompany].filter(Boolean).join(' ')
