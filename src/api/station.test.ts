import { expect, test, vi } from 'vitest'
import { minRequest } from '@/utils/request/min-request'
import { myStationGet } from './station'

test('the current station isn’t among the earlier ones, too, where a service repeats it', async () => {
  const [current, earlier] = [7101, 7102].map((selfStationId) => ({ selfStationId, orgName: '', regionCode: 310115 }))
  const data = { currentStation: current, historyStations: [{ ...current, selfStationId: '7101' }, earlier] }
  vi.spyOn(minRequest, 'get').mockResolvedValue({ code: '0', data })
  const { data: own } = await myStationGet({})
  expect(own).toEqual({ currentStation: current, historyStations: [earlier] })
})
