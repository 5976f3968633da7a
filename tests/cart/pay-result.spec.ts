import type { Page } from '@playwright/test'
import { campaigns, goodsNamed, goodsOf } from '../../sandbox/world'
import { expect, openHome, pagesOf, test } from '../shopper'

/** Buys and pays; what follows is the result's page. */
async function buy(page: Page, ut: string, purchase: object, channel = '微信支付') {
  const post = async (call: string, data: object) => {
    const address = `/frontier-trade-web/frontapi/checkout/${call}/post`
    return (await (await page.request.post(address, { data, headers: { cookie: `ut=${ut}` } })).json()).data
  }
  const { sessionId } = await post('initorder', purchase)
  const { orderCode } = await post('submitorder', { sessionId })
  await page.goto(`/#/order-confirm/cashier?orderCode=${orderCode}`)
  await page.getByRole('radio', { name: channel }).tap()
  await page.getByRole('button', { name: `${channel} ¥` }).tap()
  await page.getByRole('button', { name: '支付成功' }).tap()
}

test('who has paid shares the order or asks friends for help', async ({ page, sandbox }) => {
  await openHome(page)
  const ut = await sandbox.logIn(page, undefined, true)
  const pan = goodsNamed('麦饭石不粘平底锅').skus[0].id
  await buy(page, ut, { businessType: 10, mpList: [{ mpId: pan, num: 2 }] }, '支付宝')
  await expect(page.getByText('支付宝已优惠 ¥5.00')).toBeVisible()

  const shared = async () => (await sandbox.requests('/social-web/frontapi/common/share/code/add')).at(-1)?.body.type
  await page.getByRole('button', { name: '分享订单' }).tap()
  await page.getByRole('button', { name: '立即分享' }).tap()
  await expect.poll(shared).toBe(70)
  await page.getByRole('button', { name: '取消' }).tap()
  await page.getByRole('button', { name: '关闭' }).tap()
  await expect(page.getByRole('button', { name: '立即分享' })).toBeHidden()
  const help = page.getByRole('button', { name: '邀请好友助力' })
  await help.evaluate((gift) => gift.scrollIntoView({ block: 'center' })) // or it is half under the bar
  await help.tap({ force: true }) // it swings
  await page.getByRole('button', { name: '寻求助力' }).tap()
  await expect.poll(shared).toBe(53)
})

test('who buys with others sees their group', async ({ page, sandbox }) => {
  await openHome(page)
  const ut = await sandbox.logIn(page, undefined, true)
  const { id: mainHermesId, productId } = campaigns.find(({ type }) => type === 2100)!
  const mpId = goodsOf(productId)!.product.skus[0].id
  await buy(page, ut, { businessType: 20, mpList: [{ mpId, num: 1, mainHermesId }] })
  await expect.poll(async () => (await pagesOf(page)).at(-1)).toBe('HermesCollageDetail')
})

test('blocks that come late push nothing away that can be tapped already', async ({ page, sandbox }) => {
  await openHome(page)
  const ut = await sandbox.logIn(page, undefined, true)
  await sandbox.answer({ path: '/api/frontapi/cms/page/release/get', delay: 1500, times: 9 })
  await sandbox.answer({ path: '/hermes-web/frontapi/lottery/get', delay: 2500 })
  await buy(page, ut, { businessType: 10, mpList: [{ mpId: goodsNamed('麦饭石不粘平底锅').skus[0].id, num: 1 }] })

  const share = page.getByRole('button', { name: '分享订单' })
  await expect(share).toBeVisible()
  const place = async () => Math.round((await share.boundingBox())!.y)
  const before = await place()
  await expect(page.getByText('恭喜你获得抽奖机会')).toBeVisible()
  await page.waitForTimeout(500)
  expect(await place()).toBe(before)
})
