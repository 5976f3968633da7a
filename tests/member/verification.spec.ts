import type { Page } from '@playwright/test'
import { expect, noteToasts, openHome, pagesOf, test } from '../shopper'

const payDigits = '730519'

async function typeDigits(page: Page, digits: string) {
  // The page before may still be sliding out, with a keyboard of its own.
  const keyboard = page.locator('.number-keyboard:visible').last()
  for (const digit of digits) await keyboard.getByText(digit, { exact: true }).tap()
}

/** Everything that outlives the page in the browser. */
const tracesOf = (page: Page) => page.evaluate(() => location.href + JSON.stringify({ ...localStorage }))

test('a pay password is set by a member who has proved who they are, and leaves no trace', async ({
  page,
  sandbox,
}) => {
  await openHome(page)
  await sandbox.logIn(page)
  const mobile = await page.evaluate(() => (window as any).$utils.minCache.get('mobile'))
  await page.goto('/#/my-pay/set')
  await page.getByText('未设置').tap()
  await page.getByText('手机短信认证').tap()
  const told = await noteToasts(page)
  await page.getByText('获取验证码').tap()
  await expect.poll(told).toContain('验证码发送成功')
  await page.getByPlaceholder('请输入短信验证码').fill(await sandbox.codeFor(mobile))
  await page.getByRole('button', { name: '确定' }).tap()

  await expect(page.getByText('请输入6位数支付密码')).toBeVisible()
  await typeDigits(page, payDigits)
  await expect(page.getByText('请再次输入6位数支付密码')).toBeVisible()
  expect(await tracesOf(page)).not.toContain(payDigits)
  await typeDigits(page, '730518')
  await expect.poll(told).toContain('两次输入密码不一致')
  await page.locator('.number-keyboard:visible').getByLabel('删除').tap()
  await typeDigits(page, '9')

  await page.getByRole('button', { name: '确定' }).tap()
  await expect(page.locator('[data-page=UserSetting]')).toBeVisible()
  expect(await pagesOf(page)).toEqual(['Index', 'MyPaySet', 'UserSetting'])
  const [saved, ...more] = await sandbox.requests('/membra-web/frontapi/member/password/pay/update')
  expect(more).toEqual([])
  const { identification } = saved!.body as { identification: string }
  expect(identification).toBeTruthy()
  expect(JSON.stringify(saved)).not.toContain(payDigits)
  expect(await tracesOf(page)).not.toMatch(new RegExp(`${payDigits}|${identification}`))

  await page.goto('/#/my-pay/set')
  await expect(page.getByText('已设置')).toBeVisible()
})
