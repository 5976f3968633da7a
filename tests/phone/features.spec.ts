/*
 * Tests the features of the shop that rely on the phone: choosing a photo, scanning, saving
 * pictures, finding the position and picking a contact. The tests set what the simulated phone
 * answers or refuses, use the page as a shopper would, and check what the page shows or which
 * calls reached the phone. Where the two systems differ, the steps branch by platform.
 */
import { barcodeOf } from '../../sandbox/services/product/info'
import { exampleProductIds } from '../../sandbox/world/goods/example-products'
import { openPage, pageNamed } from '../shopper'
import { expect, onBothPhones, test } from './phone'

onBothPhones(() => {
  test('the shop finds goods by a photo and by a barcode, and saves their poster to the album', async ({
    page,
    phone,
    platform,
    request,
    sandbox,
  }) => {
    const picture = await (await request.get('/sandbox-img/goods/1f34e_fruit_0?w=240')).body()
    await phone.openShop()
    await sandbox.logIn(page)
    // The wait starts before the taps, because an event that fires earlier would be missed. It is
    // awaited only once the taps are done.
    const chooser = page.waitForEvent('filechooser')
    await page.getByLabel('拍照搜索').tap()
    // Android first asks for the source of the picture; on an iPhone the tap alone opens the
    // chooser.
    if (platform === 'android') await page.getByRole('button', { name: '从相册选择' }).tap()
    await (await chooser).setFiles({ name: 'apple.webp', mimeType: 'image/webp', buffer: picture })
    await expect(pageNamed(page, 'SearchImgResult').getByText('¥').first()).toBeVisible()

    await page.getByRole('button', { name: '返回' }).tap()
    // Replaces the phone's default scan result with the barcode of a product that the sandbox
    // sells, so that the search has something to find.
    phone.responses['CapacitorBarcodeScanner.scanBarcode'] = {
      ScanResult: barcodeOf({ id: exampleProductIds.plain }),
      format: 5,
    }
    await page.locator('.plat-index').getByRole('button', { name: '扫一扫' }).tap()
    await pageNamed(page, 'SearchScanResult').getByText('长条紫茄子').tap()

    // A function, so that each poll reads the calls made up to then.
    const savedPhotoPaths = () => phone.calls('Media.savePhoto').map(({ path }) => path)
    // Android saves a picture from the app's menu and later the poster, the iPhone only the
    // poster.
    const picturesSaved = platform === 'android' ? 2 : 1
    if (platform === 'android') {
      // On Android, the app has a menu of its own for pictures. iPhones show the menu of the system instead.
      const picture = pageNamed(page, 'ProductDetail').locator('.media-swiper img').first()
      await expect(picture).toHaveClass(/image--loaded/)
      // The finger that opens the menu must not swipe to the next picture beneath it.
      const finger = await page.context().newCDPSession(page)
      const sendTouch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
        finger.send('Input.dispatchTouchEvent', { type, touchPoints })
      // The order matters: the menu opens while the finger is down, and only then does the finger
      // move 200 pixels to the left. Without a menu that would be a swipe, and the counter checked
      // below would no longer show the first of four pictures.
      await sendTouch('touchStart', { x: 300, y: 200 })
      await picture.dispatchEvent('contextmenu')
      await sendTouch('touchMove', { x: 100, y: 200 })
      await sendTouch('touchEnd')
      await page.getByRole('button', { name: '保存图片' }).tap()
      await expect.poll(savedPhotoPaths).toHaveLength(1)
      await expect(page.getByText('1/4')).toBeVisible()
    }

    await page.getByRole('button', { name: '分享', exact: true }).tap()
    await page.getByRole('checkbox', { name: '图片1' }).tap()
    await page.getByRole('button', { name: '一键生成' }).tap()
    await expect(page.getByRole('img', { name: '海报' })).toBeVisible()
    await page.getByRole('button', { name: '下载' }).tap()
    await expect(page.getByText('图片已保存到本地相册')).toBeVisible()
    // The array has one matcher for each expected picture, so this checks the number of saved
    // pictures as well as their form, an image as a data URL.
    await expect
      .poll(savedPhotoPaths)
      .toEqual(Array(picturesSaved).fill(expect.stringMatching(/^data:image\/\w+;base64,/)))
  })

  test('a refused position can be allowed in the phone’s settings, and a contact fills in the pickup person', async ({
    page,
    phone,
    sandbox,
  }) => {
    // Set before the app first asks. While the name is in this set, the request for the position
    // fails. The Android name serves for the iPhone too, as the simulated phone uses these names
    // on both.
    phone.refused.add('ACCESS_COARSE_LOCATION')
    await phone.openShop()
    await sandbox.logIn(page)
    await openPage(page, 'Position')
    await page.getByText('重新定位').tap()
    await page.getByRole('button', { name: '确定' }).tap()
    await page.getByRole('button', { name: '立即开启' }).tap()
    await expect(page.getByText('大世界').first()).toBeVisible()

    await openPage(page, 'MyConsigneeSet')
    await page.getByRole('button', { name: '通讯录' }).tap()
    await expect(page.getByPlaceholder('请输入收货人姓名')).toHaveValue('李雷')
    // The phone returns the number as "139 1234 5678", so the app has to remove the spaces.
    await expect(page.getByPlaceholder('请输入提货人手机号')).toHaveValue('13912345678')
  })
})
