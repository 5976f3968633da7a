import type { Component } from 'vue'
import type { PageRecord } from './page'
import { findRecord } from './router'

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

/** Fetches the code of the likely next pages, one after another, while the app has nothing to do. */
export function fetchPages(names: readonly string[]): void {
  const [next, ...others] = names
  if (next)
    whenIdle(
      () =>
        void fetchPage(next).then(
          () => fetchPages(others),
          () => {},
        ),
    )
}

async function fetchPage(name: string) {
  const record = await findRecord(name)
  if (record) await loadPage(record)
}
