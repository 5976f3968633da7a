/*
 * Checks that content isn't cut off on small screens with large letters. Playwright's own actions
 * can't show this, so `findUnreachableTexts` works out from the boxes on the page which elements
 * lie below the edge of a frame that doesn't scroll. The tests fill pages with long planned
 * answers, double the letter size with a style tag and then measure. The last test drags as a
 * finger would, until the final row of a list that arrives in parts comes into view.
 */
import type { Page } from '@playwright/test'
import type { PageName } from '@/kit/pages'
import { drag, expect, getFromServer, openApp, openPage, pageNamed, test } from '../shopper'

test.use({ viewport: { width: 360, height: 560 } })

/**
 * Returns the texts on the top page that can't be scrolled into view. (Playwright's own taps would reach them all the
 * same.) With `ignoresScrolling`, also returns those that can be. If there are none, the page is too short for this
 * test.
 */
const findUnreachableTexts = (page: Page, ignoresScrolling = false) =>
  page.evaluate((ignoresScrolling) => {
    // Has three results: false if the frame can be scrolled to its hidden content, undefined if it
    // lets content overflow visibly, and true if it cuts content off. With `ignoresScrolling`, a
    // scrolling frame counts as one that cuts off.
    const cutsOff = (frame: Element) => {
      const { overflowY } = getComputedStyle(frame)
      if (!ignoresScrolling && /auto|scroll/.test(overflowY) && frame.scrollHeight > frame.clientHeight + 1)
        return false
      return overflowY === 'visible' ? undefined : true
    }
    const isUnreachable = (element: Element) => {
      const { top, height } = element.getBoundingClientRect()
      if (height < 4 || !element.checkVisibility({ opacityProperty: true, visibilityProperty: true })) return false
      // Climbs from the element outwards, and the first ancestor that settles the question
      // decides. A scrolling frame therefore rescues its content even if a frame further out cuts
      // off.
      for (let ancestor = element.parentElement; ancestor; ancestor = ancestor.parentElement) {
        const frame = ancestor.getBoundingClientRect()
        const isHidden = cutsOff(ancestor)
        if (isHidden === false) return false
        // Frames up to 200 px high are passed over. In a frame that ends at 560 px, an element
        // counts as unreachable from a top of 556 px.
        if (isHidden && frame.height > 200 && top >= frame.bottom - 4) return true
        // A fixed box is placed relative to the window, so frames further out don't matter for its
        // content.
        if (getComputedStyle(ancestor).position === 'fixed') return false
      }
      return false
    }
    // The page on top is the last one in the document.
    const shown = [...document.querySelectorAll('[data-page]')].at(-1)!
    const elements = [...shown.querySelectorAll<HTMLElement>('button, a, input, img, p, span, h2, li, time')]
    return elements.filter(isUnreachable).map((element) => element.innerText || element.className)
  }, ignoresScrolling)

/**
 * Numbers start at 1, so the last of 30 rows is number 30.
 */
const makeRows = <Row>(count: number, row: (number: number) => Row) =>
  Array.from({ length: count }, (_, index) => row(index + 1))
const makePrize = (number: number) => ({
  lotteryRecordId: number,
  awardName: `第${number}份奖品`,
  awardType: 3,
  useStatus: 0,
  winningTime: '2026-12-01',
  endTime: '2099-12-31',
})

/**
 * Pages that were designed for little content. `answers` fills some of them with as much as a shop may have. `last` is
 * a text that the page shows once it has loaded.
 */
