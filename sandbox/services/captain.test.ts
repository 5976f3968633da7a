/*
 * Plays captains' applications, changes and exits from the shopper's side, with decisions of the
 * staff sent in between through a sandbox page. Two reads are compared throughout: the "mine" call
 * gives a captain's approved data, while the captain's own "info/get" also shows a change that
 * still waits for a decision. The exit test removes the example captain that the last test needs
 * again, so the tests pass only if each starts with fresh data.
 */
import { expect, test } from 'vitest'
import { logInOrRegister, logInMember, newShopper, type Shopper } from '../testing'
import { finishOrder, orders } from '../world'

const captainPath = '/hermes-web/frontapi/communitygrouponcaptain/captain'
const loadMyCaptain = async ({ get }: Shopper) => (await get('/hermes-web/frontapi/mine/captain/get')).data
/**
 * Takes the id from the shopper's own data, so the shopper must already have applied; without
 * captainInfo the destructuring throws. The action is the Chinese word for the decision and is
 * encoded because it becomes part of the path. The post comes from a new shopper, not from the
 * applicant.
 */
const decideOnCaptain = async (shopper: Shopper, action: string) => {
  const { id } = (await loadMyCaptain(shopper)).captainInfo
  await newShopper()
    .post(`/sandbox/captains/${id}/${encodeURIComponent(action)}`)
    .catch(() => {}) // ignores the error that the response is a page and not JSON
}

/**
 * The region code must be that of a district, because the service refuses larger regions. No logo
 * is given, so the service falls back to the current one.
 */
const selfStation = { orgName: '桃源里自提点', detailAddress: '桃源里3号', regionCode: 310115, lat: 31.22, lng: 121.54 }
/**
 * The empty id marks a first application; a correction or change sends the captain's id instead.
 * Type 2 asks for an own station, while type 3, used further down, means none.
 */
const application = { id: '', captainName: '小桃', selfStationType: 2, selfStation }

test('a refused captain’s application can be corrected, and its approval opens the pickup station', async () => {
  const shopper = await logInOrRegister('13700000001')
  expect(await loadMyCaptain(shopper)).toMatchObject({ captain: false })
  expect(await shopper.post(`${captainPath}/info/add`, application)).toMatchObject({ code: '0' })
  expect(await shopper.post(`${captainPath}/info/add`, application)).toMatchObject({ code: '0' }) // sends the application again, as after a lost response
  await decideOnCaptain(shopper, '不通过')
  const { captainInfo } = await loadMyCaptain(shopper)
  expect(captainInfo).toMatchObject({ status: 2, auditRemark: expect.any(String), selfStation: { city: '上海市' } })

  // The service compares this id with that of the member's own captain and refuses any other.
  const changed = { ...application, id: captainInfo.id, captainName: '小桃子' }
  await shopper.post(`${captainPath}/info/update`, changed)
  await decideOnCaptain(shopper, '通过')
  // The unchanged id shows that the correction went into the refused application instead of
  // starting a second one.
  expect((await loadMyCaptain(shopper)).captainInfo).toMatchObject({
    id: captainInfo.id,
    status: 1,
    captainName: '小桃子',
  })
  // Without an id this counts as a first application, which is accepted only while the earlier one
  // is undecided or refused.
  expect(await shopper.post(`${captainPath}/info/add`, application)).toMatchObject({ message: '您已经是团长了' })

  // The old station stays in use while the staff checks a change.
  const findStations = async () =>
    (await shopper.post('/search/frontapi/selfStation/list', { keyword: '桃源里' })).data.selfStationList
  await shopper.post(`${captainPath}/info/update`, {
    ...changed,
    selfStation: { ...selfStation, orgName: '桃源里新自提点' },
  })
  expect(await findStations()).toMatchObject([{ orgName: '桃源里自提点', contactMobile: '13700000001' }])
  await decideOnCaptain(shopper, '通过')
  expect(await findStations()).toMatchObject([{ orgName: '桃源里新自提点' }])

  // The captain has no open orders, so closing the station and leaving both take effect at once.
  const exit = { id: captainInfo.id, selfStationId: captainInfo.selfStationId }
  // Type 2 closes the station and type 1 gives up being a captain. The first leaves the captain
  // approved, with station type 3 and no station.
  await shopper.post(`${captainPath}/exiting/delete`, { ...exit, type: 2 })
  expect((await loadMyCaptain(shopper)).captainInfo).toMatchObject({ status: 1, selfStationType: 3, selfStation: null })
  expect(await findStations()).toEqual([])
  await shopper.post(`${captainPath}/exiting/delete`, { ...exit, type: 1 })
  // toEqual ignores undefined properties, so the service may still return captainInfo as undefined
  // here.
  expect(await loadMyCaptain(shopper)).toEqual({ captain: false, exitingCaptain: false, exitingSelfStation: false })
})

