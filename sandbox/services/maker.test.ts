/*
 * Tests the life of a maker through requests to the app: registering, sending identity papers, the
 * staff's decision, and filling a shop window. Papers are built by preparePapers, sent by a
 * shopper, and then decided by pressOperatorButton, which plays the staff. Some checks read the
 * rows of the sandbox world directly, because the answers hide digits of the saved numbers.
 */
import { expect, test } from 'vitest'
import { app } from '../app'
import { logInOrRegister, logInMember, origin, uploadDocument, type Shopper } from '../testing'
import { addMember, becomeMaker, closeAccount, makerPapers, memberByMobile, demoDocuments } from '../world'

const makerPath = '/agent-web/api/makerApi'
/**
 * Depends on the order of `demoDocuments`. Each has a `picture` to upload and the `reads` that
 * card analysis should find in it.
 */
const [front, back, licence, bankCard] = demoDocuments

/**
 * Uploads the pictures as the given shopper, because the form accepts only pictures of the member
 * who sends it. Each call makes new uploads.
 */
async function preparePapers(shopper: Shopper) {
  return {
    category: 1,
    idCardFrontUrl: await uploadDocument(shopper, front.picture),
    idCardBackUrl: await uploadDocument(shopper, back.picture),
    idCardName: '林小满',
    idCardNo: '310115199605200028',
    bankUsername: '林小满',
    bankNo: '6225880212345678',
    bankName: '招商银行',
    bankPhone: '13900000000',
    contactName: '林小满',
    contactMobile: '13900000000',
    provinceCode: '310000',
    provinceName: '上海市',
    cityCode: '310100',
    cityName: '上海市',
    regionCode: '310115',
    regionName: '浦东新区',
    detailAddress: '世纪大道100号',
  }
}
/**
 * Acts on the papers added last, so a test must send papers before it presses a button. The action
 * is a Chinese label and has to be encoded for the path.
 */
const pressOperatorButton = (action: string) =>
  app.request(`/sandbox/makers/${makerPapers.at(-1)!.id}/${encodeURIComponent(action)}`, { method: 'POST' })
const loadMakerStatus = async (shopper: Shopper) =>
  (await shopper.get(`${makerPath}/getMakerInfoByUserId`)).data.makerStatus

// The maker's status goes from 1 after registration to 2 while the papers wait, 4 after a refusal
// and 3 after approval.
test('a member registers as a maker only once, and becomes active when the staff has approved the papers', async () => {
  const shopper = await logInMember('13900000000')
  // Naming an inviting maker isn't enough to become one: this member is refused, while the other
  // one may apply.
  expect(
    (await (await logInOrRegister('13712340009')).post(`${makerPath}/addMakerInfo`, { makerNum: '800001' })).code,
  ).toBe('1')
  expect((await shopper.post('/agent-web/api/agentApi/getPersonalApplyInfo')).data.makerCanApply).toBe(true)
  await shopper.post(`${makerPath}/addMakerInfo`, { makerNum: '800003' })
  await shopper.post(`${makerPath}/addMakerInfo`, { makerNum: '800004' })
  // Maker 800001 had already invited the member, so the makers' numbers in these requests change nothing.
  expect(memberByMobile('13900000000')).toMatchObject({ makerStatus: 1, parentMakerNum: '800001', makerNum: '810002' })

  expect((await shopper.post(`${makerPath}/addMakerApplyInfo`, await preparePapers(shopper))).code).toBe('0')
  // A second form is refused while the first still waits for a decision. After the refusal below,
  // the form can be sent again.
  expect((await shopper.post(`${makerPath}/addMakerApplyInfo`, await preparePapers(shopper))).code).toBe('1')
  expect(await loadMakerStatus(shopper)).toBe(2)
  await pressOperatorButton('不通过')
  expect(await loadMakerStatus(shopper)).toBe(4)

  // The app sends the saved form again, with hidden digits and links to the pictures. The saved numbers and pictures
  // must remain.
  const { data: shown } = await shopper.get(`${makerPath}/getMakerApplyInfoByUserId`)
  expect([shown.idCardNo, shown.bankPhone, shown.auditRemark]).toEqual([
    '310****0028',
    '139****0000',
    expect.any(String),
  ])
  await shopper.post(`${makerPath}/addMakerApplyInfo`, shown)
  // This `status` belongs to the papers and differs from the member's status that loadMakerStatus
  // reads. The full numbers prove that the hidden digits weren't saved over them.
  expect(makerPapers.at(-1)).toMatchObject({ status: 1, idCardNo: '310115199605200028', bankPhone: '13900000000' })
  await pressOperatorButton('通过')
  expect(await loadMakerStatus(shopper)).toBe(3)
})

