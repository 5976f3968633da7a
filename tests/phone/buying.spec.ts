/*
 * Tests a purchase that is paid in Alipay, from the product page to the page that confirms the
 * payment. The simulated phone catches the link that would open the payment app. From this link
 * the tests take the payment data, which they post as the payment service's notice, and the link
 * back, which they open as the payment app would. One test returns to the running app, the other
 * to an app that was restarted in between.
 */
import type { Page } from '@playwright/test'
import { exampleProductIds } from '../../sandbox/world/goods/example-products'
import { openPage, namesOfOpenPages } from '../shopper'
import type { WebRequest } from './web-requests'
import { expect, onBothPhones, test } from './phone'

/**
 * A replacer for JSON.stringify, which calls it for each property at every depth. A number 12.5
 * named orderAmount becomes the text "12.50", while numbers with other names stay numbers.
 */
const amountsAsTexts = (name: string, value: unknown) =>
  typeof value === 'number' && /(price|amount|fee)$/i.test(name) ? value.toFixed(2) : value

/**
 * Needs a logged-in member. It returns right after the tap on the submit button, so the caller's
 * next step has to wait for the cashier.
 */
async function submitOrder(page: Page) {
  await openPage(page, 'ProductDetail', { mpId: exampleProductIds.plain })
  await page.getByRole('button', { name: '立即购买' }).tap()
  // The product page and the dialog above it have buttons of the same name, so this one is looked
  // up within the dialog.
  await page.getByRole('dialog').getByRole('button', { name: '立即购买' }).tap()
  await page.getByText('提交订单').tap()
}

/** Returns what the link to the payment app contains: the order's data, and the link that leads back to this app. */
function readPaymentLink(link: string) {
  const [, returnLink, query] = /thirdPartSchema=(.*?)&query=(.*)/.exec(link)!
  // The query is encoded twice: decodeURIComponent removes the outer layer, and URLSearchParams
  // the inner one around each value.
  const info = JSON.parse(new URLSearchParams(decodeURIComponent(query)).get('payinfo')!)
  return { info, returnLink: decodeURIComponent(returnLink) }
}

onBothPhones(() => {
  test('an order paid in Alipay shows as paid after the return, even if the services send amounts as text', async ({
    page,
    phone,
    sandbox,
    request,
  }) => {
    // The former response is kept before it is replaced. Looked up inside the new function, it
    // would be that function itself, which would then call itself without end.
    const send = phone.responses['CapacitorHttp.request'] as (call: WebRequest) => Promise<object>
    phone.responses['CapacitorHttp.request'] = async (call: WebRequest) =>
      JSON.parse(JSON.stringify(await send(call), amountsAsTexts))

    await phone.openShop()
    await sandbox.logIn(page, { hasAddresses: true })
    await submitOrder(page)

    await page.getByRole('radio', { name: '支付宝' }).tap()
    const { info, returnLink } = readPaymentLink(
      await phone.openOtherApp(() => page.getByRole('button', { name: /^支付宝 ¥/ }).tap()),
    )
    await request.post('/payment-web/notice', { form: { ...info, trxstatus: '0000' } })
    await phone.openLink(`${returnLink}code=success&errmsg=`)

    await expect(page.getByText('实付金额')).toBeVisible()
    expect(await namesOfOpenPages(page)).toEqual(['Index', 'ProductDetail', 'OrderConfirmPaySuccess'])
  })

  test('if the app restarts during a payment in Alipay, it waits for the result instead of asking to pay again', async ({
    page,
    phone,
    platform,
    sandbox,
    request,
  }) => {
    test.setTimeout(120_000)
    await phone.openShop()
    await sandbox.logIn(page, { hasAddresses: true })
    await submitOrder(page)
    await page.getByRole('radio', { name: '支付宝' }).tap()
    // The locator searches anew at each use, so it also finds the button of the restarted app
    // below.
    const pay = page.getByRole('button', { name: / ¥/ })
    const { info, returnLink } = readPaymentLink(await phone.openOtherApp(() => pay.tap()))

    // Closes our app, as a phone may while the payment app is open. An iPhone closes only the web page, and loads it
    // again later. Android closes the whole app.
    await (platform === 'ios' ? page.reload() : phone.start())
    await phone.openLink(`${returnLink}success%20%20`)
    await expect(page.getByText('支付结果确认中')).toBeVisible()
    await expect(pay).toHaveAttribute('aria-disabled', 'true')
    // A reload keeps the product page beneath the cashier, but a newly started app has only its
    // home page there.
    const pagesBelow = platform === 'ios' ? ['ProductDetail'] : []
    expect(await namesOfOpenPages(page)).toEqual(['Index', ...pagesBelow, 'OrderConfirmCashier'])
    // The notice comes only now, so that the steps above see the app while the result is still
    // open.
    await request.post('/payment-web/notice', { form: { ...info, trxstatus: '0000' } })
    await expect(page.getByText('实付金额')).toBeVisible()
  })
})
