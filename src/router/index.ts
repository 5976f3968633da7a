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
        // An update may have removed `more-pages` from the server. A reload finds the new version. Without the reload,
        // the home page would open instead of the wanted page.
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
