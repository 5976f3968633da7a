// Draws the README's picture again from the built app: `npx tsx scripts/draw-readme-picture.ts`.
import { writeFileSync } from 'node:fs'
import { chromium } from '@playwright/test'
import sharp from 'sharp'
import { findChromium } from './chromium.mjs'

const port = process.env.PORT ?? '8399'
// Static imports run before any statement of a module. The sandbox is therefore loaded with
// `import()` below, so that these settings are in place when its code first runs.
Object.assign(process.env, { PORT: port, SANDBOX_DATA: '' })
await import('../sandbox/main.ts')
const { productByName } = await import('../sandbox/world/index.ts')

const browser = await chromium.launch({ executablePath: findChromium() })
const phone = { viewport: { width: 390, height: 844 }, deviceScaleFactor: 2, isMobile: true, hasTouch: true }
const context = await browser.newContext({ ...phone, baseURL: `http://localhost:${port}`, locale: 'zh-CN' })
// Leaves out the adverts in the home page's popup, which would cover the page.
await context.route(/\/ad\/search\?.*\bspace=204\b/, (route) => route.fulfill({ json: { code: '0', data: {} } }))
const page = await context.newPage()

async function takeScreenshot(path: string) {
  await page.goto(path)
  await page.waitForLoadState('networkidle')
  await page.waitForTimeout(1000) // waits until the pictures have faded in
  return (await page.screenshot()).toString('base64')
}

/**
 * `page.request` shares its cookies with the page. The answer also holds `ut` and `mobile`, which
 * the page stores further down.
 */
const { data: login } = await (
  await page.request.post('/sandbox/control/session', { data: { hasAddresses: true } })
).json()
/**
 * Has to come before `evaluate`: `window.$utils` exists only once the app is open in the page.
 */
const home = await takeScreenshot('/#/index')
const skuIds = ['鲜奶草莓蛋糕', '徐闻凤梨', '直筒牛仔裤'].map((name) => productByName(name).skus[0].id)
// This function runs in the browser and sees none of the script's variables, so the login and the
// ids are handed over as arguments.
await page.evaluate(
  async ([{ ut, mobile }, skuIds]) => {
    const { minCache, minRequest } = window.$utils
    minCache.set('ut', ut)
    minCache.set('mobile', mobile)
    for (const storeMpId of skuIds)
      await minRequest.post('/frontier-trade-web/frontapi/cart/add/update', { detail: { storeMpId, num: 1 } })
  },
  [login, skuIds] as const,
)
const product = await takeScreenshot(`/#/product/detail?mpId=${productByName('鲜奶草莓蛋糕').id}`)
const cart = await takeScreenshot('/#/cart')

const frame = await browser.newPage({ viewport: { width: 1000, height: 700 }, deviceScaleFactor: 1.6 })
// With its border each picture is 314 px wide, so three take 942 of the 980 px between the
// margins, which leaves two gaps of 19 px.
await frame.setContent(`
  <style>
    body { display: flex; justify-content: space-between; margin: 10px }
    img { width: 300px; border: 7px solid #222; border-radius: 34px }
  </style>
  ${[home, product, cart].map((png) => `<img src="data:image/png;base64,${png}">`).join('')}`)
/**
 * Keeps the area around the rounded frames transparent, which WebP can store.
 */
const picture = await frame.screenshot({ omitBackground: true })
writeFileSync('docs/lumeno.webp', await sharp(picture).webp({ quality: 78, effort: 6 }).toBuffer())
// The browser is still open and would keep the process alive.
process.exit()
