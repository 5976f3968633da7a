import { advertRequest, expect, openHome, pagesOf, test } from '../shopper'

test('a friend who registers by the code of a poster is a customer from then on', async ({
  page,
  browser,
  sandbox,
}) => {
  test.setTimeout(120_000)
  await openHome(page)
  await sandbox.logIn(page)
  await page.goto('/#/my-distribution/invite')
  await expect(page.getByRole('img', { name: '邀请海报' })).toBeVisible()
  const download = page.waitForEvent('download')
  await page.getByRole('button', { name: '保存相册后分享给好友' }).tap()
  await download

  // The same invitation has the same code as the poster.
  const [{ body }] = await sandbox.requests('/api/weixin/getQrImgBase64')
  const shareCode = await page.evaluate(
    async ({ bizType: type, bizValue }) =>
      (await (window as any).$utils.minRequest.post('/social-web/frontapi/common/share/code/add', { type, bizValue }))
        .data.shareCode,
    body,
  )
  const context = await browser.newContext()
  await context.route(advertRequest, (route) => route.fulfill({ json: { code: '0', data: {} } }))
  const friend = await context.newPage()
  await openHome(friend)
  await friend.evaluate(() => {
    const { minCache } = (window as any).$utils
    minCache.set('position', { longitude: 121.5, latitude: 31.2 })
  })
  await friend.goto(`/?shareCode=${shareCode}`)
  const login = friend.locator('[data-page=UserLogin]')
  await login.getByRole('button', { name: '新用户注册' }).tap()
  const registration = friend.locator('[data-page=UserOtherRegistration]')
  const mobile = `135${String(Date.now()).slice(-8)}`
  await registration.getByPlaceholder('请输入您的手机号').fill(mobile)
  await registration.getByRole('checkbox').tap()
  await registration.getByRole('button', { name: '立即注册' }).tap()
  await expect.poll(() => sandbox.codeFor(mobile)).toBeTruthy()
  await friend.getByLabel('6位验证码').fill(await sandbox.codeFor(mobile))
  await expect.poll(() => pagesOf(friend)).toEqual(['Index'])

  await page.goto('/#/my-distribution/customer')
  const customers = page.locator('[data-page=MyDistributionCustomer]')
  await expect(customers.getByText(`135****${mobile.slice(-4)}`)).toBeVisible()
  await customers.getByRole('tab', { name: '分销员列表' }).tap()
  await expect(customers.getByText('暂无分销员')).toBeVisible()
})

test('an accepted application opens the centre in its own place', async ({ page, sandbox, request }) => {
  await openHome(page)
  await sandbox.logIn(page)
  await page.goto('/#/my-distribution/apply')
  const application = page.locator('[data-page=MyDistributionApply]')
  await application.getByRole('button', { name: '申请成为分销员' }).tap()
  await expect(application.getByText('申请中')).toBeVisible()

  const id = await page.evaluate(() => (window as any).$utils.minRequest.get('/crm-web/frontapi/member/info/get'))
  await request.post(`/sandbox/distributorApplications/${id.data.id}/通过`, { maxRedirects: 0 })
  await openHome(page)
  await page.goto('/#/my-distribution/apply')
  const centre = page.locator('[data-page=MyDistributionCenter]')
  await expect(centre.getByText('0.00')).toHaveCount(4)
  await centre.getByRole('button', { name: '返回' }).tap()
  await expect.poll(() => pagesOf(page)).toEqual(['Mine'])
})
