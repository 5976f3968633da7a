/*
 * Plays through the life of a review by way of the services: one is published and followed up,
 * another is held back for its wording. The steps build on each other, since later requests read
 * what earlier ones have saved. The logged-in shopper is the writer, and each `newShopper()` shows
 * what everyone else sees.
 */
import { expect, test } from 'vitest'
import { logInOrRegister, logInMember, newShopper } from '../testing'
import { orders, orderStatus } from '../world'

const path = '/social-web/frontapi/mycomment'
const storeComment = { rate: 5, logisticsRate: 5, serviceRate: 5 }

test('a published review appears on the product, and takes one follow-up', async () => {
  const shopper = await logInMember()
  const loadGoodsToReview = async () => (await shopper.get(`${path}/awaiting/list`)).data
  const [{ orderCode, soItemId }] = await loadGoodsToReview()
  // Both lists take an order's lines from `linesToReview`, so the first row here is the same goods
  // as the first row above.
  const [{ mainMpId }] = (await shopper.get(`${path}/publish/goods/list`, { orderCode })).data
  const productReviewPath = '/social-web/frontapi/productcommentlist/product/comment'
  const loadReviews = async () =>
    (await newShopper().get(`${productReviewPath}/list`, { mainMpId, page: 0, limit: 10 })).data
  const loadReviewCount = async () =>
    (await newShopper().get(`${productReviewPath}/statistic`, { mainMpId })).data[0].count
  // The product may have reviews already, so the test compares counts instead of expecting a fixed
  // number.
  const countBefore = await loadReviewCount()

  const line = { soItemId, orderCode, mainMpId, rate: 4, content: '很好用', isHideUserName: 1 }
  // Only the first picture has the path of an upload. The second must be dropped, which the check
  // of `mpShinePicList` proves.
  const mpcPicList = [
    { type: 'img', url: '/sandbox-img/upload/0a1b.png' },
    { type: 'img', url: 'https://elsewhere.test/a.png' },
  ]
  const draft = { orderCode, storeComment, userMPCommentList: [{ ...line, mpcPicList }] }
  // Another member can't review this order. The attempt must also leave the goods open, or the
  // buyer's own request on the next line would fail.
  expect(await (await logInOrRegister('13900009411')).post(`${path}/publish/add`, draft)).toMatchObject({ code: '1' })
  expect((await shopper.post(`${path}/publish/add`, draft)).data).toEqual({ hasSensitiveWord: 0 })
  expect(await shopper.post(`${path}/publish/add`, draft)).toMatchObject({ message: '该商品已评价' })
  expect((await loadGoodsToReview()).some((row: { soItemId: number }) => row.soItemId === soItemId)).toBe(false)
  expect(await loadReviewCount()).toBe(countBefore + 1)
  expect((await loadReviews())[0]).toMatchObject({ content: '很好用', rate: 4, userNickname: expect.any(String) })

  // The list has the newest review first, so this is the one just published.
  const [{ id, hasFollow }] = (await shopper.get(`${path}/comment/list`)).data
  expect(hasFollow).toBe(0)
  const { data: review } = await newShopper().get(`${path}/comment/get`, { id })
  expect(review.mpShinePicList).toEqual([{ type: 'img', url: expect.stringContaining('0a1b.png') }])

  const followUp = { mpCommentId: id, addContent: '加微信聊' }
  // The banned wording is reported, but the follow-up is saved all the same. That is why the
  // second attempt is refused, and why the writer can read the text while others get none.
  expect((await shopper.post(`${path}/republish/add`, followUp)).data).toEqual({ hasSensitiveWord: 1 })
  expect(await shopper.post(`${path}/republish/add`, followUp)).toMatchObject({ message: '您已经追评过了' })
  expect((await shopper.get(`${path}/comment/get`, { id })).data.addContent).toBe('加微信聊')
  expect((await newShopper().get(`${path}/comment/get`, { id })).data).not.toHaveProperty('addContent')
})

test('a review that awaits approval is visible only to its writer', async () => {
  const shopper = await logInMember()
  const order = orders.find((one) => one.memberId === 10001 && one.status === orderStatus.toReceive)!
  // The order is still `toReceive`, so the receipt is confirmed before the review is written.
  await shopper.post('/oms-api/frontapi/myorder/order/confirm/update', { orderCode: order.code })
  const [line] = order.lines
  const userMPCommentList = [{ soItemId: line.id, rate: 5, content: '店家是骗子' }]
  const { data } = await shopper.post(`${path}/publish/add`, { orderCode: order.code, storeComment, userMPCommentList })
  expect(data).toEqual({ hasSensitiveWord: 1 })
  const [{ id }] = (await shopper.get(`${path}/comment/list`)).data
  expect((await shopper.get(`${path}/comment/get`, { id })).data.content).toBe('店家是骗子')
  // Others get a refusal, as if the review didn't exist.
  expect(await newShopper().get(`${path}/comment/get`, { id })).toMatchObject({ code: '1' })
})
