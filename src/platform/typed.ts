/** What was typed, for when the app must be left in the middle of it: each page finds its lines again when it opens anew. */
import { nextTick } from 'vue'
import { getCurrentPages, onPageShow, type Page, topPage } from './navigation'

const LINES = 'input:not([type=checkbox], [type=radio], [type=file], [type=range], [type=password]), textarea'
/** A form may wait for what the backend says. */
const WAITS = 10_000

type Lines = Record<string, string>
/** By the pages' addresses. */
export type Typed = Record<string, Lines>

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
  [page.url, Object.fromEntries([...linesOn(page)].flatMap(([name, { value }]) => value ? [[name, value]] : []))]))

/** Before the first page opens. */
export function typeAgain(typed: Typed) {
  onPageShow(async () => {
    const page = topPage()
    const lines = page && typed[page.url]
    if (!lines) return
    delete typed[page.url]
    await nextTick()
    write(page, lines)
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
