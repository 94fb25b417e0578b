/** The strokes that every picture is made of. A subject is drawn around 0,0 and stands on the line y = 130. */

/** The colours of one variant: the ground behind, and what the subject wears. */
export interface Look { ground: [string, string]; main: string; deep: string; light: string; accent: string }
export type Drawing = (look: Look, variant: number) => string

export const disc = (x: number, y: number, radius: number, fill: string) => `<circle cx="${x}" cy="${y}" r="${radius}" fill="${fill}"/>`
export const oval = (x: number, y: number, width: number, height: number, fill: string) =>
  `<ellipse cx="${x}" cy="${y}" rx="${width}" ry="${height}" fill="${fill}"/>`
export const box = (x: number, y: number, width: number, height: number, fill: string, round = 0) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${round}" fill="${fill}"/>`
export const shape = (path: string, fill: string) => `<path d="${path}" fill="${fill}"/>`
export const line = (path: string, colour: string, width: number) =>
  `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`

export const ring = (x: number, y: number, radius: number, colour: string, width: number) =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="none" stroke="${colour}" stroke-width="${width}"/>`

export const at = (x: number, y: number, drawing: string, scale = 1, turn = 0) =>
  `<g transform="translate(${x} ${y})${turn ? ` rotate(${turn})` : ''}${scale === 1 ? '' : ` scale(${scale})`}">${drawing}</g>`
export const mirrored = (drawing: string) => `<g transform="scale(-1 1)">${drawing}</g>`
export const faded = (opacity: number, drawing: string) => `<g opacity="${opacity}">${drawing}</g>`
export const times = (count: number, draw: (index: number) => string) => Array.from({ length: count }, (_, index) => draw(index)).join('')
/** One drawing at several places, given as [x, y, turn]. */
export const scatter = (drawing: string, places: [x: number, y: number, turn?: number][], scale = 1) =>
  places.map(([x, y, turn]) => at(x, y, drawing, scale, turn)).join('')

export const pick = <Item>(items: Item[], variant: number): Item => items[variant % items.length]

export const gradient = (id: string, from: string, to: string, direction = 'x2="0" y2="1"') =>
  `<linearGradient id="${id}" ${direction}><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient>`

export const svg = (width: number, height: number, [from, to]: [string, string], content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">`
  + gradient('ground', from, to, 'x2="0.6" y2="1"')
  + `<rect width="${width}" height="${height}" fill="url(#ground)"/>${content}</svg>`
