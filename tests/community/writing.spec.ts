/*
 * Follows posts through the form in which they are written, with pictures, a video and topics, up
 * to publishing and correcting them. The first test is one long story whose stages build on each
 * other: the draft from before the restart is the one that gets published, and its title later
 * finds the post that staff refuses and approves. The other two tests stand alone, and cover a
 * video without a preview and leaving the form during an upload.
 */
import {
  getFromServer,
  expect,
  holdRequests,
  loseResponse,
  recordToasts,
  pageNamed,
  postToServer,
  test,
} from '../shopper'

test('a post can be published despite failed uploads, a restart, a lost response and a refusal', async ({
  page,
  sandbox,
}) => {
  test.setTimeout(120_000)
  // The remainder keeps the clock's last six digits, so the title is short, yet distinct enough to
  // find this post in the list later.
  const title = `湖边的周末${Date.now() % 1e6}`
  // 27 characters three times make 81, well over the minimum of 50. The `<` and `&` would come
  // back altered if the draft were escaped or parsed as HTML on its way.
  const text = '1<2 & 3，帐篷十分钟就搭好了，晚上还看到了星星。'.repeat(3)
  await sandbox.logIn(page)
  await page.goto('/#/topic/detail?id=2')
  const topic = pageNamed(page, 'TopicDetail')
  await topic.getByRole('button', { name: '参与话题' }).tap()

  const form = pageNamed(page, 'MyPostEdit')
  let toasts = await recordToasts(page)
  const publish = form.getByRole('button', { name: '发布' })
  await form.getByPlaceholder('请输入标题').fill(title)
  // 49 characters are one short of the minimum, so publishing has to be refused.
  await form.locator('textarea').fill(text.slice(0, 49))
  await publish.tap()
  await expect.poll(toasts).toContain('内容不能少于50字哦')
  await form.locator('textarea').fill(text)

  const buffer = await page.screenshot()
  const choosePicture = async (name: string) => {
    // The wait for the chooser starts before the tap that opens it, and is awaited afterwards.
    // Awaiting it here would block the test forever, as the tap would never come.
    const chooser = page.waitForEvent('filechooser')
    await form.getByText('添加图片').tap()
    await (await chooser).setFiles({ name, mimeType: 'image/png', buffer })
  }
  const remove = form.getByRole('button', { name: '删除', exact: true })
  const upload = '/social-web/frontapi/common/file/add'
  const stored = page.waitForResponse(`**${upload}`)
  await choosePicture('good.png')
  // The first upload must be over before a failure is planned, otherwise the failure could hit
  // good.png instead of lost.png.
  await stored
  await sandbox.planResponse({ path: upload, fails: true })
  await choosePicture('lost.png')
  await expect(form.getByRole('button', { name: '点击重试' })).toBeVisible()
  await remove.last().tap()

  await sandbox.planResponse({ path: upload, fails: true })
  // Unlike lost.png, this failed picture stays in the form. It is the one that the message after
  // the restart counts as not uploaded.
  await choosePicture('late.png')
  await expect(form.getByRole('button', { name: '点击重试' })).toBeVisible()

  // The phone closes the app, as may happen while the camera is open. The shopper then changes another post before they
  // return to this one.
  const attachs = [{ url: '/sandbox-img/upload/0123456789ab.jpg', type: 1 }]
  const written = { title: '上周写的', content: text, attachs, topicIds: [] }
  const other = await postToServer(page, '/api/frontapi/postedit/post/add', written)
  // Addresses that differ only after the `#` don't reload the document. The detour over
  // about:blank unloads the app, so that the draft can't survive in its memory.
  await page.goto('about:blank')
  await page.goto(`/#/post/edit?id=${other}`)
  await form.getByPlaceholder('请输入标题').fill('上周写的，改过')
  await page.goto('about:blank')
  await page.goto('/#/post/edit')
  await expect(page.getByText('有1张图片没有上传')).toBeVisible()
  await expect(form.locator('textarea')).toHaveValue(text)
  // good.png alone is left, since it was the one picture that had reached the server.
  await expect(remove).toHaveCount(1)
  // The app has been loaded anew since the first recorder was started, so the toasts are recorded
  // afresh.
  toasts = await recordToasts(page)

  await form.getByText('添加话题').tap()
  const topics = pageNamed(page, 'TopicChoose')
  await topics.getByText('今天吃什么').tap()
  await topics.getByText('请输入话题名称').tap()
  const found = pageNamed(page, 'TopicChooseSearchResult')
  await found.getByPlaceholder('搜索话题名称').fill('带娃')
  await found.getByPlaceholder('搜索话题名称').press('Enter')
  await expect(found.getByRole('checkbox')).toHaveCount(1)
  await found.getByText('带娃日常').tap()
  await found.getByRole('button', { name: '选好了' }).tap()
  // The draft already has topic 2, from which the form was opened. With 今天吃什么 and 带娃日常 that makes
  // three, so this fourth choice is turned down.
  await topics.getByText('小家改造').tap()
  await expect.poll(toasts).toContain('最多只可选择3个话题哦~')
  await topics.getByRole('button', { name: '选好了' }).tap()
  await form.getByRole('button', { name: '去掉话题今天吃什么', exact: true }).tap()

  const add = '/api/frontapi/postedit/post/add'
  await sandbox.planResponse({ path: add, reply: { code: '1', message: '系统繁忙' } })
  await publish.tap()
  await expect.poll(toasts).toContain('系统繁忙')
  await expect(form.locator('textarea')).toHaveValue(text)
  await page.goBack()
  // Leaving a form with unpublished text raises a question, and this answer stays in the form.
  await page.getByRole('button', { name: '再想想' }).tap()
  await loseResponse(page, add)
  await publish.tap()
  await page.getByRole('button', { name: '知道了' }).tap()
  await expect(form).toHaveCount(0)
  // Several posts went to this path, among them the refused attempt, so the last request is the
  // one to look at.
  const sent = (await sandbox.requests(add)).at(-1)!.body as { attachs: unknown[]; topicIds: unknown[] }
  expect(sent.attachs).toHaveLength(1)
  // Topic 2 and 带娃日常 remain after 今天吃什么 was removed. `String` makes the comparison work for ids
  // sent as numbers or as text.
  expect(sent.topicIds.map(String)).toEqual(['2', '6'])

  // The retailer's staff refuses the post. The shopper's next version contains a banned word. The one after that is
  // approved, so that everybody can read it.
  const posts: { id: number; title: string }[] = await getFromServer(page, '/api/frontapi/community/post/list')
  const { id } = posts.find((post) => post.title === title)!
  await sandbox.press('communityPosts', id, '不通过')
  await page.goto(`/#/post/detail?id=${id}`)
  await page.getByRole('button', { name: '点击修改' }).tap()
  await expect(form.locator('textarea')).toHaveValue(text)
  await form.getByPlaceholder('请输入标题').fill('加微信领返现')
  await publish.tap()
  await page.getByRole('button', { name: '确认' }).tap()
  await page.getByRole('button', { name: '点击修改' }).tap()
  await form.getByPlaceholder('请输入标题').fill(`${title}改`)
  await publish.tap()
  await page.getByRole('button', { name: '知道了' }).tap()
  await sandbox.press('communityPosts', id, '通过')
  await page.goto('/#/topic/detail?id=6')
  // More than one topic page may be open by now, and `last` picks the one that comes last in the
  // document.
  await topic.last().getByRole('tab', { name: '最新' }).tap()
  await expect(topic.last().getByText(`${title}改`)).toBeVisible()
})

