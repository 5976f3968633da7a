/*
 * Measures how well texts stand out from their backgrounds, by day and in night mode, which the
 * class theme--dark on the root element switches on. The measurement runs inside the browser and
 * returns one ratio for each pair of text and class name, so two measurements of a page can be
 * matched by key. One group of tests recolours the modules of fetched pages, another test serves a
 * small page of its own, and the last compares a single background colour. Content has to be
 * visible before a measurement, since texts not yet rendered would be missing from it.
 */
import type { Page } from '@playwright/test'
import type { CmsPage } from '../../src/api/cms'
import { expect, test } from '../shopper'

/** Returns the contrast between each visible text and its background. Texts on pictures are left out. */
const textContrasts = (page: Page) =>
  page.evaluate(() => {
    // An opaque colour such as rgb(255, 248, 220) gives three numbers. A fourth number is the
    // opacity, and its absence means fully opaque.
    const channelsOf = (color: string) => Array.from(color.matchAll(/[\d.]+/g), ([part]) => Number(part))
    const blend = ([red, green, blue, share = 1]: number[], background: number[]) =>
      [red, green, blue].map((part, index) => part * share + background[index] * (1 - share))
    // The 0.05 belongs to the luminance itself: black gives 0.05 and white 1.05, so their ratio is
    // 21 and no division by zero can occur.
    const luminanceOf = ([red, green, blue]: number[]) =>
      0.2126 * (red / 255) ** 2.2 + 0.7152 * (green / 255) ** 2.2 + 0.0722 * (blue / 255) ** 2.2 + 0.05
    // Climbs through the ancestors until a colour is opaque, then blends the layers on the way
    // back, with white beneath the root. A background picture met on the climb gives undefined,
    // which passes through the waiting calls and leaves the text out.
    function backgroundOf(element: Element | null): number[] | undefined {
      if (!element) return [255, 255, 255]
      const { backgroundColor, backgroundImage } = getComputedStyle(element)
      if (backgroundImage !== 'none') return
      const color = channelsOf(backgroundColor)
      const colorBelow = color[3] === undefined ? color : backgroundOf(element.parentElement)
      return colorBelow && blend(color, colorBelow)
    }
    const found: Record<string, number> = {}
    const texts = document.createTreeWalker(document.querySelector('#app')!, NodeFilter.SHOW_TEXT)
    for (let text = texts.nextNode(); text; text = texts.nextNode()) {
      const element = text.parentElement!
      const background = text.textContent!.trim() && element.checkVisibility() && backgroundOf(element)
      if (!background) continue
      const ratio =
        luminanceOf(blend(channelsOf(getComputedStyle(element).color), background)) / luminanceOf(background)
      // Light text on dark gives a ratio above 1, dark text on light one below 1. Taking the
      // larger of the ratio and its inverse puts both on the same scale.
      found[`${text.textContent} .${element.className}`] = Math.max(ratio, 1 / ratio)
    }
    return found
  })

