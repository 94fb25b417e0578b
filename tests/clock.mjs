/**
 * Tests live on a day of their own, a Wednesday morning in December, and from there the clock goes on.
 * So what passes today passes in a year. `sample/moments.test.ts` tries the true calendar.
 */
const BEGIN = Date.parse('2026-12-23T10:00:00+08:00')

/** Moves a process or a page by some milliseconds, once. */
export function moveClock(ahead) {
  if (Date.isMoved) return
  const now = () => trueNow() + ahead
  const trueNow = Date.now
  // `Date()` without `new` gives a text, as ever.
  globalThis.Date = new Proxy(Date, {
    construct: (Real, given, made) => Reflect.construct(Real, given.length ? given : [now()], made),
    apply: Real => new Real(now()).toString(),
    get: (Real, name) => name === 'now' ? now : name === 'isMoved' ? true : Reflect.get(Real, name),
  })
}

// Programs that tests start inherit both lines: they live in the same moment.
process.env.CLOCK_AHEAD ??= String(BEGIN - Date.now())
if (!process.env.NODE_OPTIONS?.includes(import.meta.url)) process.env.NODE_OPTIONS = `${process.env.NODE_OPTIONS ?? ''} --import=${import.meta.url}`.trim()

export const clockAhead = Number(process.env.CLOCK_AHEAD)
moveClock(clockAhead)