test('a video can be added to a post even if the phone loads no picture of it before it plays', async ({
  page,
  sandbox,
}) => {
  // The script runs before the app's own code in each document. It drops listeners for
  // `loadeddata` on media elements and passes the others on, so the app never hears that a first
  // frame is there.
  await page.addInitScript(() => {
    HTMLMediaElement.prototype.addEventListener = function (type: string, ...rest: [EventListener]) {
      if (type !== 'loadeddata') EventTarget.prototype.addEventListener.call(this, type, ...rest)
    }
  })
  await sandbox.logIn(page)
  await page.goto('/#/post/edit')
  const chooser = page.waitForEvent('filechooser')
  await page.getByText('添加视频').tap()
  await (await chooser).setFiles('sandbox/pictures/outdoors.mp4')
  // The length has to be found without that event.
  await expect(page.getByText('8秒')).toBeVisible()
})

test('the form for a post can be left while its pictures are being uploaded, after a question', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto('/#/post/edit')
  const form = pageNamed(page, 'MyPostEdit')
  const toasts = await recordToasts(page)
  const upload = '/social-web/frontapi/common/file/add'
  const respond = await holdRequests(page, upload)
  const buffer = await page.screenshot()
  const chooser = page.waitForEvent('filechooser')
  await form.getByText('添加图片').tap()
  // Eleven pictures are two more than the form takes: it must report the excess and still keep the
  // first nine places filled.
  const files = Array.from({ length: 11 }, (_, index) => ({ name: `${index}.png`, mimeType: 'image/png', buffer }))
  await (await chooser).setFiles(files)
  await expect.poll(toasts).toContain('超出最大允许的文件个数')
  await expect(form.getByRole('button', { name: '查看大图' })).toHaveCount(9)

  const mask = page.getByText('请稍等,上传中')
  await expect(mask).toBeVisible()
  await page.goBack()
  await page.getByRole('button', { name: '再想想' }).tap()
  await expect(mask).toBeVisible()
  // The first question was answered with staying, which brought the mask back. This second one is
  // left open while the uploads go on behind it.
  await page.goBack()
  const stay = page.getByRole('button', { name: '再想想' })
  await expect(stay).toBeVisible()
  await expect(mask).toBeHidden()
  const stored = page.waitForResponse(`**${upload}`)
  // Both waits have to exist before `respond` lets the held upload go. Together they show that one
  // upload has ended and another has begun, the moment at which the mask could wrongly cover the
  // question again.
  const next = page.waitForRequest(`**${upload}`)
  respond()
  await stored
  await next
  await expect(mask).toBeHidden()
  await page.getByRole('button', { name: '退出' }).tap()
  await expect(form).toHaveCount(0)
  await expect(mask).toBeHidden()
})
