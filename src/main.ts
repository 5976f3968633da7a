import { createApp } from 'vue'
import App from './App.vue'
import { reloadAfterUpdate } from '@/kit/reload-after-update'
import { moveFirstScreenIntoApp } from '@/kit/first-screen'
import { nextTask } from '@/kit/next-task'
import { preparePhone } from '@/kit/prepare-phone'
import { plugins } from './plugins'
import { startApp } from './start-app'
import { globalStore } from './store'
import { handleComponentError } from '@/utils/failed-tap'

/**
 * Starts the app. This is a function, since a top-level `await` would never end on phones: it would wait for files that
 * import this one, and these files would wait for the `await`.
 */
async function start() {
  window.addEventListener('vite:preloadError', reloadAfterUpdate)
  const app = createApp(App)
  app.config.errorHandler = handleComponentError
  await preparePhone()
  await nextTask()
  app.use(globalStore).use(plugins).mount('#app')
  moveFirstScreenIntoApp()
  await nextTask()
  startApp()
}
void start()
