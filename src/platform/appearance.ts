/** The look of the page on top: the classes of the document and the colours of the navigation bar. */
interface BarColors { frontColor: string; backgroundColor: string }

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
