/** The sheet's choice of a birthday: roughly by decade and year, then to the day. */

export const decades = [
  { name: '70前', first: 1950, last: 1969 },
  { name: '70后', first: 1970, last: 1979 },
  { name: '80后', first: 1980, last: 1989 },
  { name: '90后', first: 1990, last: 1999 },
  { name: '00后', first: 2000, last: 2009 },
  { name: '10后', first: 2010, last: 2019 },
  { name: '其他', first: 2020, last: 2025 },
] as const

export type Decade = typeof decades[number]

export const yearsOf = ({ first, last }: Decade) => Array.from({ length: last - first + 1 }, (_, index) => first + index)

/** The same day in another year, else the middle of it; 29 February becomes the 28th where there is none. */
export function inYear(birthday: string, year: number): string {
  const day = birthday.slice(5) || '06-15'
  const isLeap = new Date(year, 1, 29).getMonth() === 1
  return `${year}-${day === '02-29' && !isLeap ? '02-28' : day}`
}
