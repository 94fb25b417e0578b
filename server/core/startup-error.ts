/** Why the town can't start, in a sentence for whoever runs it. Nothing was changed. */
export class StartupError extends Error {}
