/**
 * Whether the browser has reloaded the app. False if the shopper has opened it, or has returned to it from another
 * site.
 */
export const isReloaded = (): boolean =>
  (performance.getEntriesByType('navigation')[0] as PerformanceNavigationTiming).type === 'reload'
