import type { Directive } from 'vue'

/** `v-grows`: a box to type in that is as high as its text. Most iPhones have to be told how high that is. */
export const vGrows: Directive<HTMLTextAreaElement> = CSS.supports('field-sizing', 'content')
  ? { created: box => box.style.setProperty('field-sizing', 'content') }
  : { mounted: fit, updated: fit }

function fit(box: HTMLTextAreaElement) {
  box.style.height = 'auto'
  if (box.value) box.style.height = `${box.scrollHeight + box.offsetHeight - box.clientHeight}px`
}
