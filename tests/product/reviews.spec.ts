/*
 * Compares the review counts and the chosen variant across the product page, the review page and
 * the variant sheet. Expected numbers come from the product page or from the responses themselves,
 * and variants from the sandbox goods, so no count is written down here. Listeners for responses
 * are created before the tap that triggers the request and awaited afterwards.
 */
import { productByName } from '../../sandbox/world/goods/goods'
import { exampleProductIds } from '../../sandbox/world/goods/example-products'
import { expect, openApp, openPage, pageNamed, test } from '../shopper'

/** Id of the T-shirt 印花纯棉T恤, which has many variants and reviews. */
const shirt = 1501020300

test('each filter of the reviews shows how many there are, for all variants and for one', async ({ page }) => {
  await page.goto(`/#/product/detail?mpId=${shirt}`)
  const block = page.getByRole('button', { name: /^商品评价/ })
  // Waits for a digit, since the next line reads the number only once and would fail without a
  // match.
  await expect(block).toContainText(/\d/)
  const total = Number(/\d+/.exec(await block.innerText())![0])

  const waitForReviews = () => page.waitForResponse(/comment\/list/)
  let list = waitForReviews()
  await block.tap()
  const tags = page.getByRole('radio')
  await expect(tags.first()).toHaveText(`全部(${total})`)
  expect((await (await list).json()).total).toBe(total)

  // Taps each filter and compares the number on its tag with the total in the response. It ends
  // with 全部, so the list is unfiltered again for the steps that follow.
  async function expectTagsToFilterReviews() {
    for (const [name, filter] of [
      ['有图', /comment\/list.*hasPic=1/],
      ['追评', /comment\/list.*isAdd=1/],
      ['全部', /comment\/list/],
    ] as const) {
      const tag = tags.filter({ hasText: name })
      list = page.waitForResponse(filter) // the filter is needed, since the product's page may still be loading its own reviews
      await tag.tap()
      await expect(tag).toHaveText(`${name}(${(await (await list).json()).total})`)
      await expect(tag).toBeChecked()
    }
  }
  await expectTagsToFilterReviews()
  list = waitForReviews()
  // Tapping the filter that is already chosen requests the list again and leaves it checked.
  await tags.first().tap()
  await list
  await expect(tags.first()).toBeChecked()

  const variant = page.locator('.review-page__variant')
  await expect(variant).toHaveText('按分类查看评价')
  await variant.tap()
  const sheet = page.getByRole('dialog', { name: '选择商品规格' })
  // One option from each group makes up a complete variant. Disabled options are skipped, and the
  // groups go in turn because a choice may change what is enabled in the next.
  for (const group of ['颜色', '版型', '尺码'])
    await sheet.getByRole('group', { name: group }).getByRole('checkbox', { disabled: false }).first().tap()
  await sheet.getByRole('button', { name: '确定' }).tap()
  await expect(variant).toHaveText(/\S+ 常规 \S+/)
  // The count has to differ from the total, otherwise the filters below couldn't show that the
  // variant matters.
  await expect(tags.first()).not.toHaveText(`全部(${total})`)
  await expectTagsToFilterReviews()

  await variant.tap()
  await sheet.getByRole('button', { name: '重置' }).tap()
  await expect(tags.first()).toHaveText(`全部(${total})`)
  await expect(variant).toHaveText('按分类查看评价')

  // Going to an address that differs only after the hash doesn't reload the document, so a blank
  // page in between forces a fresh start.
  await page.goto('about:blank')
  await page.goto(`/#/product/comment-list?mpId=${exampleProductIds.dishWithOptions}`)
  await variant.tap()
  // Waits for the options first, since an empty sheet would satisfy the count of 0 below.
  await expect(sheet.getByRole('group').first()).toBeVisible()
  await expect(sheet.getByText('加料')).toHaveCount(0) // extras have no reviews of their own
})

test('a link to a variant shows the sales, reviews and questions of the whole product', async ({ page }) => {
  async function readShownCounts(mpId: number) {
    await page.goto('about:blank')
    await page.goto(`/#/product/detail?mpId=${mpId}`)
    const texts = ['.info-box__sales', '.comment-box__count', '.qa-box__text'].map((text) => page.locator(text).first())
    // Each text may be filled in late, and innerText doesn't wait for content.
    for (const text of texts) await expect(text).toHaveText(/\S/)
    return Promise.all(texts.map((text) => text.innerText()))
  }
  const ofSeries = await readShownCounts(shirt)
  const variant = productByName('印花纯棉T恤').skus.at(-1)!.id
  expect(await readShownCounts(variant)).toEqual(ofSeries)
  await page.goto(`/#/product/comment-list?mpId=${variant}`)
  // The count must not begin with 0, so a variant without reviews of its own can't pass with an
  // empty list.
  await expect(page.getByRole('radio').first()).toHaveText(/^全部\([1-9]/)
  await expect(page.locator('.review-page__review').first()).toBeVisible()
})

test('the page with a product’s reviews sells the variant that was chosen on the product page', async ({ page }) => {
  const { id: skuId, values } = productByName('印花纯棉T恤').skus.at(-1)!
  const block = pageNamed(page, 'ProductDetail').locator('.comment-box')
  const reviews = pageNamed(page, 'ProductCommentList')
  const sheet = page.getByRole('dialog', { name: '选择商品规格' })
  await openApp(page)
  await openPage(page, 'ProductDetail', { mpId: shirt, skuId })
  // The reviews can be opened from the heading of the block or from a button in the first review,
  // and both ways have to pass on the variant.
  for (const opener of [
    block.getByRole('button', { name: /^商品评价/ }),
    block.getByRole('article').getByRole('button').first(),
  ]) {
    await opener.tap()
    await reviews.getByRole('button', { name: '加入购物车' }).tap()
    for (const value of values) await expect(sheet.getByRole('checkbox', { name: value, exact: true })).toBeChecked()
    // The first step back closes the sheet and the second leaves the reviews, so the next opener
    // is in reach again.
    await page.goBack()
    await expect(sheet).toBeHidden()
    await page.goBack()
  }
})
