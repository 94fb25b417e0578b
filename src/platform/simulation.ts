import { openPanel } from './dialogs'

/**
 * Asks the user how a phone service that a browser lacks shall answer.
 * `outcomes` maps each answer's name to its button; closing the panel counts as `dismissed`.
 */
export async function simulate<Outcome extends string>(
  service: string, outcomes: Record<Outcome, string>, dismissed: NoInfer<Outcome>, facts: Record<string, string> = {},
): Promise<Outcome> {
  const rows = Object.entries<string>(outcomes).map(([value, label]) => ({ value, label }))
  return await openPanel<Outcome>(() => import('./panels/SimulationPanel.vue'), { service, facts, outcomes: rows }) ?? dismissed
}
