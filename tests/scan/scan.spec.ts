import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import qrcode from 'qrcode'
import { findChromium } from '../../scripts/chromium.mjs'
import { expect, openHome, namesOfOpenPages, topPageQuery, test as base } from '../shopper'

/**
 * Test in which the browser's camera shows a film. The browser reads the file with the film again whenever the camera
 * is switched on.
 */
const test = base.extend<object, { film: string }>({
  film: [
    // oxlint-disable-next-line no-empty-pattern -- the runner reads what a fixture needs from this pattern
    async ({}, use) => {
      const folder = mkdtempSync(join(tmpdir(), 'camera-'))
      await use(join(folder, 'film.y4m'))
      rmSync(folder, { recursive: true })
    },
    { scope: 'worker' },
  ],
  launchOptions: [
    async ({ film }, use) => {
      writeFileSync(film, makeVideo())
      const args = [
        '--use-fake-device-for-media-stream',
        '--use-fake-ui-for-media-stream',
        `--use-file-for-fake-video-capture=${film}`,
      ]
      await use({ executablePath: findChromium(), args })
    },
    { scope: 'worker' },
  ],
})

const [width, height] = [1280, 720]

/** Returns a white frame of a film, with the QR code of `text` in its middle. `side` is the code's size in px. */
function makeFrame(side: number, text?: string) {
  const light = Buffer.alloc(width * height, 235)
  if (text) {
    const { modules } = qrcode.create(text)
    const corner = ((height - side) / 2) * width + (width - side) / 2
    const moduleAt = (pixel: number) => Math.floor((pixel * modules.size) / side)
    for (let y = 0; y < side; y++) {
      for (let x = 0; x < side; x++) if (modules.get(moduleAt(y), moduleAt(x))) light[corner + y * width + x] = 16
    }
  }
  return [Buffer.from('FRAME\n'), light, Buffer.alloc(light.length / 2, 128)]
}

/**
 * Returns a film in which the code changes its size, as if the shopper moved the phone. Some codes can't be read at
 * every distance.
 */
const makeVideo = (text?: string) =>
  Buffer.concat([
    Buffer.from(`YUV4MPEG2 W${width} H${height} F10:1 Ip A1:1 C420jpeg\n`),
    ...[330, 330, 280, 280, 360, 360, 300, 300].flatMap((side) => makeFrame(side, text)),
  ])

async function startCamera(page: Page) {
  await page.locator('.plat-index').getByRole('button', { name: '扫一扫' }).tap()
  await page.getByRole('button', { name: '使用摄像头' }).tap()
}

test('scanning a code of the shop opens its page, and any other code is searched for', async ({
  page,
  film,
  request,
}) => {
  const shared = await request.post('/social-web/frontapi/common/share/code/add', { data: { type: 68 } })
  const { shareHref, shareCode } = (await shared.json()).data
  const foreign = `https://other.example/?shareCode=${shareCode}`
  await openHome(page)

  for (const [text, name, query] of [
    ['pages/product/detail?scene=abc&mpId=9', 'ProductDetail', { scene: 'abc' }],
    [shareHref, 'IntegralMall', {}],
    [`${new URL(shareHref).origin}/#/pages/product/detail?mpId=9`, 'ProductDetail', { mpId: '9' }],
    [foreign, 'SearchScanResult', { id: foreign }],
  ] as const) {
    writeFileSync(film, makeVideo(text))
    await startCamera(page)
    await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index', name])
    expect(await topPageQuery(page)).toEqual(query)
    await expect(page).not.toHaveURL(/#\/index$|wx-share-page/)
    await page.goBack()
  }
})

test('the back key closes the scanner and switches the camera off', async ({ page, film }) => {
  writeFileSync(film, makeVideo())
  await openHome(page)
  await startCamera(page)
  const scanner = page.locator('.scanner-dialog')
  await expect(scanner.locator('.close-button')).toBeVisible()
  const camera = await scanner
    .locator('video')
    .evaluateHandle((video: HTMLVideoElement) => (video.srcObject as MediaStream).getTracks()[0])

  await page.goBack()
  await expect(scanner).toBeHidden()
  expect(await camera.evaluate((track) => track.readyState)).toBe('ended')
  expect(await namesOfOpenPages(page)).toEqual(['Index'])
})
