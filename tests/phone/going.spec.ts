/*
 * Tests how the app moves between its pages when the phone, and not a tap on the page, gives the
 * cause: the back key, a link from outside, or a restored connection. The tests send these events
 * through the simulated phone and compare the stack of open pages, listed from the bottom to the
 * top. Polls are used where a page needs time to open or close.
 */
import { exampleProductIds } from '../../sandbox/world/goods/example-products'
import { openPage, openTab, pageNamed, namesOfOpenPages, topPageQuery } from '../shopper'
import { expect, onBothPhones, test } from './phone'

onBothPhones(() => {
  test('the back key closes a layer, then its page, then returns to the home page, and ends the app there', async ({
    page,
    phone,
    platform,
  }) => {
    test.skip(platform === 'ios', 'an iPhone has no back key')
    const pressBackKey = () => phone.sendEvent('App', 'backButton', { canGoBack: true })
    await phone.openShop()
    await openTab(page, 'Mine')
    await openPage(page, 'ProductDetail', { mpId: exampleProductIds.plain })
    await page.getByRole('button', { name: '立即购买' }).tap()
    await expect(page.getByRole('dialog')).toBeVisible()
    await pressBackKey()
    await expect(page.getByRole('dialog')).toBeHidden()
    // The first press may close only the dialog, so the product page must still be open.
    expect(await namesOfOpenPages(page)).toEqual(['Mine', 'ProductDetail'])
    await pressBackKey()
    await expect.poll(() => namesOfOpenPages(page)).toEqual(['Mine'])
    await pressBackKey()
    await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index'])
    // Checked before the last press, to prove that none of the earlier ones ended the app.
    expect(phone.calls('App.exitApp')).toEqual([])
    await pressBackKey()
    await expect.poll(() => phone.calls('App.exitApp')).toHaveLength(1)
  })

  test('a link opens its page in the running app, and closes an open sheet', async ({
    page,
    phone,
    platform,
    request,
  }) => {
    // The service takes the page's parameters as JSON text within the JSON body, and returns a
    // short code for them.
    const share = { type: 2, bizValue: `{"mpId":${exampleProductIds.plain}}`, platformId: 1 }
    const { data } = await (await request.post('/social-web/frontapi/common/share/code/add', { data: share })).json()
    await phone.openShop()
    const sheet = page.getByRole('dialog', { name: '选择来源' })
    // The sheet for choosing a source exists only on Android. On an iPhone the later check that it
    // is hidden passes without it.
    if (platform === 'android') {
      await page.getByLabel('拍照搜索').tap()
      await expect(sheet).toBeVisible()
    }
    await phone.openLink(`varnel://?shareCode=${data.shareCode}`)
    await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index', 'ProductDetail'])
    await expect(sheet).toBeHidden()
    // Values in a page's query are texts, hence the conversion of the id.
    expect(await topPageQuery(page)).toMatchObject({ mpId: String(exampleProductIds.plain) })

    // This form of link has no question mark: it names the page and its parameters directly. The
    // page opens on top of those already there.
    await phone.openLink('varnel://name=Hermes&hermesId=5')
    await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index', 'ProductDetail', 'Hermes'])
  })

  test('a page that failed to load offline loads when the phone is connected again', async ({ page, phone }) => {
    await phone.openShop()
    await page.evaluate(() => void (console.error = () => {})) // the app logs each lost request as an error
    const send = phone.responses['CapacitorHttp.request']
    // The simulated phone turns an error thrown here into a failed call, which is how the app
    // meets a lost connection.
    phone.responses['CapacitorHttp.request'] = () => {
      throw new Error('The Internet connection appears to be offline.')
    }
    await openPage(page, 'SearchResult', { keyword: '苹果' })
    const results = pageNamed(page, 'SearchResult')
    await expect(results).toContainText('没有加载成功')
    // The working response must be back before the event is sent, since the event makes the page
    // load again at once.
    phone.responses['CapacitorHttp.request'] = send
    await phone.sendEvent('Network', 'networkStatusChange', { connected: true, connectionType: 'cellular' })
    await expect(results.getByText('¥').first()).toBeVisible()
  })
})
