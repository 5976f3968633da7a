/*
 * Checks that a product page opens with the variant that the shopper saw before, whichever way led
 * there. A table holds the ways, and a loop makes a test of each: it logs in, opens the app,
 * follows the way up to the tap on the product, and compares the chosen values, price and picture.
 * The last test covers the picture at the start of the page, also when the variant has gone. All
 * of them use the last variant of one product, since a page that fell back to the preselected one
 * would then be noticed.
 */
import type { Page } from '@playwright/test'
import { barcodeOf } from '../../sandbox/services/product/info'
import { productByName } from '../../sandbox/world/goods/goods'
import { placePurchase } from '../order/place-order'
import { expect, openApp, openPage, openTab, pageNamed, postToServer, test } from '../shopper'

const bedding = productByName('全棉四件套')
/** Last variant. Its colour and size differ from those of the preselected variant, and its price is higher. */
const wanted = bedding.skus.at(-1)!

/** Lists a variant in place of its product in the search results, as some services do. */
const listVariantInSearch = (page: Page) =>
  page.route('**/search/frontapi/search/list*', async (route) => {
    // The real response is kept except for its list, which shrinks to one row. That row keeps the
    // other fields of the first product found, while its ids and picture are those of the variant.
    const response = await (await route.fetch()).json()
    const row = { ...response.data.productList[0], mpId: wanted.id, parentId: bedding.id, picUrl: wanted.picture }
    await route.fulfill({ json: { ...response, data: { ...response.data, productList: [row] } } })
  })
const searchForBedding = async (page: Page) => {
  // The route has to be in place before the page opens and sends its search.
  await listVariantInSearch(page)
  await openPage(page, 'SearchResult', { keyword: '四件套' })
  return pageNamed(page, 'SearchResult')
}

/**
 * The key completes the test's title. The function starts in the opened app with a member logged
 * in, brings the variant into a list or record, and ends with the tap that should open the product
 * page.
 */
const pathsToProduct: Record<string, (page: Page) => Promise<unknown>> = {
  'a footprint': async (page) => {
    await postToServer(page, '/crm-web/frontapi/myfootprint/browse/add', { mpId: wanted.id, parentId: bedding.id })
    await openPage(page, 'MyFootprint')
    await pageNamed(page, 'MyFootprint').locator('.goods-card__title').tap()
  },
  'a favourite': async (page) => {
    await postToServer(page, '/crm-web/frontapi/member/favorite/product/add', { entityId: wanted.id })
    await openPage(page, 'ProductCollection')
    await pageNamed(page, 'ProductCollection').locator('.goods-info__name').tap()
  },
  'a search’s row': async (page) => (await searchForBedding(page)).locator('.goods-info__name').tap(),
  'a search’s tile': async (page) => {
    const results = await searchForBedding(page)
    await results.getByRole('button', { name: '两列显示' }).tap()
    await results.locator('.goods-info__name').tap()
  },
  'a scan': async (page) => {
    await openPage(page, 'SearchScanResult', { id: barcodeOf(wanted) })
    await pageNamed(page, 'SearchScanResult').locator('.scanned').tap()
  },
  'a trial': async (page) => {
    // The row carries the ids of both variant and product, so the page can open the product and
    // still choose the variant.
    const row = { mpId: wanted.id, mpParentId: bedding.id, hermesId: 1, mpName: bedding.name, productSalePrice: 299 }
    await page.route('**/trial/mp/list*', (route) => route.fulfill({ json: { code: '0', data: [row], total: 1 } }))
    await openPage(page, 'HermesTrial')
    await pageNamed(page, 'HermesTrial').getByRole('heading', { name: bedding.name }).tap()
  },
  'the cart': async (page) => {
    const detail = { num: 1, storeMpId: wanted.id }
    await postToServer(page, '/frontier-trade-web/frontapi/cart/add/update', { detail })
    await openTab(page, 'Cart')
    await pageNamed(page, 'Cart').locator('.cart-goods__name').tap()
  },
  'an order': async (page) => {
    // An order line exists only after a purchase, so one is placed first, and its code leads to
    // the order's page.
    const { orderCode } = await placePurchase(page, {
      businessType: 10,
      mpList: [{ storeMpId: wanted.id, num: 1 }],
    })
    await openPage(page, 'MyOrderDetail', { orderCode })
    await pageNamed(page, 'MyOrderDetail').locator('.order-goods__line').tap()
  },
}

/**
 * Compares three independent signs of the choice, since a page could show the right values beside
 * the price or picture of another variant.
 */
async function expectVariant(page: Page, { values, price, picture }: typeof wanted) {
  const product = pageNamed(page, 'ProductDetail')
  await expect(product.getByRole('button', { name: `已选 ${values.join(', ')}` })).toBeVisible()
  await expect(product.locator('.info-box')).toContainText(`¥${price}`)
  // The question mark ends the file's name in the address, so a longer name with the same
  // beginning doesn't match. Being in the viewport matters, as the swiper also holds slides that
  // are out of sight.
  await expect(product.locator(`.media-swiper img[src*="${picture}?"]`).first()).toBeInViewport()
}

for (const [way, tap] of Object.entries(pathsToProduct))
  test(`opening a product from ${way} chooses the variant that was shown there`, async ({ page, sandbox }) => {
    await sandbox.logIn(page, { hasAddresses: true })
    await openApp(page)
    await tap(page)
    await expectVariant(page, wanted)
  })

test('a product page begins with the picture of the chosen variant, or of the first one if that is no longer sold', async ({
  page,
}) => {
  await page.route('**/frontapi/product/get*', async (route) => {
    const response = await (await route.fetch()).json()
    // Several variants can share a picture. The set keeps one slide for each, in the order of the
    // variants, so that the wanted picture is surely among the slides but not first by design of
    // the list.
    const pictures = [...new Set(bedding.skus.map(({ picture }) => picture))]
    const merchantProdMediaList = pictures.map((pictureUrl) => ({ type: 0, pictureUrl }))
    await route.fulfill({ json: { ...response, data: { ...response.data, merchantProdMediaList } } })
  })
  await page.goto(`/#/product/detail?mpId=${bedding.id}&skuId=${wanted.id}`)
  await expectVariant(page, wanted)

  await page.route('**/mp/polymerization*', async (route) => {
    const responseBody = await (await route.fetch()).json()
    // Leaves out the wanted variant, as if it were no longer sold. The search row still names it,
    // so the product page is asked for a variant that it can't find and has to take the first.
    const data = responseBody.data.filter(({ mpId }: { mpId: number }) => mpId !== wanted.id)
    await route.fulfill({ json: { ...responseBody, data } })
  })
  await (await searchForBedding(page)).locator('.goods-info__name').tap()
  await expectVariant(page, bedding.skus[0])
})
