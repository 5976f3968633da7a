import { expect, test } from 'vitest'
import { app } from '../app'
import { join, member, origin, storePaper, type Shopper } from '../testing'
import { addMember, becomeMaker, closeAccount, makerPapers, memberOf, testCards } from '../world'

const maker = '/agent-web/api/makerApi'
const [front, back, licence, bankCard] = testCards

async function papers(shopper: Shopper) {
  return {
    category: 1,
    idCardFrontUrl: await storePaper(shopper, front.picture),
    idCardBackUrl: await storePaper(shopper, back.picture),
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
const review = (action: string) =>
  app.request(`/sandbox/makers/${makerPapers.at(-1)!.id}/${encodeURIComponent(action)}`, { method: 'POST' })
const statusOf = async (shopper: Shopper) => (await shopper.get(`${maker}/getMakerInfoByUserId`)).data.makerStatus

test('a member registers as a maker only once, and becomes active when the staff has approved the papers', async () => {
  const shopper = await member('13900000000')
  expect((await (await join('13712340009')).post(`${maker}/addMakerInfo`, { makerNum: '800001' })).code).toBe('1')
  expect((await shopper.post('/agent-web/api/agentApi/getPersonalApplyInfo')).data.makerCanApply).toBe(true)
  await shopper.post(`${maker}/addMakerInfo`, { makerNum: '800003' })
  await shopper.post(`${maker}/addMakerInfo`, { makerNum: '800004' })
  // The member was already invited by maker 800001, so the numbers in these requests change nothing.
  expect(memberOf('13900000000')).toMatchObject({ makerStatus: 1, parentMakerNum: '800001', makerNum: '810002' })

  expect((await shopper.post(`${maker}/addMakerApplyInfo`, await papers(shopper))).code).toBe('0')
  expect((await shopper.post(`${maker}/addMakerApplyInfo`, await papers(shopper))).code).toBe('1')
  expect(await statusOf(shopper)).toBe(2)
  await review('不通过')
  expect(await statusOf(shopper)).toBe(4)

  // The app sends the saved form again, with hidden digits and links to the pictures. The saved numbers and pictures
  // must remain.
  const { data: shown } = await shopper.get(`${maker}/getMakerApplyInfoByUserId`)
  expect([shown.idCardNo, shown.bankPhone, shown.auditRemark]).toEqual([
    '310****0028',
    '139****0000',
    expect.any(String),
  ])
  await shopper.post(`${maker}/addMakerApplyInfo`, shown)
  expect(makerPapers.at(-1)).toMatchObject({ status: 1, idCardNo: '310115199605200028', bankPhone: '13900000000' })
  await review('通过')
  expect(await statusOf(shopper)).toBe(3)
})

test('a new maker never gets the number of a maker who has closed the account', () => {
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
  const [shopper, other] = [await member(), await member('13900000000')]
  const url = await storePaper(shopper, front.picture)
  const read = async (who: Shopper, type: number, url: string) =>
    (await who.post('/membra-web/media/cardAnalysis', { type, url })).data
  expect(await read(shopper, 1, url)).toEqual(front.reads)
  expect(await read(shopper, 2, await storePaper(shopper, licence.picture))).toEqual(licence.reads)
  expect(await read(shopper, 3, await storePaper(shopper, bankCard.picture))).toEqual(bankCard.reads)
  expect([await read(shopper, 2, url), await read(other, 1, url)]).toEqual([undefined, undefined])
  expect(await read(shopper, 1, await storePaper(shopper, '/sandbox-img/goods/1f34e_fruit_0'))).toBeUndefined()

  const statuses = [url, url.split('?')[0], url.replace(/until=\d/, 'until=9')].map(
    async (address) => (await app.request(address.replace(origin, ''))).status,
  )
  expect(await Promise.all(statuses)).toEqual([200, 404, 404])
  const stolen = { ...(await papers(other)), idCardFrontUrl: url }
  await other.post(`${maker}/addMakerInfo`)
  expect((await other.post(`${maker}/addMakerApplyInfo`, stolen)).message).toContain('图片')
})

test('a maker’s shop window shows the goods that the maker has chosen, pinned ones first', async () => {
  const [shopper, visitor] = [await member(), await member('13900000000')]
  const loadShopWindow = async (query: object = {}) =>
    (await visitor.post(`${maker}/makerProductQuery`, { userId: 10001, limit: 50, ...query })).data as any[]
  const [pinned, second, third] = await loadShopWindow()
  expect([pinned.sortIndex > 0, second.sortIndex]).toEqual([true, undefined])
  await shopper.post(`${maker}/makerProductTop`, { id: third.id })
  expect((await visitor.post(`${maker}/deleteMakerProduct`, { id: second.id })).code).toBe('1')
  await shopper.post(`${maker}/deleteMakerProduct`, { id: pinned.id })
  expect((await loadShopWindow()).slice(0, 2).map(({ id }) => id)).toEqual([third.id, second.id])

  const add = () => shopper.post(`${maker}/makerProductAdd`, { mpId: pinned.mpId })
  expect([(await add()).code, (await add()).code]).toEqual(['0', '1'])
  const { data: marks } = await shopper.post(`${maker}/makerProductQuery`, { mpIds: [pinned.mpId, 1] })
  expect(marks.map(({ mpId }: any) => mpId)).toEqual([pinned.mpId])
  const sales = (await loadShopWindow({ realVolume4saleSort: true })).slice(1).map(({ volume4sale }) => volume4sale)
  expect(sales).toEqual(sales.toSorted((a, b) => b - a))
})
