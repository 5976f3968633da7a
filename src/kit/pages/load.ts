import type { Component } from 'vue'
import { isDataSaverOn } from '../network'
import type { PageRecord } from './page'
import { allPageRecords } from './router'

const loaded = new Map<PageRecord, Component>()

/**
 * Returns the page's component. If its code is loaded already, returns it directly instead of a promise, so that the
 * page is rendered right after the tap.
 */
export function fetchPageComponent(record: PageRecord): Component | Promise<Component> {
  return (
    loaded.get(record) ??
    record.load().then((module) => {
      loaded.set(record, module.default)
      return module.default
    })
  )
}

/**
 * Calls `work` when the app has nothing else to do, but after 3 seconds at the latest. Where `requestIdleCallback` is
 * missing, as on iPhones, calls it after half a second.
 */
export const whenIdle: (work: () => void) => void =
  'requestIdleCallback' in window
    ? (work) => requestIdleCallback(work, { timeout: 3000 })
    : (work) => setTimeout(work, 500)

let hasFetched = false

/** Loads the code of the most visited pages in advance, one after another, while the app has nothing else to do. */
export function fetchLikelyPages(): void {
  if (hasFetched || isDataSaverOn()) return
  hasFetched = true
  whenIdle(async () => {
    try {
      for (const record of (await allPageRecords()).filter(({ isLikely }) => isLikely)) {
        await new Promise<void>(whenIdle)
        await fetchPageComponent(record)
      }
    } catch {
      hasFetched = false // the next visit to the home page loads them again
    }
  })
}
