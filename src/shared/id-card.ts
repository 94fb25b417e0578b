/** An identity card's number to show: the first six characters and what follows the fourteenth. */
export const maskIdCard = (number: string) => number.length < 15 ? number : `${number.slice(0, 6)}****${number.slice(14)}`
