/** What the app does in a shop's name: the cruise by its rules, plans that the merchant agreed to, and the cockpit over both. */
export { commandAnswers } from './command'
export { cruiseAnswers } from './cruise'
export { planAnswers } from './plans'
