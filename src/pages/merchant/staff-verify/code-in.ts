import { withoutPrefix } from '@/shared/counter-codes'

/** The code that was scanned: a link carries it as a field, any other text is the code itself. */
export function codeIn(scanned: string): string {
  if (!scanned.includes('http')) return withoutPrefix(scanned)
  try {
    const { searchParams } = new URL(scanned)
    return searchParams.get('verify_code') || searchParams.get('code') || scanned
  } catch {
    return scanned.trim()
  }
}
