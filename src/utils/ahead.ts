/** What a card knows of a record goes ahead to the page that the card opens, so that it has something to draw at once. */
const ahead = new Map<string, unknown>()

export const sendAhead = (url: string, record: unknown) => ahead.set(url, record)

export function takeAhead<Row>(url: string): Row | undefined {
  const record = ahead.get(url) as Row | undefined
  ahead.delete(url)
  return record
}
