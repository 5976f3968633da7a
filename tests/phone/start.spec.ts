/*
 * Follows the app's launch on the simulated phone: the greeting of a first start, the terms that
 * Android users must accept, the space for the status bar, and the notice for an outdated web
 * view. The stories act on the page as a user would, then compare what it shows with the phone's
 * record of calls. That record covers a whole story, so a story with two starts must mark where
 * the second one begins. The last group stands outside `onBothPhones` and therefore runs on
 * Android, the default platform.
 */
import { oldestVersions } from '../../scripts/oldest-versions.mjs'
import { pageNamed, stopClock } from '../shopper'
import { expect, onBothPhones, test } from './phone'

onBothPhones(() => {
  test('the second start opens the home page without the greeting, even if the phone has emptied localStorage', async ({
    page,
    phone,
    platform,
  }) => {
    const { tapWhenSeen } = await stopClock(page)
    await phone.start()
    if (platform === 'android') await tapWhenSeen(page.getByRole('button', { name: '同意并继续' }))
    await tapWhenSeen(page.getByText('跳过'))
    // From here the home page needs running timers again. Both screens of the first launch have
    // been tapped away by now.
    await page.clock.resume()
    await expect(pageNamed(page, 'Index').locator('[data-id]').nth(1)).toBeVisible()
    expect(phone.calls('SplashScreen.hide').length).toBeGreaterThan(0)

    // The phone empties the storage while the app is closed, since an open app would write to the storage again.
    const { origin } = new URL(page.url())
    await page.goto('about:blank')
    const browser = await page.context().newCDPSession(page)
    await browser.send('Storage.clearDataForOrigin', { origin, storageTypes: 'local_storage' })
    // The calls of both starts end up in one list, so the second start is examined from this index
    // on.
    const past = phone.calls().length
    await phone.start()
    await expect(pageNamed(page, 'Index').locator('[data-id]').nth(1)).toBeVisible()

    // The data of the home page are requested only once, and before the app's script has loaded.
    const calls = phone.calls().slice(past)
    const requestsHomePage = ({ options }: { options: { url?: string } }) =>
      /page\/release\/get.*\btype=1&/.test(options.url ?? '')
    expect(calls.filter(requestsHomePage)).toHaveLength(1)
    // `findIndex` returns -1 for a missing call. The check above rules this out for the home page,
    // and a missing `Device.getId` makes this comparison fail.
    expect(calls.findIndex(requestsHomePage)).toBeLessThan(calls.findIndex(({ name }) => name === 'Device.getId'))
  })

  test('the home page makes room for the status bar, even if the phone reports its height late', async ({
    page,
    phone,
  }) => {
    await phone.openShop()
    // The row is measured before any inset exists. A row at 60 must later stand at 60 + 47 = 107.
    const { y } = (await page.locator('.plat-index__row').boundingBox())!
    const bars = { top: 47, topMax: 47, bottom: 34, bottomMax: 34 }
    const browser = await page.context().newCDPSession(page)
    await browser.send('Emulation.setSafeAreaInsetsOverride', { insets: bars })
    await expect.poll(async () => (await page.locator('.plat-index__row').boundingBox())!.y).toBe(y + bars.top)
  })

  test('refusing the terms ends the app before it sends anything, and the next start asks again', async ({
    page,
    phone,
    platform,
  }) => {
    test.skip(platform === 'ios', 'an iPhone asks for no terms')
    await phone.start()
    await page.getByRole('button', { name: '不同意' }).tap()
    await expect.poll(() => phone.calls('App.exitApp')).toHaveLength(1)
    // A request that is sent too early may take a moment. Without this pause, the empty lists
    // below would prove little.
    await page.waitForTimeout(300)
    expect(phone.calls('Device.getId')).toEqual([])
    expect(phone.calls('CapacitorHttp.request')).toEqual([])
    await phone.start()
    await expect(page.getByRole('button', { name: '不同意' })).toBeVisible()
  })
})

test.describe('a web view that is too old', () => {
  // One major version below the oldest supported one, which is the nearest case that must be
  // turned away.
  const userAgent = `Mozilla/5.0 (Linux; Android 10; wv) AppleWebKit/537.36 Chrome/${oldestVersions.webview_android - 1}.0.0.0 Mobile`
  test.use({ userAgent })

  test('shows how to update it, and doesn’t start the shop', async ({ page, phone }) => {
    await phone.start()
    await expect(page.getByText('请在应用商店更新“Android System WebView”')).toBeInViewport()
    await page.waitForTimeout(500)
    // The whole list is compared, so any further call, such as a request for the shop's data,
    // fails the story.
    expect(phone.calls()).toEqual([{ name: 'SplashScreen.hide', options: expect.anything() }])
  })
})