test('a new maker never gets the number of a maker who has closed the account', () => {
  // Each account is closed before the next member becomes a maker. If numbers were derived from
  // the present makers alone, the second could repeat the first, and the set would have one
  // element.
  const numbers = ['13712340001', '13712340002'].map((mobile) => {
    const member = addMember(mobile)
    becomeMaker(member, '')
    const { makerNum } = member
    closeAccount(member)
    return makerNum
  })
  expect(new Set(numbers).size).toBe(2)
})

test('pictures of identity papers open only by signed links, and are read only for their owner', async () => {
  const [shopper, other] = [await logInMember(), await logInMember('13900000000')]
  const url = await uploadDocument(shopper, front.picture)
  // As used below, type 1 reads the front of an identity card, 2 a licence and 3 a bank card.
  const readCard = async (user: Shopper, type: number, url: string) =>
    (await user.post('/membra-web/media/cardAnalysis', { type, url })).data
  expect(await readCard(shopper, 1, url)).toEqual(front.reads)
  expect(await readCard(shopper, 2, await uploadDocument(shopper, licence.picture))).toEqual(licence.reads)
  expect(await readCard(shopper, 3, await uploadDocument(shopper, bankCard.picture))).toEqual(bankCard.reads)
  // Nothing is read if the type doesn't fit the picture, or if another member sends the link.
  expect([await readCard(shopper, 2, url), await readCard(other, 1, url)]).toEqual([undefined, undefined])
  expect(await readCard(shopper, 1, await uploadDocument(shopper, '/sandbox-img/goods/1f34e_fruit_0'))).toBeUndefined()

  // Tries the intact link, the link without its query, and one with a later expiry. Replacing the
  // first digit turns until=1750 into until=9750, which the signature no longer covers.
  const statuses = [url, url.split('?')[0], url.replace(/until=\d/, 'until=9')].map(
    async (link) => (await app.request(link.replace(origin, ''))).status,
  )
  expect(await Promise.all(statuses)).toEqual([200, 404, 404])
  // The stolen link follows the spread and replaces the member's own picture, so it is the one
  // thing wrong with the form.
  const stolen = { ...(await preparePapers(other)), idCardFrontUrl: url }
  // The member has to be a maker before sending papers, so that the refusal is about the picture.
  await other.post(`${makerPath}/addMakerInfo`)
  expect((await other.post(`${makerPath}/addMakerApplyInfo`, stolen)).message).toContain('图片')
})

test('a maker’s shop window shows the goods that the maker has chosen, pinned ones first', async () => {
  const [shopper, visitor] = [await logInMember(), await logInMember('13900000000')]
  const loadShopWindow = async (query: object = {}) =>
    (await visitor.post(`${makerPath}/makerProductQuery`, { userId: 10001, limit: 50, ...query })).data as any[]
  // Needs at least three entries in the demo window, the first pinned and the second not.
  const [pinned, second, third] = await loadShopWindow()
  expect([pinned.sortIndex > 0, second.sortIndex]).toEqual([true, undefined])
  await shopper.post(`${makerPath}/makerProductTop`, { id: third.id })
  expect((await visitor.post(`${makerPath}/deleteMakerProduct`, { id: second.id })).code).toBe('1')
  await shopper.post(`${makerPath}/deleteMakerProduct`, { id: pinned.id })
  // The third entry is now pinned and the first is gone, so the second follows it. The visitor's
  // attempt to delete the second had no effect.
  expect((await loadShopWindow()).slice(0, 2).map(({ id }) => id)).toEqual([third.id, second.id])

  const addToShopWindow = () => shopper.post(`${makerPath}/makerProductAdd`, { mpId: pinned.mpId })
  expect([(await addToShopWindow()).code, (await addToShopWindow()).code]).toEqual(['0', '1'])
  // With `mpIds` the answer covers the shopper's own window, and product 1 isn't in it.
  const { data: marks } = await shopper.post(`${makerPath}/makerProductQuery`, { mpIds: [pinned.mpId, 1] })
  expect(marks.map(({ mpId }: any) => mpId)).toEqual([pinned.mpId])
  // The first entry is left out because it is pinned and stays on top whatever its sales are.
  const sales = (await loadShopWindow({ realVolume4saleSort: true })).slice(1).map(({ volume4sale }) => volume4sale)
  expect(sales).toEqual(sales.toSorted((a, b) => b - a))
})
