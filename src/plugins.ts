import { defineAsyncComponent, type Plugin } from 'vue'
import { $u } from '@/utils/u'
import '@/components/press'

/** What every component finds without an import. */
export const plugins: Plugin = {
  install(app) {
    app.config.globalProperties.$u = $u
    app.component(
      'Icon',
      defineAsyncComponent(() => import('@/components/base/mIcon.vue')),
    )
    app.component(
      'PageLayers',
      defineAsyncComponent(() => import('@/shop/page/PageLayers.vue')),
    )
  },
}

declare module 'vue' {
  interface ComponentCustomProperties {
    $u: typeof $u
  }
}
