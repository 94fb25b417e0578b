/** From 0 to 100: its length, and which kinds of characters it mixes. */
export function passwordStrength(password: string): number {
  const merits: [isThere: boolean, points: number][] = [
    [password.length >= 6, 20],
    [password.length >= 8, 20],
    [/[A-Z]/.test(password), 20],
    [/[a-z]/.test(password), 20],
    [/\d/.test(password), 10],
    [/[^A-Za-z\d]/.test(password), 10],
  ]
  return merits.reduce((sum, [isThere, points]) => sum + (isThere ? points : 0), 0)
}

export const strengthLook = (strength: number) =>
  strength < 40 ? { word: '弱', colour: 'text-bad' } : strength < 70 ? { word: '中', colour: 'text-warn' } : { word: '强', colour: 'text-accent' }
