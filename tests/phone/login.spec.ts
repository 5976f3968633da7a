/*
 * Tests that a logout removes a member's data from the web page's storage, the phone's preferences
 * and its cookies.
 */
import { logInByPassword, openPage, openTab, pageNamed } from '../shopper'
import { expect, onBothPhones, test } from './phone'

onBothPhones(() => {
  test('a member logs in, and leaves nothing of theirs on the phone after the logout', async ({ page, phone }) => {
    await phone.openShop()
    await openPage(page, 'MyAddress')
    await logInByPassword(page, '13800000000')
    await expect(pageNamed(page, 'MyAddress').getByText('天平路').first()).toBeVisible()
    await openTab(page, 'Cart') // with this page, the trade service starts a session for the member
    await expect(pageNamed(page, 'Cart')).toBeVisible()

    const readLocalStorage = () => page.evaluate(() => ({ ...localStorage }))
    const readAllStorages = async () =>
      JSON.stringify([await readLocalStorage(), [...phone.preferences], phone.cookies()])
    const { ut, JSESSIONID: session } = await readLocalStorage()
    // Each stored entry is JSON text with the actual value in its data field.
    const secrets = [ut, session].map((entry) => JSON.parse(entry).data)
    // Proves that the search through the storages can find the session at all. Otherwise the check
    // after the logout could pass without meaning anything.
    expect(await readAllStorages()).toContain(secrets[1])

    await openPage(page, 'UserSetting')
    await page.getByRole('button', { name: '退出登录' }).tap()
    await expect(pageNamed(page, 'Mine')).toBeVisible()
    // One pattern covers the mobile number, the address and both secrets, so a trace of a single
    // one fails the test.
    await expect.poll(readAllStorages).not.toMatch(new RegExp(['13800000000', '天平路', ...secrets].join('|')))
  })
})
