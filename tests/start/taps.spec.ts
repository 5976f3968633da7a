import { doubleTap, expect, openHome, openPage, openTab, pageNamed, pagesOf, test } from '../shopper'

test.use({ hasAdvert: true })

test('a double tap acts once: its second tap counts on nothing that the first has uncovered', async ({ page }) => {
  await openHome(page)
  const advert = page.getByRole('dialog').filter({ has: page.getByRole('button', { name: '关闭' }) })
  await expect(advert).toBeVisible()
  await doubleTap(page, advert.getByRole('button', { name: '关闭' }))
  await expect(advert).toBeHidden()
  await page.waitForTimeout(500) // whatever it would have opened is there by now
  expect(await pagesOf(page)).toEqual(['Index'])

  for (const tab of ['Index', 'Mine'] as const) {
    await openTab(page, tab)
    await openPage(page, 'AboutUs')
    const arrow = pageNamed(page, 'AboutUs').getByRole('button', { name: '返回' })
    await expect(arrow).toBeVisible()
    await page.waitForTimeout(500) // the page has come to rest
    await doubleTap(page, arrow)
    await page.waitForTimeout(500)
    expect(await pagesOf(page)).toEqual([tab])
  }
})
