/*
 * Tells the stories of questions to other buyers, questions to the shop, and notices about goods
 * that are back in stock. Several people take part: members log in one after another in the same
 * browser page, while the operator's part is played by posting the forms of the sandbox's own
 * page. Because the server changes behind the app's back, the tests replace all open pages or
 * start the app again before they look for the result. Questions carry the current time in their
 * text, so that each run finds its own.
 */
import type { APIRequestContext, Page } from '@playwright/test'
import type { PageName } from '@/kit/pages'
import {
  failedResponse,
  expect,
  loseResponse,
  recordToasts,
  openTab,
  pageNamed,
  namesOfOpenPages,
  test,
} from '../shopper'

/** Id of jeans that the demo member has bought. */
const jeans = 1502020100
/**
 * Logging in with this number gives a member who has bought the jeans and is therefore invited to
 * answer. The logins without a number in the first story play people who ask or get no invitation.
 */
const buyer = '13800000000'

/**
 * The function runs in the browser and can't see the test's variables, so the target is passed as
 * an argument. Since every open page is replaced, the named one is built anew and loads current
 * data.
 */
const openAsOnlyPage = (page: Page, name: PageName, params = {}) =>
  page.evaluate((target) => window.$utils.router.replaceAll(target), { name, params })

/** Opens the app again for another person, on the page with that person's own questions. */
async function reopenAs(page: Page, logIn: () => Promise<unknown>) {
  await logIn()
  // Going from one `#` address to another wouldn't load the document again. The detour over an
  // empty page makes the app start afresh, with the new login.
  await page.goto('about:blank')
  await page.goto('/#/my-qa/list')
}

/** Taps a button of the operator's page (`/sandbox/`), in the row that contains `text`. */
async function pressOperatorButton(staff: APIRequestContext, text: string, button: string) {
  const page = await (await staff.get('/sandbox/')).text()
  // The page is searched as plain text. A row must contain both the text and the button, as the
  // same text can also stand in a row that has other buttons.
  const row = page.split('<tr>').find((row) => row.includes(text) && row.includes(`>${button}<`))!
  // Finds the `action` of the tag directly before the button, so a row with several forms yields
  // the right one: `<form action="/a"><button>发布<` gives `/a`. The button's name becomes part of
  // the pattern as it is, so it must not contain special characters. If no row fits, the
  // destructuring throws and the test ends here.
  const [, action] = new RegExp(`action="([^"]+)"[^>]*>\\s*<button>${button}<`).exec(row)!
  await staff.post(action)
}

test('only past buyers are asked to answer a question, and an answer that is held back appears after its approval', async ({
  page,
  sandbox,
  request,
}) => {
  test.slow() // the story takes longer, since three people log in one after another
  const question = `洗了会缩水吗？${Date.now()}`
  await sandbox.logIn(page)
  await page.goto(`/#/product/qa-list?mpId=${jeans}`)
  await page.getByRole('button', { name: '问问大家' }).tap()
  const field = page.getByLabel('说出您的问题，已购买的人会为您解答哦~')
  // Three characters, one fewer than the limit allows.
  await field.fill('缩水吗')
  // Recording starts before the tap, because a toast may be gone again by the time the test looks
  // for it.
  const toasts = await recordToasts(page)
  await page.getByRole('button', { name: '发布问题' }).tap()
  await expect.poll(toasts).toContain('输入字数限制4-50字哦')
  await field.fill(question)
  // The question reaches the list after a single further tap, even though the response to it is
  // lost.
  await loseResponse(page, '/consult/header/add')
  await page.getByRole('button', { name: '发布问题' }).tap()
  await expect(pageNamed(page, 'ProductQaList').getByText(question)).toBeVisible()
  await openAsOnlyPage(page, 'MyQaList')
  await page.getByRole('tab', { name: '我的提问' }).tap()
  await expect(pageNamed(page, 'MyQaList').getByText(question)).toBeVisible()

  // This login is a different person, who hasn't bought the jeans. The empty list shows that not
  // everybody is invited.
  await reopenAs(page, () => sandbox.logIn(page))
  await expect(page.getByText('暂无数据')).toBeVisible()

  await reopenAs(page, () => sandbox.logIn(page, { mobile: buyer }))
  const invitation = pageNamed(page, 'MyQaList').locator('article', { hasText: question })
  await invitation.getByRole('button', { name: '去回答' }).tap()
  // The story needs an answer that the sandbox holds back. This one is, as it invites the reader
  // to make contact elsewhere, and the app asks for a confirmation before it is sent.
  await page.getByLabel('点击这里，分享您的回答~').fill('不缩水，想看细节图加微信')
  await page.getByRole('button', { name: '发布回答' }).tap()
  await page.getByRole('button', { name: '确认' }).tap()
  await expect(invitation).toHaveCount(0)

  const inList = pageNamed(page, 'ProductQaList').getByRole('button', { name: question })
  await openAsOnlyPage(page, 'ProductQaList', { mpId: jeans })
  await expect(inList).toBeVisible()
  // The question is public already, but the answer must not be counted until the operator has
  // approved it.
  await expect(inList).not.toContainText('人进行了回答')
  await pressOperatorButton(request, '想看细节图', '发布')
  await openAsOnlyPage(page, 'ProductQaList', { mpId: jeans })
  await expect(inList).toContainText('1人进行了回答')
  await inList.tap()
  await expect(pageNamed(page, 'ProductQaDetail')).toContainText(/\d{4}-\d\d-\d\d \d\d:\d\d:\d\d/)

  await openAsOnlyPage(page, 'MyQaList')
  await page.getByRole('tab', { name: '我的回答' }).tap()
  await page.getByText(question).tap()
  await expect(page.getByText('共1条回答')).toBeVisible()
  await page.getByRole('button', { name: '删除回答' }).tap()
  await loseResponse(page, '/myqa/answer/delete')
  // `exact` leaves out the button 删除回答, which contains the same word. The last match is the one
  // that confirms the deletion.
  await page.getByRole('button', { name: '删除', exact: true }).last().tap()
  await expect(page.getByText('共0条回答')).toBeVisible()
  await page.getByRole('button', { name: '返回' }).last().tap()
  await expect(page.getByText(question)).toHaveCount(0)
  await page.getByRole('tab', { name: '邀请我答' }).tap()
  // Once the answer is deleted, the question is open to this member again. The second answer is
  // deleted from the list instead of the page with the details, so both ways are covered.
  await invitation.getByRole('button', { name: '去回答' }).tap()
  await page.getByLabel('点击这里，分享您的回答~').fill('完全不缩水')
  await page.getByRole('button', { name: '发布回答' }).tap()
  await page.getByRole('tab', { name: '我的回答' }).tap()
  const answered = pageNamed(page, 'MyQaList').locator('article', { hasText: '完全不缩水' })
  await answered.getByRole('button', { name: '删除' }).tap()
  await page.getByRole('button', { name: '删除', exact: true }).last().tap()
  await expect(answered).toHaveCount(0)
  await page.getByRole('tab', { name: '邀请我答' }).tap()
  // The invitation comes back after this deletion, too, and the product's list below no longer
  // counts an answer.
  await expect(invitation).toBeVisible()
  await openAsOnlyPage(page, 'ProductQaList', { mpId: jeans })
  await expect(inList).toBeVisible()
  await expect(inList).not.toContainText('人进行了回答')
})

