/*
 * Tests the address services with requests from a shared shopper, who logs in before each test.
 * The helpers build valid form fields and return the ids that the tests compare. Besides the
 * address book itself, the tests cover access by a second member and the use of an address for an
 * order.
 */
import { beforeEach, expect, it } from 'vitest'
import { encrypted, newShopper } from '../testing'
import { demoLogin, orders, orderStatus } from '../world'

const list = '/crm-web/frontapi/myaddress/address'
const form = '/crm-web/frontapi/myaddressset/address'
const shopper = newShopper()

/**
 * A function and not a constant like `addressFields`, since encrypting the mobile number is
 * asynchronous.
 */
const contactFields = async () => ({ userName: '王小明', mobile: await encrypted('13812340001'), sex: 1 })
const addressFields = {
  regionCode: '330106',
  detailAddress: '文二路1号',
  addressLabel: '家',
  latitude: 30.28,
  longitude: 120.13,
}
/**
 * Later fields win, so a test can override the contact. Returns the new address's id.
 */
const addAddress = async (fields: object) =>
  (await shopper.post(`${form}/add`, { ...(await contactFields()), ...fields })).data
/**
 * Returns all default ids, so that comparing with a list of one also proves that no second default
 * remains.
 */
const loadDefaultIds = async (path: string) =>
  (await shopper.get(list + path)).data.filter((row: any) => row.isDefault).map((row: any) => row.id)

beforeEach(async () => {
  await shopper.logIn(demoLogin.mobile)
})

it('delivery addresses and pickup persons have separate lists, each with one default', async () => {
  const address = await addAddress({ ...addressFields, isDefault: 1 })
  expect(await loadDefaultIds('/list')).toEqual([address])
  // Needs no region or street because type 2 is a pickup person. It starts as no default, so only
  // the next request can make it one.
  const person = await addAddress({ type: 2, isDefault: 0 })
  await shopper.post(`${list}/default/add`, { id: person })
  expect(await loadDefaultIds('/extract/list')).toEqual([person])
  expect(await loadDefaultIds('/list')).toEqual([address])
})

it('an edited address loses its cleared fields, and gets the names of its new region', async () => {
  const id = await addAddress(addressFields)
  // Cleared fields are sent explicitly, because the service fills in omitted ones from the saved
  // address.
  const cleared = { addressLabel: '', sex: 0, latitude: null, longitude: null }
  await shopper.post(`${form}/update`, {
    ...(await contactFields()),
    ...addressFields,
    ...cleared,
    regionCode: '310104',
    id,
  })
  const { data } = await shopper.get(`${list}/get`, { id })
  // The mobile number is encrypted in requests but comes back readable.
  expect(data).toMatchObject({ addressLabel: '', sex: 0, mobile: '13812340001' })
  expect([data.provinceName, data.cityName, data.regionName]).toEqual(['上海市', '上海市', '徐汇区'])
  expect(data.latitude).toBeUndefined()
})

it('another member’s address can be neither read nor changed nor used', async () => {
  const id = await addAddress(addressFields)
  const order = orders.find(({ status }) => status === orderStatus.toShip)!
  const stranger = newShopper()
  const changed = { ...(await contactFields()), ...addressFields, id }
  await stranger.logIn('13900000000')
  const responses = await Promise.all([
    stranger.get(`${list}/get`, { id }),
    stranger.post(`${form}/update`, changed),
    stranger.post(`${list}/default/add`, { id }),
    stranger.post(`${list}/delete`, { id }),
    stranger.post('/oms-api/frontapi/myorder/address/update', { orderCode: order.code, addressId: id }),
  ])
  expect(responses.map(({ code }) => code)).toEqual(['1', '1', '1', '1', '1'])
  // Shows that the address outlived the stranger's delete request.
  expect((await shopper.get(`${list}/get`, { id })).data.userName).toBe('王小明')
})

it('the delivery address of an order can be changed until it is shipped', async () => {
  const addressId = await addAddress(addressFields)
  // Returns the order's address after the request, whether or not it was accepted, so a refused
  // change shows up as the old text.
  const changeOrderAddress = async (status: number) => {
    const order = orders.find((order) => order.status === status)!
    await shopper.post('/oms-api/frontapi/myorder/address/update', { orderCode: order.code, addressId })
    return order.receiver.address
  }
  expect(await changeOrderAddress(orderStatus.toShip)).toBe('浙江省杭州市西湖区文二路1号')
  expect(await changeOrderAddress(orderStatus.toReceive)).toBe('上海市浦东新区世纪大道100号')
})
