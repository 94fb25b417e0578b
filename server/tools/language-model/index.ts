/** The language model that the operator gave the town: any server that speaks the chat-completions protocol. */
import type { Given, TownModel } from './town-model'

declare module '../../core/call' {
  interface Settings {
    /** Without it, and while it fails, plain rules answer and write. */
    languageModel?: TownModel
  }
}

export type { TownModel }

/** What speaks with it costs a start 0.3 seconds and 24 MB: a town without a model doesn't load it. */
export const openModel = async (given: Given): Promise<TownModel> => new (await import('./town-model')).TownModel(given)