test('the list of a member’s answers shows this member’s answer, not the first one to the question', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  // `page.request` shares the cookies of the page, so this returns the member who has just logged
  // in.
  const { data: member } = await (await page.request.get('/crm-web/frontapi/member/info/get')).json()
  // The member's own answer is second on purpose: an app that took the first one would show 偏大一码.
  // Only `userId` links an answer to the member.
  const listObj = [
    { id: 2, content: '偏大一码', userName: '小桃' },
    { id: 3, content: '很合身', userName: '阿朗', userId: member.id },
  ]
  const thread = { id: 1, merchantProductConsultHeaderId: 1, merchantProductId: jeans, content: '合身吗？', listObj }
  // The plan applies to the request for answered questions alone, so the page's other lists keep
  // their real content.
  const query = { userIsAnsweredFlag: '1' }
  const path = '/social-web/frontapi/myqa/question/list'
  await sandbox.planResponse({ path, query, times: 9, reply: { code: '0', data: [thread] } })
  await page.goto('/#/my-qa/list')
  await page.getByRole('tab', { name: '我的回答' }).tap()
  await expect(page.locator('article', { hasText: '合身吗？' })).toContainText('很合身')
})

test('a question to the shop can be sent again after a lost request, and the reply appears in the member’s list', async ({
  page,
  sandbox,
  request,
}) => {
  const text = `裤脚可以改短吗？${Date.now()}`
  await sandbox.logIn(page)
  // The shop's settings can't be loaded during this story, and asking a question has to work
  // without them.
  await sandbox.planResponse({ path: '/membra-web/public/config/listMulti', times: 9, reply: failedResponse })
  await page.goto(`/#/product/consult-list?mpId=${jeans}`)
  await page.getByRole('button', { name: '发布咨询' }).tap()
  const form = pageNamed(page, 'ProductConsultPublish')
  const field = form.getByLabel('请输入咨询内容~')
  const publish = form.getByRole('button', { name: '发布咨询' })
  const back = form.getByRole('button', { name: '返回' })
  await field.fill(text)
  const path = '/social-web/frontapi/productconsultpublish/product/consult/header/add'
  // Here the request itself fails, unlike a refusal that comes with a message. So the app shows
  // its text about the network.
  await sandbox.planResponse({ path, fails: true })
  const toasts = await recordToasts(page)
  await publish.tap()
  await expect.poll(toasts).toContain('网络不给力，请稍后再试')
  // Going back with unsent text brings up a question first. Choosing to stay must keep the text,
  // since it is sent again below.
  await back.tap()
  await page.getByRole('button', { name: '再想想' }).tap()
  await expect(field).toHaveValue(text)

  await publish.tap()
  await expect.poll(toasts).toContain('咨询成功！请耐心等待回复哦~')
  await back.tap()
  await expect(pageNamed(page, 'ProductConsultList').getByText(text)).toBeVisible()
  await page.getByRole('button', { name: '我的咨询' }).tap()
  const ownQuestions = pageNamed(page, 'MyConsultList')
  await expect(ownQuestions).toContainText('【客服会尽快回答您的问题，请耐心等待】')
  // The shopper has left the form by hand after the success message. The pause gives the app time
  // for anything it does late, and the list of pages then shows that nothing more was closed or
  // opened.
  await page.waitForTimeout(2000)
  expect(await namesOfOpenPages(page)).toEqual(['Index', 'ProductConsultList', 'MyConsultList'])

  await pressOperatorButton(request, text, '回复')
  await openAsOnlyPage(page, 'MyNewsList')
  await expect(pageNamed(page, 'MyNewsList')).toContainText('客服回复')
  await openTab(page, 'Mine')
  await page.getByRole('button', { name: '我的咨询' }).tap()
  await expect(ownQuestions).toContainText('已回复')
})

