import type { Page } from '@playwright/test'

/**
 * Uploads a demo document, such as an ID card, from the operator's page (`/sandbox/`). `card` is the document's name on
 * that page, such as "银行卡". `button` is the name of the form's button that opens the phone's album.
 */
export async function uploadDocument(page: Page, form: ReturnType<Page['locator']>, button: string, card: string) {
  const operator = await (await page.request.get('/sandbox/')).text()
  const [, url] = new RegExp(`href="([^"]*)" download="${card}`).exec(operator)!
  const buffer = await (await page.request.get(url)).body()
  const chooser = page.waitForEvent('filechooser')
  await form.getByRole('button', { name: button }).first().tap()
  await (await chooser).setFiles({ name: 'card.webp', mimeType: 'image/webp', buffer })
}
