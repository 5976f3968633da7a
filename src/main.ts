import { createApp } from 'vue'
import App from './App.vue'
import { keepFirstScreen } from '@/kit/first-screen'
import { nextTask } from '@/kit/next-task'
import { startKit } from '@/kit/start'
import { plugins } from './plugins'
import { startApp } from './start-app'
import { globalStore } from './store'

const app = createApp(App)
app.config.errorHandler = (error) => console.error('App', 'onError', error)
await startKit()
await nextTask()
app.use(globalStore).use(plugins).mount('#app')
keepFirstScreen()
await nextTask()
startApp()
