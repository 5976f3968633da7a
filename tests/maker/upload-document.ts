import type { Page } from '@playwright/test'

/**
 * Uploads one of the test cards from the operator's page. `card` is the name of the test card on that page, and
 * `button` is the name of the button that opens the phone's album.
 */
export async function uploadDocument(page: Page, form: ReturnType<Page['locator']>, button: string, card: string) {
  const operator = await (await page.request.get('/sandbox/')).text()
  const [, url] = new RegExp(`href="([^"]*)" download="${card}`).exec(operator)!
  const buffer = await (await page.request.get(url)).body()
  const chooser = page.waitForEvent('filechooser')
  await form.getByRole('button', { name: button }).first().tap()
  await (await chooser).setFiles({ name: 'card.webp', mimeType: 'image/webp', buffer })
}
