/** Two questions may find the same line: of the first answer only its yes or no is left then. */
export function saidOnce(text: string): string {
  const lines = text.split('\n')
  const isToldBy = (parts: string[], line: string, other: string, isBefore: boolean) => (other.length > line.length || isBefore) && parts.every(part => other.includes(part))
  return lines.flatMap((line, at) => {
    const [, first = '', body = line] = /^([^：，。·“]{1,4})：(.+)$/.exec(line) ?? []
    const parts = body.split(/[，：。]/).filter(Boolean)
    return parts.length && (at || first) && lines.some((other, index) => index !== at && isToldBy(parts, line, other, index < at)) ? first && `${first}。` || [] : line
  }).join('\n')
}
