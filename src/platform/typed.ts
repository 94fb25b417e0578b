/** What was typed, for when the app must be left in the middle of it: each page finds its lines again when it opens anew. */
import { nextTick, type Ref } from 'vue'
import { getCurrentPages, onPageShow, type Page, topPage } from './navigation'
import { usePage } from './page'

const LINES = 'input:not([type=checkbox], [type=radio], [type=file], [type=range], [type=password]), textarea'
/** A form may wait for what the backend says. */
const WAITS = 10_000

type Lines = Record<string, string>
/** By the pages' addresses. */
export type Typed = Record<string, { lines: Lines; chosen?: unknown }>

/** The same for what the calling page lets one choose instead of type, such as a place on the map. */
export function keepChosen(choice: Ref) {
  usePage().refs.choice = choice
}

/** Each line by what it asks for. */
function linesOn({ refs }: Page): Map<string, HTMLInputElement> {
  const lines = new Map<string, HTMLInputElement>()
  for (const line of (refs.frame as HTMLElement | null)?.querySelectorAll<HTMLInputElement>(LINES) ?? []) {
    let name = `${line.ariaLabel ?? ''} ${line.placeholder}`
    while (lines.has(name)) name += '+'
    lines.set(name, line)
  }
  return lines
}

export const noteTyped = (): Typed => Object.fromEntries(getCurrentPages().map(page =>
  [page.url, { lines: Object.fromEntries([...linesOn(page)].flatMap(([name, { value }]) => value ? [[name, value]] : [])), chosen: (page.refs.choice as Ref | undefined)?.value }]))

/** Before the first page opens. */
export function typeAgain(typed: Typed) {
  onPageShow(async () => {
    const page = topPage()
    const known = page && typed[page.url]
    if (!known) return
    delete typed[page.url]
    await nextTick()
    if (known.chosen !== undefined) (page.refs.choice as Ref).value = known.chosen
    write(page, known.lines)
  })
}

function write(page: Page, lines: Lines) {
  const watcher = new MutationObserver(writeKnown)
  watcher.observe(page.refs.frame as HTMLElement, { childList: true, subtree: true })
  setTimeout(() => watcher.disconnect(), WAITS)
  writeKnown()

  function writeKnown() {
    for (const [name, line] of linesOn(page)) {
      if (!(name in lines)) continue
      line.value = lines[name]
      delete lines[name]
      line.dispatchEvent(new Event('input', { bubbles: true }))
    }
  }
}
