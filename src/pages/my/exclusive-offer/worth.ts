/** The parts of a `Ticket` in a ready-made text: "满39元可用 ¥6" is ¥6 with its condition below, "¥15，省3元" is ¥15 with what it saves. */
export function worthIn(text: string): { value: string; before?: string; unit?: string; kind?: string } {
  const [found, yuan, rate] = /¥\s*([\d.]+)|([\d.]+)\s*折/.exec(text) ?? []
  if (!found) return { value: text }
  const kind = text.replace(found, '').replace(/^[\s，,·]+|[\s，,·]+$/g, '')
  return yuan ? { before: '¥', value: yuan, kind } : { value: rate, unit: '折', kind }
}
