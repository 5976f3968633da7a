import type { Component } from 'vue'
import { savesData } from '../network'
import type { PageRecord } from './page'
import { allRecords } from './router'

const loaded = new Map<PageRecord, Component>()

/** At once when the page's code is already here, so that a tap draws the page in the same frame. */
export function loadPage(record: PageRecord): Component | Promise<Component> {
  return (
    loaded.get(record) ??
    record.load().then((module) => {
      loaded.set(record, module.default)
      return module.default
    })
  )
}

/** When nothing else has to be done, at the latest after three seconds. */
export const whenIdle: (work: () => void) => void =
  'requestIdleCallback' in window
    ? (work) => requestIdleCallback(work, { timeout: 3000 })
    : (work) => setTimeout(work, 500)

let hasFetched = false

/** Fetches the code of the pages that many go to, one after another, while the app has nothing to do. */
export function fetchLikelyPages(): void {
  if (hasFetched || savesData()) return
  hasFetched = true
  whenIdle(async () => {
    try {
      for (const record of (await allRecords()).filter(({ isLikely }) => isLikely)) {
        await new Promise<void>(whenIdle)
        await loadPage(record)
      }
    } catch {
      hasFetched = false // the next visit of the home page tries again
    }
  })
}
