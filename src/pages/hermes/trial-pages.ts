import type { PageName } from '@/kit/pages'
import type { TrialFooterEntry } from './components/TrialFooter.vue'

/**
 * Bottom bar of the pages `HermesTrialReport` and `HermesMyTrial`. The home page of trials has another bar, which the
 * retailer designs.
 */
export const trialBarEntries: (TrialFooterEntry & { page: PageName })[] = [
  { text: '精选', icon: 'home', pagePath: 1, page: 'HermesTrial' },
  { text: '试用报告', icon: 'order', pagePath: 2, page: 'HermesTrialReport' },
  { text: '我的试用', icon: 'head', pagePath: 3, page: 'HermesMyTrial' },
]
