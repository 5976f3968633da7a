/*
 * Starts the app by a plain launch and by a shared link, and checks which pages lie open
 * afterwards, with the home page at the bottom.
 */
import { expect, pagesOf, queryOf, test } from './shopper'

test('the first launch greets with a picture, later ones go straight to the home page', async ({ page, sandbox }) => {
  await page.goto('/')
  await page.getByText('跳过').tap()
  await expect(page.locator('[data-page=Index]')).toBeVisible()
  expect(await pagesOf(page)).toEqual(['Index'])

  // Leaving for a blank page makes the next `goto` load the app anew, while the browser's storage
  // survives.
  await page.goto('about:blank')
  await page.goto('/')
  await expect(page.locator('[data-page=Index]')).toBeVisible()
  expect(await pagesOf(page)).toEqual(['Index'])
  const pages = await sandbox.requests('/api/frontapi/cms/page/release/get')
  // The record covers both launches, so a single request of type 21 means that the second launch
  // didn't ask for the greeting again.
  expect(pages.filter(({ query }) => query.type === '21')).toHaveLength(1)
})

test('a shared link opens its product over the home page', async ({ page, request }) => {
  const share = { type: 2, bizValue: '{"mpId":1102010100}', platformId: 1 }
  const { data } = await (await request.post('/social-web/frontapi/common/share/code/add', { data: share })).json()
  await page.goto(`/?shareCode=${data.shareCode}&shareName=小明`)
  await expect(page.locator('[data-page=ProductDetail]')).toBeVisible()
  expect(await queryOf(page)).toMatchObject({ mpId: '1102010100', shareCode: data.shareCode, shareName: '小明' })
  await page.goBack()
  await expect(page.locator('[data-page=Index]')).toBeVisible()
  expect(await pagesOf(page)).toEqual(['Index'])
})
