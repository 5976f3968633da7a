/*
 * Tests how saved addresses are listed, chosen, made the default and deleted, and what that does
 * to the place where the shopper shops. Requests, permissions and dialogs are mocked, while the
 * cache and the stores are real, so a test sets up a shopper through `minCache` and reads the
 * outcome from there, from `getMapInfo` or from emitted events. Several tests let answers arrive
 * late, fail or overlap, because a later choice of the shopper must win over an earlier change
 * that is still under way.
 */
import { config, flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { addressDefaultUpdate, addressDelete, addressList, type UserAddress } from '@/api/address'
import { PhoneError } from '@/kit/failure'
import { showAppDialog } from '@/kit/feedback'
import { pageKey } from '@/kit/pages/hooks'
import { createPage, type PageRecord, type Route } from '@/kit/pages/page'
import { hasPermission } from '@/kit/permissions'
import { useLocationStore } from '@/store/modules/location'
import { useLoginStore } from '@/store/modules/login'
import { getMapInfo, numberPlaceChoice } from '@/store/shop'
import { minCache } from '@/utils/min-cache'
import mAddressPopup from './mAddressPopup.vue'
import mAddressReceive from './mAddressReceive.vue'
import mPositionCurrent from './mPositionCurrent.vue'
import { deleteAddress, useAddressList } from './use-address-list'

// Only the requests are replaced, and the module's other exports stay real. A deletion succeeds
// unless a test says otherwise.
vi.mock('@/api/address', async (load) => ({
  ...(await load<object>()),
  addressDefaultUpdate: vi.fn(),
  addressDelete: vi.fn(async () => {}),
  addressList: vi.fn(),
}))
vi.mock('@/kit/permissions', () => ({ hasPermission: vi.fn() }))
vi.mock('@/kit/feedback', () => ({ showAppDialog: vi.fn(), showToast: vi.fn() }))

const home = {
  id: 1,
  userName: '王小明',
  sex: 1,
  mobile: '13812340001',
  provinceName: '上海市',
  cityName: '上海市',
  regionName: '浦东新区',
  detailAddress: '世纪大道100号',
  isDefault: 0,
} as UserAddress
const position = { address: '上海市浦东新区', longitude: 121.5, latitude: 31.2, detailAddress: '陆家嘴' }

let page: ReturnType<typeof createPage>
// Clearing the cache also removes the token `ut`, so each test starts as a guest until it sets
// one. The fresh Pinia keeps store state from leaking into the next test.
beforeEach(() => {
  page = createPage({ name: 'MyAddressChange' } as PageRecord, {} as Route)
  page.overlay.value = document.body
  config.global.provide = { [pageKey as symbol]: page }
  minCache.clear()
  minCache.set('position', position)
  setActivePinia(createPinia())
  // None of the four is the default address, so nothing is chosen automatically unless a test
  // returns another list.
  const data = [home, { ...home, id: 2 }, { ...home, id: 3 }, { ...home, id: 4 }]
  vi.mocked(addressList).mockReset().mockResolvedValue({ code: '0', data })
})

test('a guest sees the login button instead of addresses, which aren’t requested', async () => {
  const receive = mount(mAddressReceive)
  await flushPromises()
  expect(addressList).not.toHaveBeenCalled()
  expect(receive.text()).toContain('立即登录')
})

test('choosing a delivery address returns the full mobile number, though the list masks it', async () => {
  minCache.set('ut', 'token')
  const receive = mount(mAddressReceive, { props: { defaultEmit: true } })
  await flushPromises()
  expect(receive.emitted('receiveItem')).toBeUndefined() // no address is the default one
  // The service returned four addresses, but only three are shown at first.
  expect(receive.findAll('.position-list').length).toBe(3)
  expect(receive.find('.position-list').text()).toContain('王小明（先生） 138****0001')
  await receive.find('.position-list').trigger('click')
  // The emitted record carries the unmasked number and the plain name. Its `address` names
  // Shanghai once, although province and city are both called that.
  expect(receive.emitted('receiveItem')).toEqual([[{ ...home, address: '上海市浦东新区' }]])
})

test('choosing the current position replaces the saved address as the shopper’s place', async () => {
  minCache.set('ut', 'token')
  // The cached position has an id here, which must be gone from the result, or the position could
  // be taken for a saved address.
  minCache.set('position', { ...position, id: 7 })
  minCache.set('location', home)
  const popup = mount(mAddressPopup, { props: { modelValue: true } })
  await flushPromises()
  await popup.findComponent(mPositionCurrent).find('.position-list').trigger('click')
  expect(minCache.get('location')).toEqual(position)
  expect(popup.emitted('receiveAddress')).toEqual([[position]])
})

test.each([
  ['is ticked if the shopper shops there', position, 'check'],
  ['has no mark if the shopper shops in another city', { ...position, longitude: 113.3 }, ''],
])('the current position %s', async (_, location, icon) => {
  minCache.set('position', position)
  minCache.set('location', location)
  const popup = mount(mAddressPopup, { props: { visible: true } })
  await flushPromises()
  // The event is emitted by hand, as the mark is checked for a popup that has just been opened.
  popup.findComponent({ name: 'mPopup' }).vm.$emit('open')
  await flushPromises()
  expect(popup.findComponent(mPositionCurrent).props('leftIcon')).toBe(icon)
})

test.each([true, false])(
  'a tap on "重新定位" locates the shopper if the permission is given: %s',
  async (isAllowed) => {
    // The permission is missing at first, so the answer to the dialog alone decides whether the
    // shopper is located.
    vi.mocked(hasPermission).mockResolvedValue(false)
    vi.mocked(showAppDialog).mockResolvedValue(isAllowed)
    const locate = vi.spyOn(useLocationStore(), 'getLocation').mockResolvedValue(position)
    const current = mount(mPositionCurrent)

    const button = current.findAll('button').find((found) => found.text() === '重新定位')!
    await button.trigger('click')
    await flushPromises()
    expect(locate).toHaveBeenCalledTimes(isAllowed ? 1 : 0)
    expect(current.emitted('receiveItem')).toEqual(isAllowed ? [[position]] : undefined)
  },
)

test('the default address is chosen even if the list loads late, but never replaces the shopper’s own choice', async () => {
  minCache.set('ut', 'token')
  const usual = { ...home, id: 2, isDefault: 1 }
  // The first request fails as if the phone were offline, and the page's `online` event then
  // causes the second, which brings the default address.
  vi.mocked(addressList)
    .mockRejectedValueOnce(new PhoneError('request:fail'))
    .mockResolvedValue({ code: '0', data: [home, usual] })
  const receive = mount(mAddressReceive, { props: { defaultEmit: true, showDefaultSelected: false } })
  await flushPromises()
  page.emit('online')
  await flushPromises()
  await receive.find('.position-list').trigger('click')
  // This loads the list with the same default address once more. It must not be emitted again, so
  // the ids stay 2 and then 1.
  await receive.vm.fetchData()
  await flushPromises()
  expect(receive.emitted('receiveItem')!.map(([{ id }]: any) => id)).toEqual([2, 1])
})

/**
 * The composable has to run in a component's setup, so an empty component is mounted just to call
 * it and hand out its result.
 */
function renderAddressList() {
  let addresses!: ReturnType<typeof useAddressList>
  const setup = () => void (addresses = useAddressList(() => addressList({})))
  mount({ setup, render: () => null })
  return addresses
}

// No place is set beforehand, so two refusals lead back to none. If only the second change is
// refused, the place returns to 2, and a late refusal of the first must not undo 3.
test.each([
  ['refused', 'refused', undefined],
  ['taken', 'refused', 2],
  ['refused', 'taken', 3],
])(
  'after two changes of the default address (%s, %s), the shopper’s place is the default that was accepted',
  async (first, second, id) => {
    const refusal = { code: '1', message: '系统繁忙' }
    const results = [first, second].map((result) => async () => {
      if (result === 'refused') throw refusal
      return { code: '0', data: null }
    })
    for (const respond of results) vi.mocked(addressDefaultUpdate).mockImplementationOnce(respond)
    const rows = [2, 3].map((id) => ({ ...home, id, provinceCode: '310000', latitude: 31, longitude: 121 }))
    // Both changes start before either is answered, so the place is already the second address
    // while the requests are pending.
    const changes = rows.map(renderAddressList().makeDefault)
    expect(minCache.get('location')?.id).toBe(3)
    await Promise.all(changes)
    expect(getMapInfo().id).toBe(id)
  },
)

/**
 * The other addresses in the cases below are copies of this one, so they lie in the same city
 * unless they override `cityCode`.
 */
const deleted = { ...home, cityCode: '310100', latitude: 31, longitude: 121 }
const elsewhere = { cityCode: '330100' }
// The same city counts more than being the default, and the default counts more than the order of
// the list. Without any address, the id goes but the district stays, so the shopper still has a
// place.
test.each([
  ['the default address of the same city', [{ id: 2 }, { id: 3, isDefault: 1 }], 3],
  ['an address in the same city if the default is elsewhere', [{ id: 2, ...elsewhere, isDefault: 1 }, { id: 3 }], 3],
  ['the default address if none is in the same city', [elsewhere, { id: 3, ...elsewhere, isDefault: 1 }], 3],
  ['the district if no address is left', [], undefined],
])('after the deletion of the address where the shopper shops, they shop at %s', async (_, others, id) => {
  minCache.set('location', deleted)
  const data = others.map((other) => ({ ...deleted, ...other }))
  vi.mocked(addressList).mockResolvedValue({ code: '0', data })
  await deleteAddress(deleted.id)
  expect(getMapInfo()).toMatchObject({ id, regionName: deleted.regionName })
})

// Address 2 isn't the shopper's place, so no successor is needed and the list isn't requested. A
// refused deletion leaves the place as it was. Once the deletion succeeds, a failure to load the
// list is tolerated, and the place falls back to the district.
test('a deletion fails only if it is refused itself, and needs the other addresses only for a new place', async () => {
  vi.mocked(addressList).mockRejectedValue({ code: '1', message: '系统繁忙' })
  minCache.set('location', deleted)
  await deleteAddress(2)
  expect(addressList).not.toHaveBeenCalled()
  vi.mocked(addressDelete).mockRejectedValueOnce({ code: '1', message: '系统繁忙' })
  await expect(deleteAddress(deleted.id)).rejects.toBeTruthy()
  expect(getMapInfo().id).toBe(deleted.id)
  await deleteAddress(deleted.id)
  expect(getMapInfo()).toMatchObject({ id: undefined, regionName: deleted.regionName })
})

test.each([
  ['the deletion of the old place', () => deleteAddress(deleted.id)],
  [
    'the refusal of another default',
    () => renderAddressList().makeDefault({ ...deleted, id: 2, provinceCode: '310000' }),
  ],
])('an address that is saved as the new default during %s becomes the shopper’s place', async (_, change) => {
  minCache.set('location', deleted)
  vi.mocked(addressDefaultUpdate).mockRejectedValueOnce({ code: '1', message: '系统繁忙' })
  const earlierChange = change()
  // The number has to be taken after the earlier change has begun and before it ends. That makes
  // it the later choice, which still counts once the earlier change has settled the place for
  // itself.
  const choice = numberPlaceChoice()
  await earlierChange
  await useLocationStore().shopAt({ ...deleted, id: 5 }, choice)
  expect(getMapInfo().id).toBe(5)
})

test('a guest doesn’t get an address of the member who has deleted one and logged out', async () => {
  minCache.set('ut', 'token')
  minCache.set('location', deleted)
  // The logout happens while the list is being loaded, so the answer still holds an address of the
  // former member, which must not become the guest's place.
  vi.mocked(addressList).mockImplementationOnce(async () => {
    useLoginStore().logout()
    return { code: '0', data: [{ ...deleted, id: 2 }] }
  })
  await deleteAddress(deleted.id)
  expect(getMapInfo().id).toBeUndefined()
})
