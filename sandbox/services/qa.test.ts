import { expect, it } from 'vitest'
import { app } from '../app'
import { join, member, newShopper, origin, type Shopper } from '../testing'
import { consultAnswers, orders } from '../world'

const guest = newShopper()

const publish = '/social-web/frontapi/productconsultpublish/product/consult/header/add'
const answer = '/social-web/frontapi/myqa/answer/add'
const invitations = async (shopper: Shopper) =>
  (await shopper.get('/social-web/frontapi/myqa/question/list', { userIsAnsweredFlag: 0, headerType: 1 })).data

it('only buyers of a product can answer questions about it, and answers that await approval stay hidden', async () => {
  const buyer = await member()
  const [asker, stranger] = await Promise.all(['13912340003', '13912340004'].map(join))
  const merchantProductId = orders.find(({ doneAt }) => doneAt)!.lines[0].productId
  const list = async () =>
    (
      await guest.get('/social-web/frontapi/productcommentlist/product/consult/header/list', {
        merchantProductId,
        headerType: 1,
      })
    ).data
  const before = (await list()).length

  const content = '用了两周还好用吗？'
  expect((await asker.post(publish, { merchantProductId, headerType: 1, content })).data).toBe(1)
  expect(await list()).toHaveLength(before + 1)
  const [question] = await invitations(buyer)
  expect(question.content).toBe(content)
  for (const other of [asker, stranger])
    expect((await invitations(other)).map((row: { content: string }) => row.content)).not.toContain(content)

  const draft = { merchantProductConsultHeaderId: question.merchantProductConsultHeaderId, parentId: question.id }
  expect((await stranger.post(answer, { ...draft, content: '我觉得很好用' })).code).not.toBe('0')
  expect((await buyer.post(answer, { ...draft, content: '想知道的加微信' })).data).toBe(1)
  expect((await list())[0].children).toEqual([])
  await app.request(`${origin}/sandbox/answers/${consultAnswers.at(-1)!.id}/发布`, { method: 'POST' })
  expect((await list())[0].children).toHaveLength(1)

  const remove = { id: consultAnswers.at(-1)!.id, consultHeaderId: draft.merchantProductConsultHeaderId }
  expect((await asker.post('/social-web/frontapi/myqa/answer/delete', remove)).code).not.toBe('0')
  expect((await buyer.post('/social-web/frontapi/myqa/answer/delete', remove)).code).toBe('0')
  expect((await list())[0].children).toEqual([])
  expect((await invitations(buyer))[0].content).toBe(content)
})
