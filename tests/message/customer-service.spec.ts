import { expect, test } from '../shopper'

test('the answer of customer service appears among the messages, and leads back to the chat', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto('/#/my-sobot/index')
  const chat = page.frameLocator('[data-page=MySobot] iframe')
  await chat.getByRole('textbox').fill('发票怎么开？')
  await chat.getByRole('button', { name: '发送' }).click()
  await expect(chat.getByText('申请开票')).toBeVisible()

  // The chat is another company's page. It must not reach the app or its login.
  const tryToReachApp = () => {
    try {
      return [typeof (parent as any).$utils, document.cookie]
    } catch (error) {
      return (error as Error).name
    }
  }
  expect(await chat.locator('body').evaluate(tryToReachApp)).toBe('SecurityError')

  const reply = { code: '130299', message: '系统消息维护中' }
  await page.route(/news\/summary\/get/, (route) => route.fulfill({ json: reply }))
  await page.goto('/#/news/news-center')
  await expect(page.getByText(reply.message)).toBeVisible()
  await page.getByText('申请开票').tap()
  await expect(page.getByRole('heading', { name: 'Lumeno客服' })).toBeVisible()
  await expect(chat.last().getByText('发票怎么开？')).toBeVisible()
})
