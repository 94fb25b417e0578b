import { createApp } from 'vue'
import App from './App.vue'
import { pageLoaders } from './pages'
import { bringsAnswer } from './platform/browser-history'
import { routes } from './routes'
import './styles/main.css'

// In a task of its own, so that the phone can answer between reading the script and drawing the page.
setTimeout(async () => {
  if (bringsAnswer()) await import('./utils/identity/wechat-return').then(({ goOnFromWechat }) => goOnFromWechat()).catch(console.error)
  createApp(App, { routes, pageLoaders }).mount('#app')
})
