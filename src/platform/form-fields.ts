/** Leads whoever filled in a form to what it still lacks. */
import { topPage } from './navigation'

const FIELDS = '[data-field], label, [role=radiogroup], [role=group], [role=checkbox], .field'
const LINE = 'input:not([type=checkbox], [type=radio], [type=file], [type=range]), textarea'

const plain = (text: string) => text.replace(/[（）()*\s]/g, '')
const lineIn = (field: HTMLElement) => field.matches(LINE) ? field as HTMLInputElement : field.querySelector<HTMLInputElement>(LINE)
const nameOf = (field: HTMLElement) => plain(field.dataset.field ?? field.ariaLabel ?? field.textContent)

/** By what it is called, else by what its line asks for. */
const findField = (fields: HTMLElement[], name: string) => fields.find(field => nameOf(field).startsWith(name))
  ?? fields.find(field => nameOf(field).includes(name))
  ?? fields.find(field => lineIn(field)?.placeholder.includes(name))

/**
 * Shows the first field that has one of these names, else one whose line is empty: on the page, or on the panel above it.
 * A line to type in takes the cursor, anything else is marked until it is touched.
 */
export function showField({ names, orEmpty }: { names: string[]; orEmpty?: boolean }) {
  const form = [...document.querySelectorAll('.platform-panel')].at(-1) ?? topPage()?.refs.frame as HTMLElement | undefined
  const fields = [...form?.querySelectorAll<HTMLElement>(FIELDS) ?? []].filter(field => field.offsetParent && !field.closest('[inert]'))
  const field = names.map(name => findField(fields, plain(name))).find(Boolean) ?? (orEmpty ? fields.find(one => lineIn(one)?.value === '') : undefined)
  if (!field) return
  field.scrollIntoView({ block: 'center', behavior: 'smooth' })
  const line = lineIn(field)
  if (line) return line.focus({ preventScroll: true })
  field.dataset.missing = ''
  field.addEventListener('click', () => { delete field.dataset.missing }, { once: true })
}
