/*
 * Follows one question from asking through answering, approval and deletion, using requests of a
 * guest, a buyer, the asker and a stranger. The steps build on each other and must run in this
 * order. The test also reads `orders` and `questionAnswers` directly, which works because the app
 * runs in the same process and shares these arrays.
 */
import { expect, it } from 'vitest'
import { app } from '../app'
import { logInOrRegister, logInMember, newShopper, origin, type Shopper } from '../testing'
import { questionAnswers, orders } from '../world'

const guest = newShopper()

const questionPath = '/social-web/frontapi/productconsultpublish/product/consult/header/add'
const answerPath = '/social-web/frontapi/myqa/answer/add'
const loadQuestionsToAnswer = async (shopper: Shopper) =>
  (await shopper.get('/social-web/frontapi/myqa/question/list', { userIsAnsweredFlag: 0, headerType: 1 })).data

it('only buyers of a product can answer questions about it, and answers that await approval stay hidden', async () => {
  const buyer = await logInMember()
  const [asker, stranger] = await Promise.all(['13912340003', '13912340004'].map(logInOrRegister))
  // The product comes from a finished order. The test needs the logged-in member to have bought
  // it, or the answer below would be refused.
  const merchantProductId = orders.find(({ doneAt }) => doneAt)!.lines[0].productId
  const loadProductQuestions = async () =>
    (
      await guest.get('/social-web/frontapi/productcommentlist/product/consult/header/list', {
        merchantProductId,
        headerType: 1,
      })
    ).data
  // Compares with a starting count, so questions that already exist don't matter.
  const before = (await loadProductQuestions()).length

  const content = '用了两周还好用吗？'
  expect((await asker.post(questionPath, { merchantProductId, headerType: 1, content })).data).toBe(1)
  expect(await loadProductQuestions()).toHaveLength(before + 1)
  const [question] = await loadQuestionsToAnswer(buyer)
  expect(question.content).toBe(content)
  // The asker may not answer their own question, and the stranger hasn't bought the product.
  for (const other of [asker, stranger])
    expect((await loadQuestionsToAnswer(other)).map((row: { content: string }) => row.content)).not.toContain(content)

  const draft = { merchantProductConsultHeaderId: question.merchantProductConsultHeaderId, parentId: question.id }
  expect((await stranger.post(answerPath, { ...draft, content: '我觉得很好用' })).code).not.toBe('0')
  // This text contains a banned word, so the answer is held and the service returns 1 instead of
  // 0.
  expect((await buyer.post(answerPath, { ...draft, content: '想知道的加微信' })).data).toBe(1)
  expect((await loadProductQuestions())[0].children).toEqual([])
  // New answers are appended, so the last row is the one just posted. Publishing it makes it
  // visible to guests.
  await app.request(`${origin}/sandbox/answers/${questionAnswers.at(-1)!.id}/发布`, { method: 'POST' })
  expect((await loadProductQuestions())[0].children).toHaveLength(1)

  const answerToDelete = { id: questionAnswers.at(-1)!.id, consultHeaderId: draft.merchantProductConsultHeaderId }
  expect((await asker.post('/social-web/frontapi/myqa/answer/delete', answerToDelete)).code).not.toBe('0')
  expect((await buyer.post('/social-web/frontapi/myqa/answer/delete', answerToDelete)).code).toBe('0')
  expect((await loadProductQuestions())[0].children).toEqual([])
  // With the answer gone, the question is open to the buyer again.
  expect((await loadQuestionsToAnswer(buyer))[0].content).toBe(content)
})