const pages: [name: PageName, last: string, params?: object, answers?: Record<string, unknown>][] = [
  [
    'SearchRank',
    '第10个热词',
    {},
    { '/search/frontapi/hotRank/list': [{ name: '热搜总榜', items: makeRows(30, (n) => ({ name: `第${n}个热词` })) }] },
  ],
  ['Hermes', '小计', { hermesId: 3500001, subType: 4601 }],
  [
    'OrderConfirmCashier',
    '第6种支付',
    { orderCode: '1', orderAmount: 99 },
    {
      '/frontier-trade-web/frontapi/cashier/gateway/get': {
        orderAmount: 99,
        payGatewayList: makeRows(6, (n) => ({ payChannel: n, paymentConfigId: n, paymentThirdparty: `第${n}种支付` })),
      },
    },
  ],
  ['MyStoreGuide', '立即绑定'],
  ['MyMobile', '确认更换'],
  ['CommunityGrouponVerification', '点击手工输入核销码'],
  ['PositionChooseCity', '热门城市'],
]

test('all content of a page can be scrolled into view, even with large letters in a low window', async ({
  page,
  sandbox,
}) => {
  await page.setViewportSize({ width: 360, height: 340 })
  await sandbox.logIn(page)
  await openApp(page)
  // The style belongs to the current document, so it is added after the app has opened and holds
  // while pages change inside it.
  await page.addStyleTag({ content: 'html { -webkit-text-size-adjust: 200% !important }' })
  for (const [name, last, params, answers = {}] of pages) {
    for (const [path, data] of Object.entries(answers))
      await sandbox.planResponse({ path, times: 9, reply: { code: '0', data } })
    await openPage(page, name, params)
    await expect(pageNamed(page, name).getByText(last).first()).toBeVisible()
    // Proves first that the page is too high for the window. If everything fitted, the next check
    // would pass without testing any scrolling.
    await expect.poll(() => findUnreachableTexts(page, true), `${name} is higher than the window`).not.toEqual([])
    expect(await findUnreachableTexts(page), name).toEqual([])
  }
})

test('with large letters, a lottery’s prizes and the measures of a size profile are shown in full', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { mobile: '13800000000' })
  await openApp(page)
  await page.addStyleTag({ content: 'html { -webkit-text-size-adjust: 200% !important }' })
  const orderQuery = { currentPage: 1, itemsPerPage: 1, orderStatus: 1060 }
  // Takes the first order found. If the account has none with this status, the test stops here.
  const [{ orderCode }] = await getFromServer(page, '/oms-api/frontapi/myorder/query/list', orderQuery)
  for (const [name, params, selector, text] of [
    ['OrderConfirmPaySuccess', { orderCode }, '.luck__cell', '抱抱小熊公仔'],
    ['MySize', {}, '.size-row__values', '尺码'],
  ] as const) {
    await openPage(page, name, params)
    const box = pageNamed(page, name).locator(selector, { hasText: text })
    await expect(box).toBeVisible()
    // Letters may be up to 3 px higher than their line without being cut.
    const isCut = (box: Element) =>
      [box, ...box.children].some(
        (part) => part.scrollHeight > part.clientHeight + 3 || part.scrollWidth > part.clientWidth,
      )
    expect(await box.evaluate(isCut), name).toBe(false)
  }
})

test('the last of 30 prizes can be scrolled into view and claimed', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await page.route('**/lottery/user/list*', (route) => {
    // Page 3 starts from 20, so its ten rows are prizes 21 to 30.
    const from = 10 * (Number(new URL(route.request().url()).searchParams.get('page')) - 1)
    return route.fulfill({ json: { code: '0', data: makeRows(10, (number) => makePrize(from + number)), total: 30 } })
  })
  await page.goto('/#/activity/my-prize')
  const last = page.getByRole('article').filter({ hasText: '第30份奖品' }).getByRole('button', { name: '立即领取' })
  // The prizes come ten at a time, so a single drag can't reach the last one. Each try drags up by
  // 400 px and then looks for the button.
  await expect(async () => {
    await drag(page, [180, 500], [180, 100])
    await expect(last).toBeInViewport({ timeout: 200 })
  }).toPass({ intervals: [100] })
  // Comes after the check for visibility, because `tap` scrolls by itself and would hide a list
  // that can't be dragged.
  await last.tap()
  await expect(page.getByPlaceholder('请输入收货人姓名')).toBeVisible()
})
