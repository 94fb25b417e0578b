/** What the app does in a shop's name: the cruise by its rules, plans that the merchant agreed to, and the cockpit over both. */
export { cockpitAnswers } from './cockpit'
export { cruiseAnswers } from './cruise'
export { planAnswers } from './plans'
