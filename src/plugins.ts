import type { Plugin } from 'vue'
import { lateComponent } from '@/kit/late-component'
import { fetchWithRetry } from '@/kit/network'
import { whenIdle } from '@/kit/pages'
import type { $u } from '@/utils/u'
import '@/components/press'

/**
 * Components and functions that are registered by name when the app starts. Other components need no line here, since
 * the build finds them by their file.
 */
export const plugins: Plugin = {
  install(app) {
    // `$u`, a set of helper functions for templates, loads later, since no template uses it yet.
    whenIdle(async () => {
      const { $u } = await fetchWithRetry(() => import('@/utils/u'))
      app.config.globalProperties.$u = $u
    })
    app.component(
      'Icon',
      lateComponent(() => import('@/components/base/mIcon.vue')),
    )
    app.component(
      'PageLayers',
      lateComponent(() => import('@/shop/page/PageLayers.vue')),
    )
  },
}

declare module 'vue' {
  interface ComponentCustomProperties {
    $u: typeof $u
  }
}
