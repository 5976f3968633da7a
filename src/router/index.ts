import { startRouter } from '@/kit/pages'
import { formHasValue } from '@/utils/form-has-value'
import { minCache } from '@/utils/min-cache'
import { guard, isForMembers } from './gate'
import { recordPageView } from './page-view'
import { mainPages } from './pages'

export const openFirstPage = () =>
  startRouter({
    records: mainPages,
    moreRecords: () => import('./more-pages').then(({ morePages }) => morePages),
    home: 'Index',
    cleanParams: formHasValue,
    guard,
    isOpen: (page) => !isForMembers(page) || !!minCache.get('ut'),
    after: recordPageView,
  })
