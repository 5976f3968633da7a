/*
 * Fills in two sample forms on one page and saves the second, which makes the app load the list
 * again while the first form holds unsaved text. The sandbox plays the server with planned
 * replies, and the bodies it recorded show what was saved.
 */
import { expect, recordToasts, test } from '../shopper'

const order = '/oms-api/frontapi/myorder'

test('saving one laboratory sample keeps the text typed for the others', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  const makeSampleListPlan = (...list: object[]) => ({
    path: `${order}/queryGeneInfoList`,
    reply: { code: '0', data: { list } },
  })
  const testTime = Date.parse('2026-03-01T08:00+08:00')
  const saved = { id: 1, name: '小满', code: 1001, testTime, testingStatusStr: '已采样' }
  await sandbox.planResponse(makeSampleListPlan({ required: 1 }, { required: 0 }))
  // Answers the second loading, after the save. The saved sample now comes first in the reply but
  // must still appear as sample 2, so the forms can't simply follow the order of the list.
  await sandbox.planResponse(makeSampleListPlan(saved, { required: 1 }))
  await sandbox.planResponse({ path: `${order}/saveGeneInfo`, reply: { code: '0' }, times: 2 })

  await page.goto('/#/my-order/collect-info?orderCode=1')
  const labSampleForm = (number: number) => page.locator('.inset').filter({ hasText: `样本${number}` })
  const fillSampleForm = async (number: number, name: string, code: string) => {
    await labSampleForm(number).getByPlaceholder('请输入采集人姓名').fill(name)
    await labSampleForm(number).getByPlaceholder('请输入采集条码').fill(code)
  }
  const toasts = await recordToasts(page)
  await fillSampleForm(1, '林建国', 'KQ2')
  await labSampleForm(1).getByRole('button', { name: '保存' }).tap()
  // Sample 1 is required and can't be saved without a time, whereas sample 2 is accepted without
  // one. The refused save must not appear among the requests compared at the end.
  await expect.poll(toasts).toContain('请输入采集时间')
  await fillSampleForm(2, '小满', '1001')
  await labSampleForm(2).getByRole('button', { name: '保存' }).tap()

  await expect(labSampleForm(2).getByText('已采样')).toBeVisible()
  await expect(labSampleForm(2).getByText('2026-03-01 08:00:00')).toBeVisible()
  await expect(labSampleForm(2).getByPlaceholder('请输入采集人姓名')).toHaveCount(0)
  await expect(labSampleForm(1).getByPlaceholder('请输入采集人姓名')).toHaveValue('林建国')
  await labSampleForm(2).getByPlaceholder('请输入邮寄快递单号').fill('SF1')
  await labSampleForm(2).getByRole('button', { name: '保存' }).tap()
  const sent = { orderCode: '1', name: '小满', code: '1001' }
  await expect
    .poll(async () => (await sandbox.requests(`${order}/saveGeneInfo`)).map(({ body }) => body))
    .toMatchObject([sent, { ...sent, id: 1, deliveryExpressNbr: 'SF1' }])
})
