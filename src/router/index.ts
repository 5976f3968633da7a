import { reloadAfterUpdate } from '@/kit/reload-after-update'
import { router, startRouter } from '@/kit/pages'
import { formHasValue } from '@/utils/form-has-value'
import { minCache } from '@/utils/min-cache'
import { guard, isForMembers } from './gate'
import { trackPageView } from './page-view'
import { mainPages } from './pages'

export const openFirstPage = () =>
  startRouter({
    records: mainPages,
    async moreRecords() {
      try {
        return (await import('./more-pages')).morePages
      } catch (error) {
        // Reloads the app, since an update may have removed the file, and a reload finds the new one. Otherwise, the
        // home page would open in place of the wanted page.
        if (!router.pages.length) await reloadAfterUpdate()
        throw error
      }
    },
    home: 'Index',
    cleanParams: formHasValue,
    guard,
    mayReturnTo: (page) => !isForMembers(page) || !!minCache.get('ut'),
    afterNavigation: trackPageView,
  })
