/*
 * Checks, for pairs of API calls, that reading a record waits while a change to it is still being
 * sent. Each row of the table gives a change and the load that it affects, and one shared test
 * body runs them against a mocked `minRequest.request`. The body holds back the first answer,
 * looks at the calls made so far, then releases the answer and counts again.
 */
import { expect, test, vi } from 'vitest'
import { minRequest } from '@/utils/request/min-request'
import * as accountApi from './account'
import * as registrationApi from './activity-registration'
import * as bindApi from './bind'
import * as captainApi from './captain'
import * as makerApi from './maker'
import * as orderApi from './my-order'
import * as sampleApi from './sample'
import * as stationApi from './station'
import * as storeApi from './store'

const orderCode = '202606100001'
test.each<[string, change: () => Promise<unknown>, load: () => Promise<unknown>]>([
  [
    'an order',
    () => orderApi.updateAddress({ orderCode, addressId: 2 }),
    () => orderApi.getDetailInfo({ orderCode, flag: 'fdpimcsr' }),
  ],
  [
    'the samples for a test',
    () => sampleApi.saveGeneInfo({ name: '王小明', canSave: true, orderCode }),
    () => sampleApi.queryGeneInfoList({ orderCode }),
  ],
  ['the pickup station', () => stationApi.myStationSet({ selfStationId: 2 }), () => stationApi.myStationGet({})],
  [
    'the personal shop assistant',
    () => storeApi.update({ boundStoreCode: 1, boundStoreId: 1, boundStoreName: '', uEmployeeId: 2 }),
    () => storeApi.get(),
  ],
  [
    'the notification settings',
    () => accountApi.configNotifyUpdate({ type: 1, isOn: 0 }),
    () => accountApi.configNotifyList(),
  ],
  ['the linked accounts', () => bindApi.accountDelete({ unionType: 1 }), () => bindApi.account()],
  [
    'the member’s role as a captain',
    () => captainApi.captainExitingUpdate({ id: 1, type: 1 }),
    () => captainApi.mineCaptainGet(),
  ],
  [
    'a maker’s shop',
    () => makerApi.makerProductTop({ id: 2, mpId: 1 }),
    () => makerApi.makerProductQuery({ mpIds: [1] }),
  ],
  [
    'the registrations for activities',
    () => registrationApi.cancelActivity({ id: 2 }),
    () => registrationApi.getActivityUserList({ page: 1, limit: 10, filters: { status: 1 } }),
  ],
])('%s is loaded after a change that is still being saved, which fails after 30 s', async (_, change, load) => {
  let respond!: () => void
  // The executor runs at once, so `respond` is already set when the test calls it.
  const held = new Promise<void>((resolve) => (respond = resolve))
  // The spy is shared by all rows, so the reset lets each row count its calls from zero.
  const request = vi.spyOn(minRequest, 'request').mockReset()
  request.mockResolvedValue({ code: '0', data: null }).mockImplementationOnce(async () => {
    await held
    return { code: '0', data: null as any }
  })
  // The change has to start first: the first request is the one held back.
  const [saved, loaded] = [change(), load()]
  await vi.waitFor(() => expect(request).toHaveBeenCalled())
  // A timer runs after pending promise callbacks, which gives a load that doesn't wait the chance
  // to show up as a second call.
  await new Promise((resolve) => setTimeout(resolve))
  expect(request).toHaveBeenCalledOnce()
  expect(request).toHaveBeenLastCalledWith(expect.objectContaining({ timeout: 30_000 }))
  respond()
  await Promise.all([saved, loaded])
  // The second call is the load, which was delayed and not dropped.
  expect(request).toHaveBeenCalledTimes(2)
})
