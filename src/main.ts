import { createApp } from 'vue'
import App from './App.vue'
import { pageLoaders } from './pages'
import { routes } from './routes'
import './styles/main.css'

// In a task of its own, so that the phone can answer between reading the script and drawing the page.
setTimeout(() => createApp(App, { routes, pageLoaders }).mount('#app'))
