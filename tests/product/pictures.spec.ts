/*
 * Drives the product page's picture swiper, its whole-screen view and the preview of review
 * pictures with touch gestures, and judges the result by page counters, element boxes and the
 * state of the video element. Each test opens its own product by a hash address and shares nothing
 * with the others. Slides and zooms take time, so results are mostly polled rather than read once.
 * The fixed coordinates suit a screen 390 pixels wide, with its middle at 195.
 */
import { productAndSkuById } from '../../sandbox/world/goods/goods'
import { exampleProductIds } from '../../sandbox/world/goods/example-products'
import { doubleTap, drag, expect, pageNamed, test, topPageName } from '../shopper'

test('product pictures can be swiped on the page and on the whole screen, which a step back closes', async ({
  page,
}) => {
  await page.goto(`/#/product/detail?mpId=${exampleProductIds.plain}`)
  await expect(page.getByText('1/4')).toBeVisible()
  await drag(page, [300, 200], [100, 200])
  await expect(page.getByText('2/4')).toBeVisible()

  const screen = page.getByRole('dialog', { name: '商品图片' })
  // The short inner timeout ends a failed attempt after a second, so that toPass can tap again.
  await expect(async () => {
    await page.touchscreen.tap(195, 200) // repeated, since the browser ignores a tap right after a swipe
    await expect(screen).toBeVisible({ timeout: 1000 })
  }).toPass()
  await drag(page, [300, 400], [100, 400])
  // The whole screen opens at the picture the page was showing, 2/4, so one swipe leads to 3/4.
  await expect(screen.getByText('3/4')).toBeVisible()
  await page.goBack()
  await expect(screen).toBeHidden()
  expect(await topPageName(page)).toBe('ProductDetail')
})

test('the label for new goods is in the upper corner of the picture', async ({ page }) => {
  await page.goto(`/#/product/detail?mpId=${exampleProductIds.reviews0}`)
  const mark = page.locator('.product-media__corner')
  await expect.poll(async () => (await mark.boundingBox())?.y).toBeLessThan(100)
})

test('a product video goes on playing on the whole screen, and pauses when it is swiped away', async ({ page }) => {
  await page.goto(`/#/product/detail?mpId=${exampleProductIds.film}`)
  const player = pageNamed(page, 'ProductDetail').locator('video').first()
  const isPaused = () => player.evaluate((video: HTMLVideoElement) => video.paused)
  // A video that reaches its end becomes paused by itself, which would look like the pause
  // expected below.
  await player.evaluate((video: HTMLVideoElement) => (video.loop = true))
  await page.getByRole('button', { name: '播放' }).first().tap()
  await expect.poll(isPaused).toBe(false)
  await page.getByRole('button', { name: '全屏' }).tap()
  await expect(page.getByRole('dialog', { name: '商品图片' })).toBeVisible()
  // Read once without polling, since a poll would also accept a video that stopped and started
  // again.
  expect(await isPaused()).toBe(false)
  await page.touchscreen.tap(195, 300)
  await expect.poll(isPaused).toBe(true)
  await page.touchscreen.tap(195, 300)
  await expect.poll(isPaused).toBe(false)
  await drag(page, [300, 300], [100, 300])
  await expect.poll(isPaused).toBe(true)
})

test('the large picture is that of the chosen colour', async ({ page }) => {
  const { skus } = productAndSkuById(exampleProductIds.threeOptions)!.product
  await page.goto(`/#/product/detail?mpId=${exampleProductIds.threeOptions}`)
  // A left edge at 0.4 rounds to 0 and counts as shown, while one at 120 is still sliding.
  const pictures = page.locator('.media-swiper img')
  /** Returns the address of the picture on the screen, or nothing while the pictures slide. */
  const readShownPicture = () =>
    pictures.evaluateAll((all) => all.find((one) => !Math.round(one.getBoundingClientRect().x))?.getAttribute('src'))
  const sheet = page.getByRole('dialog', { name: '选择商品规格' })
  for (const colour of ['白色', '绿色']) {
    await page.getByRole('button', { name: /^已选/ }).tap()
    await sheet.getByRole('checkbox', { name: colour, exact: true }).tap()
    await page.goBack()
    await expect(sheet).toBeHidden()
    // Values[0] is the colour of a variant. The question mark ends the path, so a longer address
    // that merely starts the same doesn't match.
    await expect.poll(readShownPicture).toContain(`${skus.find(({ values }) => values[0] === colour)!.picture}?`)
  }
})

test('a double tap enlarges a long picture to the width of the screen, and it can’t be dragged sideways', async ({
  page,
}) => {
  const [width, height] = [1080, 12000]
  const body = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"><rect width="100%" height="100%" fill="teal"/></svg>`
  await page.route('**/sandbox-img/**', (route) => route.fulfill({ contentType: 'image/svg+xml', body }))
  await page.route(/PageLayers/, async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 1000)) // delays the code that shows the picture, so that the tap comes first
    await route.fallback()
  })
  await page.goto(`/#/product/comment-list?mpId=${exampleProductIds.reviews12}`)
  await page.getByRole('button', { name: '查看大图' }).first().tap()
  const picture = page.getByRole('dialog', { name: '预览' }).locator('img').first()
  // Derives the width from the height of the box and the proportions of the picture: 390 * 1080 /
  // 12000 is 35.1, hence 35, and a width of 390 needs a height of about 4333.
  const measureShownPicture = async () => {
    const box = (await picture.boundingBox())!
    return { width: Math.round((box.height * width) / height), middle: Math.round(box.x + box.width / 2) }
  }
  await expect.poll(measureShownPicture).toEqual({ width: 35, middle: 195 })
  await page.waitForTimeout(300) // waits until the picture has stopped moving
  await doubleTap(page, picture)
  await expect.poll(measureShownPicture).toEqual({ width: 390, middle: 195 })
  // The drag is slanted, 200 to the left and 100 up, yet the middle has to stay at 195. Vertical
  // movement isn't checked.
  await drag(page, [300, 400], [100, 300])
  await expect.poll(measureShownPicture).toEqual({ width: 390, middle: 195 })
  await doubleTap(page, picture)
  await expect.poll(measureShownPicture).toEqual({ width: 35, middle: 195 })
})