test('a captain’s approved data stay in use while a change is checked, refused or withdrawn', async () => {
  const captain = await logInMember('13900000000')
  const infoBefore = (await loadMyCaptain(captain)).captainInfo
  // Asks for a new name and for giving up the station in one change, so both must stay hidden
  // until a decision.
  await captain.post(`${captainPath}/info/update`, { ...application, id: 1, selfStationType: 3, selfStation: null })
  // This call takes the member's id, 10002, whereas updates and exits take the captain's id, 1.
  const loadCaptainInfo = async () => (await captain.get(`${captainPath}/info/get`, { id: 10002 })).data
  expect(await loadCaptainInfo()).toMatchObject({ status: 0, selfStation: null })
  expect((await loadMyCaptain(captain)).captainInfo).toEqual(infoBefore)
  await decideOnCaptain(captain, '不通过')
  expect(await loadCaptainInfo()).toMatchObject({ status: 2 })
  expect((await loadMyCaptain(captain)).captainInfo).toEqual(infoBefore)
  // Another member gets the approved name, not the one from the refused change.
  expect((await (await logInMember()).get(`${captainPath}/info/get`, { id: 10002 })).data.captainName).toBe('阿远')
  // While a change is outstanding, the same request that would end the captain's role withdraws
  // the change.
  await captain.post(`${captainPath}/exiting/delete`, { id: 1, type: 1 })
  expect(await loadCaptainInfo()).toEqual(infoBefore)
})

// Each fault replaces one part of an otherwise valid application, so the message shows which check
// refused it. In the last case the id belongs to a captain, but not to this member.
test.each([
  [{ captainName: '小 桃' }, '姓名格式不正确'],
  [{ selfStation: { ...selfStation, orgName: '' } }, '自提点格式不正确'],
  [{ selfStation: { ...selfStation, regionCode: undefined } }, '请选择自提点地址'],
  [{ selfStation: { ...selfStation, logo: 'https://elsewhere.test/a.png' } }, '图片还未上传成功，请重试'],
  [{ id: 1 }, '申请不存在或已取消'],
])('a captain’s application with %o is refused', async (fault, message) => {
  const shopper = await logInOrRegister('13700000002')
  expect(await shopper.post(`${captainPath}/info/add`, { ...application, ...fault })).toMatchObject({ message })
  expect(await loadMyCaptain(shopper)).toMatchObject({ captain: false })
})

test('a captain’s exit takes effect once the open orders are done, and can be cancelled until then', async () => {
  const captain = await logInMember('13900000000')
  const exit = { id: 1, type: 1, selfStationId: 3001 }
  await captain.post(`${captainPath}/exiting/delete`, exit)
  expect(await loadMyCaptain(captain)).toMatchObject({
    captain: true,
    exitingCaptain: true,
    captainInfo: { inProgressOrder: true },
  })
  // The delete call asks for the exit and the update call takes it back; both carry the same body.
  await captain.post(`${captainPath}/exiting/update`, exit)
  expect(await loadMyCaptain(captain)).toMatchObject({ captain: true, exitingCaptain: false })

  await captain.post(`${captainPath}/exiting/delete`, exit)
  // Orders that earn the captain something hold the exit open. Once they are finished, it
  // completes without another request.
  for (const order of orders) if (order.earnings?.some(({ account }) => account === 'captain')) finishOrder(order)
  expect(await loadMyCaptain(captain)).toMatchObject({ captain: false })
  // The captain is gone by now, so no id can match and the cancellation is refused.
  expect(await captain.post(`${captainPath}/exiting/update`, exit)).toMatchObject({ message: '清退已完成，无法取消' })
})

test('other members see only a captain’s name and picture, and guests see nothing', async () => {
  const neighbour = await logInMember()
  const publicFields = { captainName: '阿远', headPicUrl: expect.any(String) }
  // toEqual also fails on extra fields, so a field such as the mobile number can't slip in
  // unnoticed.
  expect((await neighbour.get(`${captainPath}/info/get`, { id: 10002 })).data).toEqual(publicFields)
  const guest = newShopper()
  expect((await guest.get(`${captainPath}/info/get`, { id: 10002 })).data).toBeFalsy()
  expect(await guest.get('/hermes-web/frontapi/mine/captain/get')).toMatchObject({ code: '0' })
  expect(await guest.post(`${captainPath}/info/add`, application)).toMatchObject({ statusCode: 401 })
  // A login that has ended gets a 401, unlike a guest without a login, who gets an empty answer.
  expect(await guest.call(`${captainPath}/info/get`, { headers: { cookie: 'ut=ended' } })).toMatchObject({
    statusCode: 401,
  })
})
