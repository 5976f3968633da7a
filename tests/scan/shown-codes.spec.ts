/*
 * Reads the codes out of screenshots and compares them with what the page should show. The story
 * logs in, turns on the dark theme and larger text, and then checks the member, coupon and order
 * codes in turn. A shared helper checks the last two in both forms, as QR code and as barcode.
 */
import type { Page } from '@playwright/test'
import { readCodes } from '../code-reader'
import { getFromServer, expect, openPage, pageNamed, test } from '../shopper'

const readScreenCodes = async (page: Page) => readCodes(await page.screenshot())

async function expectBothCodes(page: Page, label: string) {
  // Splitting "券号：123" at the label gives ["", "123"], so the second item is the code.
  const [, code] = (await page.getByText(label).innerText()).split(label)
  await expect.poll(() => readScreenCodes(page)).toEqual([code])
  await page.getByRole('button', { name: '切换条形码' }).tap()
  await expect(page.getByRole('button', { name: '切换二维码' })).toBeVisible()
  await expect.poll(() => readScreenCodes(page)).toEqual([code])
}

test('the codes of member, coupon and order can be scanned from the screen in night mode and with large letters', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { mobile: '13800000000' })
  await page.goto('/#/my-code')
  await pageNamed(page, 'MyCode').waitFor()
  await page.evaluate(() => window.$utils.minCache.set('theme', true))
  await page.reload()
  await expect(page.locator('html')).toHaveClass(/theme--dark/)
  // Comes after the reload, which would discard the added style.
  await page.addStyleTag({ content: 'html { -webkit-text-size-adjust: 130% !important }' })

  await expect.poll(() => readScreenCodes(page)).toEqual(['10001', '10001'])

  const [{ id }] = await getFromServer(page, '/hermes-web/frontapi/mycoupon/coupon/list', { canUse: 1 })
  await openPage(page, 'MyCouponDetail', { id })
  await expectBothCodes(page, '券号：')

  await openPage(page, 'MyOrderList', { status: 1060 })
  await page.getByRole('button', { name: '查看券码' }).first().tap()
  await expectBothCodes(page, '核销码：')
})
