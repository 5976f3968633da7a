import { showcase } from '../../sandbox/world/goods/showcase'
import { openPage, pagesOf } from '../shopper'
import type { WebRequest } from './web-requests'
import { expect, onBothPhones, test } from './phone'

const writeTexts = (name: string, value: unknown) =>
  typeof value === 'number' && /(price|amount|fee)$/i.test(name) ? value.toFixed(2) : value

onBothPhones(() => {
  test('what costs text or number is paid in another app, which leads back to the order', async ({
    page,
    phone,
    sandbox,
    request,
  }) => {
    const send = phone.answers['CapacitorHttp.request'] as (call: WebRequest) => Promise<object>
    phone.answers['CapacitorHttp.request'] = async (call: WebRequest) =>
      JSON.parse(JSON.stringify(await send(call), writeTexts))

    await phone.openShop()
    await sandbox.logIn(page, { hasAddresses: true })
    await openPage(page, 'ProductDetail', { mpId: showcase.plain })
    await page.getByRole('button', { name: '立即购买' }).tap()
    await page.getByRole('dialog').getByRole('button', { name: '立即购买' }).tap()
    await page.getByText('提交订单').tap()

    await page.getByRole('radio', { name: '支付宝' }).tap()
    const cashier = await phone.leave(() => page.getByRole('button', { name: /^支付宝 ¥/ }).tap())
    const [, wayBack, query] = /thirdPartSchema=(.*?)&query=(.*)/.exec(cashier)!
    const order = JSON.parse(new URLSearchParams(decodeURIComponent(query)).get('payinfo')!)
    await request.post('/payment-web/notice', { form: { ...order, trxstatus: '0000' } })
    await phone.openLink(`${decodeURIComponent(wayBack)}code=success&errmsg=`)

    await expect(page.getByText('实付金额')).toBeVisible()
    expect(await pagesOf(page)).toEqual(['Index', 'ProductDetail', 'OrderConfirmPaySuccess'])
  })
})