const designs = [
  { name: 'pale', ground: '#fff8dc', ink: '#333333', active: '#8b0000', contentColor: 1 },
  { name: 'dark', ground: '#262626', ink: '#f5f5f5', active: '#e8c070', contentColor: 2 },
]
const pages = [
  { address: '/#/pages/store/index?storeId=1003', text: '个粉丝' },
  { address: '/#/category', text: '已售' },
  { address: '/#/index', text: '先领券' },
]
for (const { name, ground, ink, active, contentColor } of designs)
  test(`the retailer’s texts on ${name} backgrounds stay readable in night mode`, async ({ page }) => {
    // Stays in force for all the addresses below. The fetched reply keeps its modules, and only
    // their colours and style settings are overwritten; a reply without data passes through with
    // no module to change.
    await page.route('**/cms/page/release/get*', async (route) => {
      const { data, ...reply }: { data?: CmsPage } = await (await route.fetch()).json()
      for (const { templateCode, templateVariable } of data?.moduleList ?? []) {
        const colors = { bgColor: ground, backgroundColor: ground, color: ink, fontColor: ink, activeColor: active }
        const contents = { bgStyle: 1, backgroundStyle: 1, contentColor, contentStyle: contentColor }
        Object.assign(templateVariable, colors, contents, templateCode === 'platform-category' && { style: 4 })
      }
      await route.fulfill({ json: { ...reply, data } })
    })
    for (const { address, text } of pages) {
      await page.goto(address)
      await expect(page.getByText(text).first()).toBeVisible()
      const byDay = await textContrasts(page)
      // The addresses differ only after the #, so page.goto keeps the same document. Without the
      // second toggle, night mode would carry over and the next page's values by day would be
      // measured at night.
      const toggleNight = () => page.evaluate(() => document.documentElement.classList.toggle('theme--dark'))
      await toggleNight()
      const byNight = await textContrasts(page)
      await toggleNight()
      // Night may cost up to 15% of the contrast, and contrast by day counts up to 4.5 at most. A
      // text with 10 by day needs 3.825 at night, one with 3 needs 2.55.
      const unreadableTexts = Object.keys(byDay).filter((text) => byNight[text] < 0.85 * Math.min(byDay[text], 4.5))
      expect(unreadableTexts, address).toEqual([])
    }
  })

test('the app’s own texts are readable on any page colour, by day and in night mode', async ({ page }) => {
  const link = { type: 3, data: '帐篷' }
  const blocks = {
    'nav-bar': { style: 2, titleType: 1, title: '户外季', backgroundStyle: 1 },
    title: { style: 1, titleName: '露营', openJump: true, jumpStyle: 2, tip: '更多', link },
    coupon: { style: 1, rowCouponNum: 2, showFloorTitle: true, floorTitle: '先领券再下单', tip: '领券中心', link },
    goods: { style: 1, lineNum: 2 },
  }
  await page.route('**/module/product/list*', (route) => route.fulfill({ status: 500 }))
  // The route's handler reads this variable at each request, and the loop below assigns to it
  // directly. That is why a reload is enough to get the same page in the next colour.
  let ground = ''
  await page.route(/release\/get\?.*\btype=12\b/, (route) => {
    const moduleList = Object.entries(blocks).map(([templateCode, templateVariable], id) => ({
      id,
      templateCode,
      templateVariable: { ...templateVariable, ...(templateCode === 'nav-bar' && { backgroundColor: ground }) },
    }))
    return route.fulfill({ json: { code: '0', data: { bgColor: ground, moduleList } } })
  })
  await page.goto('/#/pages/example/marketing?type=12')
  for (ground of ['#111111', '#e00000', '#fff3e0']) {
    await page.reload()
    await expect(page.getByText('先领券再下单')).toBeVisible()
    await expect(page.getByText('点击重试')).toBeVisible()
    for (const isNight of [false, true]) {
      await page.evaluate((isNight) => document.documentElement.classList.toggle('theme--dark', isNight), isNight)
      const seen = await textContrasts(page)
      // Guards the next check: a text that was skipped or not rendered would otherwise go
      // unnoticed, and the minimum of no values at all is Infinity, which would pass.
      expect(Object.keys(seen)).toHaveLength(6)
      expect(Math.min(...Object.values(seen)), `${ground} ${JSON.stringify(seen)}`).toBeGreaterThan(4)
    }
  }
})

test('the goods of a trial promotion have a dark background in night mode', async ({ page }) => {
  await page.goto('/#/hermes/trial')
  const goods = page.locator('.trials')
  await expect(goods).toHaveCSS('background-color', 'rgb(255, 255, 255)')
  await page.evaluate(() => document.documentElement.classList.add('theme--dark'))
  await expect(goods).toHaveCSS('background-color', 'rgb(51, 51, 51)')
})