test('a member who waits for sold-out goods gets a message when they are back', async ({ page, sandbox, request }) => {
  await sandbox.logIn(page)
  await page.goto(`/#/product/arrival-notice?mpId=${jeans}`)
  const send = page.getByRole('button', { name: '确定' })
  // With neither switch turned on, there is nothing to send.
  await expect(send).toBeDisabled()
  await page.getByRole('switch', { name: '短信通知' }).tap()
  // A valid number, but not the one of the member's account, so the server's refusal has to reach
  // the shopper.
  await page.getByPlaceholder('请输入手机号').fill('13912345678')
  const toasts = await recordToasts(page)
  await send.tap()
  await expect.poll(toasts).toContain('短信只能发送到您账号绑定的手机号')
  await page.reload() // after this, the field shows the member's own number again, masked
  await page.getByRole('switch', { name: '短信通知' }).tap()
  await page.getByRole('switch', { name: '站内信通知' }).tap()
  // The reload has started a new document, so the toasts have to be recorded anew.
  const shownToasts = await recordToasts(page)
  await send.tap()
  await expect.poll(shownToasts).toContain('提交成功！到货后我们会通知您~')
  await expect(pageNamed(page, 'Index')).toBeVisible()

  await pressOperatorButton(request, '直筒牛仔裤', '补货并通知')
  await openAsOnlyPage(page, 'MyNewsList')
  await expect(page.getByText(/直筒牛仔裤”已到货/)).toBeVisible()
})

test('a way of notification that is no longer offered doesn’t keep the shopper from choosing another', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  // The first way is switched on in the saved choice, and the second is off.
  const saved = [
    { pushType: 1, pushMobile: '138****0000', isAvailable: 1 },
    { pushType: 3, isAvailable: 0 },
  ]
  const alarm = '/back-product-web/frontapi/productarrivalnotice/imStockAlarm'
  await sandbox.planResponse({ path: `${alarm}/list`, reply: { code: '0', data: saved } })
  // Only one type is still offered here, while the saved choice has two.
  await sandbox.planResponse({
    path: '/social-web/frontapi/news/template/list',
    reply: { code: '0', data: [{ type: 1, canSend: 1 }] },
  })
  await page.goto(`/#/product/arrival-notice?mpId=${jeans}`)
  await page.getByRole('switch', { name: '站内信通知' }).tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await expect(pageNamed(page, 'Index')).toBeVisible()
  const [{ body }] = await sandbox.requests(`${alarm}/add`)
  // The saved values 1 and 0 have changed places: the way that is no longer offered is sent as
  // switched off, and the one just tapped as switched on. The comparison depends on the order and
  // number of the entries.
  expect(body.pushList).toMatchObject([{ isAvailable: 0 }, { isAvailable: 1 }])
})

test('a question that is asked on a product page appears there', async ({ page, sandbox }) => {
  const question = `现在买会缩水吗？${Date.now()}`
  // Removes all other questions from the response, since other stories ask some, too.
  await page.route(/comment\/info\/get/, async (route) => {
    const { data, ...reply } = await (await route.fetch()).json()
    // Before the question is sent, this leaves an empty list. Afterwards it leaves just the one
    // entry, wherever the server has put it.
    const list = data.consult.list.filter(({ content }: { content: string }) => content === question)
    await route.fulfill({ json: { ...reply, data: { ...data, consult: { list } } } })
  })
  await sandbox.logIn(page, { hasAddresses: true })
  await page.goto(`/#/product/detail?mpId=${jeans}`)
  await page.getByRole('button', { name: '问问买家' }).tap()
  await page.getByLabel('说出您的问题，已购买的人会为您解答哦~').fill(question)
  await page.getByRole('button', { name: '发布问题' }).tap()
  await expect(pageNamed(page, 'ProductDetail').getByText(question)).toBeVisible()
})
