/** The look that the user chose, and its way onto the page on top. */
import { setDocumentClass, setNavigationBarColor } from '@/platform/appearance'
import { emit } from '@/platform/events'
import { getStorage, setStorage } from '@/platform/storage'
import { logger } from './log'

export const THEME_MODES = { CYBER: 'cyber', CLEAN: 'clean' } as const
export const FONT_SIZE_MODES = { NORMAL: 'normal', LARGE: 'large' } as const

export type ThemeMode = typeof THEME_MODES[keyof typeof THEME_MODES]
type FontSizeMode = typeof FONT_SIZE_MODES[keyof typeof FONT_SIZE_MODES]

const log = logger('utils/theme')

export const getThemeMode = () => getStorage<ThemeMode>('theme_mode') || THEME_MODES.CYBER
export const getFontSizeMode = () => getStorage<FontSizeMode>('font_size_mode') || FONT_SIZE_MODES.NORMAL

export function setThemeMode(theme: ThemeMode) {
  if (!Object.values(THEME_MODES).includes(theme)) return log.error('[Theme] 无效的主题:', theme)
  setStorage('theme_mode', theme)
  applyTheme()
}

export function setFontSizeMode(size: FontSizeMode) {
  if (!Object.values(FONT_SIZE_MODES).includes(size)) return log.error('[Theme] 无效的字号:', size)
  setStorage('font_size_mode', size)
  applyTheme()
}

/** The classes that select the style variables. Only the light theme has a large font. */
function themeClass(theme: ThemeMode, fontSize: FontSizeMode) {
  return `theme-${theme}${theme === THEME_MODES.CLEAN && fontSize === FONT_SIZE_MODES.LARGE ? ' font-large' : ''}`
}

/** The colours of the theme's pages: a bar in any other would lie on them as a strip. */
export function applyNavigationBarTheme(theme: ThemeMode) {
  setNavigationBarColor(theme === THEME_MODES.CLEAN
    ? { frontColor: '#16202e', backgroundColor: '#f5f7fa' }
    : { frontColor: '#e8f1ff', backgroundColor: '#04060d' })
}

export function applyTheme() {
  const theme = getThemeMode()
  const fontSize = getFontSizeMode()
  const classText = themeClass(theme, fontSize)
  setDocumentClass(classText)
  applyNavigationBarTheme(theme)
  emit('theme-changed', { theme, fontSize })
  log.log('[Theme] 已切换:', classText)
}
