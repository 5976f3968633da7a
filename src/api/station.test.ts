/*
 * Checks that `myStationGet` always returns a list of earlier stations, and that the current
 * station isn't in it.
 */
import { expect, test, vi } from 'vitest'
import { minRequest } from '@/utils/request/min-request'
import { myStationGet } from './station'

const [current, earlier] = [7101, 7102].map((selfStationId) => ({ selfStationId, orgName: '', regionCode: 310115 }))

// The repeated station has its id as text, '7101' instead of 7101, so a strict comparison would
// fail to remove it.
test.each([
  ['repeats the current one', [{ ...current, selfStationId: '7101' }, earlier], [earlier]],
  ['leaves them out', undefined, []],
])(
  'the earlier stations are a list without the current one, even if the service %s',
  async (_, sentStations, historyStations) => {
    const data = { currentStation: current, historyStations: sentStations }
    vi.spyOn(minRequest, 'get').mockResolvedValue({ code: '0', data })
    expect((await myStationGet({})).data).toEqual({ currentStation: current, historyStations })
  },
)
