/*
 * Covers adding discount codes and passing one on. In the first test, `page` adds a code and
 * shares it, and `friend` opens the receiving page with the query of the shared link, so the code
 * must have been added before. The second test adds two codes while the response for the first is
 * held back.
 */
import { expect, holdRequests, loseResponse, recordToasts, pageNamed, namesOfOpenPages, test } from '../shopper'

test('a discount code can be typed in, and received by a friend through a link', async ({ page, friend, sandbox }) => {
  test.slow() // the story takes longer, since two shoppers use the app on one machine
  await sandbox.logIn(page)
  await page.goto('/#/my-discount-code')
  const toasts = await recordToasts(page)
  await expect(page.getByText('暂无优惠码')).toBeVisible()
  await page.getByRole('button', { name: '添加优惠码' }).tap()
  const dialog = page.getByRole('dialog', { name: '添加优惠码' })
  await dialog.getByRole('button', { name: '确定' }).tap()
  await expect.poll(toasts).toContain('请输入优惠码')
  await dialog.getByPlaceholder('请输入优惠码').fill('优惠')
  await dialog.getByRole('button', { name: '确定' }).tap()
  await expect.poll(toasts).toContain('优惠码禁止输入汉字')
  const adding = '/hermes-web/frontapi/mydiscountcode/bind/add'
  // Both messages so far came from the form itself, before anything was sent.
  expect(await sandbox.requests(adding)).toHaveLength(0)
  await sandbox.planResponse({ path: adding, reply: { code: '050805', message: '优惠码已过期' } })
  await dialog.getByPlaceholder('请输入优惠码').fill('lumeno00')
  await dialog.getByRole('button', { name: '确定' }).tap()
  await expect.poll(toasts).toContain('优惠码已过期')
  await dialog.getByPlaceholder('请输入优惠码').fill('lumeno95')
  // Although the response gets lost, the shopper must read that the code was added, and the list
  // must contain it once, as 全部(1) shows.
  await loseResponse(page, adding)
  await dialog.getByRole('button', { name: '确定' }).tap()
  await expect.poll(toasts).toContain('添加成功')
  await expect(page.getByRole('button', { name: '全部(1)' })).toBeVisible()
  await page.waitForTimeout(300) // just after the dialog has closed by itself, no tap counts

  await page.getByRole('button', { name: '更多' }).tap()
  const response = page.waitForResponse('**/common/share/code/add')
  await page.getByText('分享', { exact: true }).tap()
  const { shareHref } = (await (await response).json()).data

  // Just the query of the link matters here. It is put behind the app's own route, so the host in
  // `shareHref` plays no part.
  await friend.goto(`/#/my-discount-code/receive${new URL(shareHref).search}`)
  await expect(friend.getByText('满100元可用,上限30元')).toBeVisible()
  // 188 and the last eight digits of the clock make eleven digits: a time ending in 00123456 gives
  // 18800123456.
  const mobile = `188${String(Date.now()).slice(-8)}`
  await friend.getByPlaceholder('请输入手机号').fill(mobile)
  await friend.getByRole('button', { name: '获取验证码' }).tap()
  const receive = friend.getByRole('button', { name: '点击领取' })
  const result = pageNamed(friend, 'MyDiscountCodeResult')
  await friend.getByPlaceholder('请输入验证码').fill('000000')
  await receive.tap()
  await expect(result.getByText('领取失败')).toBeVisible()
  await friend.goBack()
  await expect(result).toHaveCount(0)
  await friend.getByPlaceholder('请输入验证码').fill(await sandbox.codeFor(mobile))
  await receive.tap()
  // After the right code, the app opens the login before it shows the result.
  await expect.poll(() => namesOfOpenPages(friend)).toContain('UserLogin')
  // The mobile number must not end up in the address, which the browser's history keeps.
  expect(friend.url()).not.toContain(mobile)
})

test('the next discount code can be added while the response for the last one is missing', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto('/#/my-discount-code')
  // The request for lumeno95 alone is held. The one for hello5 gets through, as HELLO5 appears
  // before `respond` is called.
  const respond = await holdRequests(page, '/mydiscountcode/bind/add', 1)
  const dialog = page.getByRole('dialog', { name: '添加优惠码' })
  for (const code of ['lumeno95', 'hello5']) {
    await page.getByRole('button', { name: '添加优惠码' }).tap()
    // The dialog must open empty, although the last code was never confirmed.
    await expect(dialog.getByPlaceholder('请输入优惠码')).toHaveValue('')
    await dialog.getByPlaceholder('请输入优惠码').fill(code)
    const request = page.waitForRequest('**/mydiscountcode/bind/add')
    await dialog.getByRole('button', { name: '确定' }).tap()
    await request
    // Without a response the first dialog stays open and is closed by hand. The second has to
    // close by itself.
    if (code === 'lumeno95') await dialog.getByRole('button', { name: '关闭' }).tap()
    await expect(dialog).toBeHidden()
  }
  await expect(page.getByText('HELLO5')).toBeVisible()
  respond()
  await expect(page.getByText('LUMENO95')).toBeVisible()
})
