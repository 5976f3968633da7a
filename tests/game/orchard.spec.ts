/*
 * Waters trees in the orchard game, the member's own and a friend's, and follows the feed that
 * this costs and earns. Each watering takes 10g from the can's stock, so its label shows how many
 * have counted, while the log and the requests confirm it. The second story needs two browsers,
 * because the link copied by one member has to be opened by another.
 */
import { expect, loseResponse, recordToasts, openApp, pageNamed, test } from '../shopper'
import { logInAndOpenGame } from './game-pages'

test('two quick taps water the tree once, and after a lost request it can be watered again', async ({
  page,
  sandbox,
}) => {
  const orchard = await logInAndOpenGame(page, sandbox, 'OrchardGame')
  const can = orchard.getByRole('button', { name: '浇水' })
  await expect(can).toHaveText('30g')
  const toasts = await recordToasts(page)
  await can.tap()
  await can.tap()
  await expect(orchard.locator('.orchard__spray--on')).toBeAttached()
  // The stock stays at 30g while the water is spraying and drops afterwards. It must stop at 20g,
  // since the second tap may not water again.
  await expect(can).toHaveText('30g')
  await expect(can).toHaveText('20g')
  await expect(orchard.getByText('再浇水19次')).toBeVisible()
  expect(await toasts()).toContain('浇水成功')

  await sandbox.planResponse({ path: '/app?r=orchard/jiaoshui', fails: true })
  await can.tap()
  await expect.poll(toasts).toContain('网络不给力')
  await can.tap()
  await expect(can).toHaveText('10g')
  // Counts the first watering, the lost one and its repetition. The quick second tap has sent
  // nothing.
  expect(await sandbox.requests('/app?r=orchard/jiaoshui')).toHaveLength(3)

  await orchard.getByRole('button', { name: '果实明细' }).tap()
  // The lost request has left no entry, which agrees with the stock falling from 30g to 10g.
  await expect(pageNamed(page, 'logs').getByText('给果树浇水')).toHaveCount(2)
})

test('opening a shared link makes two members friends, who can water each other’s trees', async ({
  page,
  friend,
  sandbox,
  context,
}) => {
  test.setTimeout(120_000)
  // Without these permissions the test couldn't read the link that the app copies.
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  const orchard = await logInAndOpenGame(page, sandbox, 'OrchardGame')
  await orchard.getByRole('button', { name: '好友' }).tap()
  await orchard.getByRole('button', { name: '添加好友' }).tap()
  await expect(page.getByText('链接已复制')).toBeAttached()
  const link = await page.evaluate(() => navigator.clipboard.readText())

  await sandbox.logIn(friend)
  await openApp(friend)
  const toasts = await recordToasts(friend)
  await friend.goto(link)
  await expect.poll(toasts).toContain('是好友啦')
  const friendsOrchard = pageNamed(friend, 'OrchardGame')
  await friendsOrchard.getByRole('button', { name: '好友' }).tap()
  await expect(friendsOrchard.getByRole('button', { name: '串门' })).toBeVisible()
  // The gift belongs to the member who sent the link, so the friend who opened it has nothing to
  // claim.
  await expect(friendsOrchard.getByRole('button', { name: '领取' })).toHaveCount(0)
  await friendsOrchard.getByRole('button', { name: '串门' }).tap()
  const visited = pageNamed(friend, 'other')
  await visited.getByRole('button', { name: '帮浇水' }).tap()
  await expect(visited.getByText('再浇水19次')).toBeVisible()
  await visited.getByRole('button', { name: '我的果园' }).tap()
  await expect(visited).toHaveCount(0)
  // Helping costs the friend 10g of their own 30g. The button may still be hidden while the
  // visited page closes, hence includeHidden.
  await expect(friendsOrchard.getByRole('button', { name: /^浇水/, includeHidden: true })).toHaveText('20g')

  await orchard.getByRole('tab', { name: '我的邀请' }).tap()
  // The gift must count as claimed even though the page never gets the response.
  await loseResponse(page, 'orchard/yaoqingJl')
  // Names match in part by default, so without exact this would also find 已领取.
  await orchard.getByRole('button', { name: '领取', exact: true }).tap()
  await expect(orchard.getByRole('button', { name: '已领取' })).toBeVisible()
  await page.goBack()
  // The gift adds 20g to the 30g once, in spite of the lost response.
  await expect(orchard.getByRole('button', { name: '浇水' })).toHaveText('50g')
  await orchard.getByRole('button', { name: '足迹' }).tap()
  await expect(pageNamed(page, 'logs').getByText('来帮你浇水')).toBeVisible()
})
