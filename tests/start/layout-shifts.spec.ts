/*
 * Measures how far a page's content jumps while it loads: a script injected before the app starts
 * adds up the browser's layout-shift entries in `window.moved`, and the test reads that sum once
 * the page's last text is visible.
 */
import type { PageName } from '@/kit/pages'
import { expect, openHome, openPage, pageNamed, test } from '../shopper'

declare global {
  interface Window {
    /**
     * Sum of all movements of the page's content that don't come from scrolling. 1 means that the whole screen has
     * moved by its height.
     */
    moved: number
  }
}

const pages: [name: PageName, lastToCome: string, params?: object][] = [
  ['MyNewsCenter', '系统消息'],
  ['CommunityGrouponSearchResult', '抱歉，没有找到相关结果', { keyword: '番茄' }],
  ['HermesTrialReportList', '果园里 砀山酥梨', { id: 1, mpId: 1101010300 }],
  ['ProductCommentList', '孩子抢着要', { mpId: 1304010100 }],
  ['ExampleMarketing', '年货大集', { type: 2 }],
]

test('a page’s content doesn’t move while the rest of the page loads', async ({ page, sandbox }) => {
  await page.addInitScript(() => {
    window.moved = 0
    const addShifts = (list: PerformanceObserverEntryList) => {
      for (const shift of list.getEntries()) window.moved += (shift as PerformanceEntry & { value: number }).value
    }
    new PerformanceObserver(addShifts).observe({ type: 'layout-shift' })
  })
  await openHome(page)
  await sandbox.logIn(page)
  for (const [name, lastToCome, params] of pages) {
    // The sum lives as long as the document, so without this reset the shifts of one page would
    // count against the next.
    await page.evaluate(() => (window.moved = 0))
    await openPage(page, name, params)
    await expect(pageNamed(page, name).getByText(lastToCome).first()).toBeVisible()
    // The limit applies to the sum: two shifts of 0.01 already fail.
    expect(await page.evaluate(() => window.moved), name).toBeLessThan(0.02)
  }
})
