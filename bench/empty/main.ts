/** An empty page of the same tools: what the app's figures are held against. */
import { createApp, h } from 'vue'

createApp({ render: () => h('main', { class: 'page' }, 'ready') }).mount('#app')
