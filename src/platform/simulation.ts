import { openPanel } from './dialogs'

/**
 * Asks the user how a phone service that a browser lacks shall answer.
 * Fails with a text when the question itself can't be fetched.
 * `outcomes` maps each answer's name to its button; closing the panel counts as `dismissed`.
 */
export async function simulate<Outcome extends string>(
  service: string, outcomes: Record<Outcome, string>, dismissed: NoInfer<Outcome>, facts: Record<string, string> = {},
): Promise<Outcome> {
  const panel = await import('./panels/SimulationPanel.vue').catch(() => { throw '网络异常，请检查网络后重试' })
  const rows = Object.entries<string>(outcomes).map(([value, label]) => ({ value, label }))
  return await openPanel<Outcome>(async () => panel, { service, facts, outcomes: rows }) ?? dismissed
}
