/** The look of the page on top: the classes of the document and the colours of the navigation bar. */
export interface BarColors { frontColor: string; backgroundColor: string }

/** A colour of the theme as it is now, for drawings: `themeColor('accent')`. */
export const themeColor = (name: string) => getComputedStyle(document.body).getPropertyValue(`--${name}`).trim()

export function setDocumentClass(classText: string) {
  document.documentElement.className = classText
  document.body.className = classText
}

export function setNavigationBarColor({ frontColor, backgroundColor }: BarColors) {
  const { style } = document.documentElement
  style.setProperty('--bar-text', frontColor)
  style.setProperty('--bar-background', backgroundColor)
  document.querySelector('meta[name=theme-color]')?.setAttribute('content', backgroundColor)
}
