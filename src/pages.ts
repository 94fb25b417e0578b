/** How each page comes to the phone: when it is opened. The one that the app starts with comes with the app. */
import type { Component } from 'vue'
import type { PageLoader } from '@/platform/navigation'
import { routes } from './routes'

const pages: Record<string, PageLoader> = import.meta.glob<{ default: Component }>([
  './pages/*/*.vue', './pages/merchant/payment/*.vue', '!./pages/chat/chat.vue',
])

export const pageLoaders: Record<string, PageLoader> = Object.fromEntries(routes.map(({ path }) => [path, pages[`./${path}.vue`]]))
