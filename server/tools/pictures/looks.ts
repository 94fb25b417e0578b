import type { Look } from './shapes'

/** Middle tones, so that a picture sits well on a dark page and on a light one. */
export const looks: Look[] = [
  { ground: ['#ffe7b3', '#f4b860'], main: '#d94f30', deep: '#a9351c', light: '#fff3dc', accent: '#2f8f83' },
  { ground: ['#c8efe9', '#66bcbf'], main: '#f0784f', deep: '#c5522d', light: '#fff6ea', accent: '#1f6f86' },
  { ground: ['#f8d5e2', '#dd8fb2'], main: '#7a52ab', deep: '#573684', light: '#fff2f8', accent: '#f5b83d' },
  { ground: ['#e2f1c6', '#94c572'], main: '#2f7f6d', deep: '#1d5b4e', light: '#fbfbe6', accent: '#ee7b3c' },
  { ground: ['#d3e6ff', '#82b2ec'], main: '#f2a53a', deep: '#c97c18', light: '#fff9ec', accent: '#dc4f4a' },
  { ground: ['#ffd9cd', '#f19a84'], main: '#2f7fa3', deep: '#1d5a78', light: '#f2fbff', accent: '#ffcf5c' },
  { ground: ['#e0dbfb', '#a095e0'], main: '#ec6a6a', deep: '#bd4549', light: '#fff4f0', accent: '#3aa28d' },
  { ground: ['#5a6aa3', '#2c3563'], main: '#f0894a', deep: '#bf5f28', light: '#ffeccf', accent: '#56c1b5' },
]
