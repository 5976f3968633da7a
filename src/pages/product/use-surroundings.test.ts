/*
 * Checks when a second load around a product repeats its requests. Each row mounts
 * `useSurroundings` with a stubbed page and a stubbed `minRequest.get`, loads twice, and compares
 * the requested paths: the second load must send either none or the same list in the same order.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { ref } from 'vue'
import type { PositionInfo } from '@/api/types'
import { pageKey } from '@/kit/pages/hooks'
import type { Product } from '@/shop/product/use-product'
import { minRequest } from '@/utils/request/min-request'
import { useSurroundings } from './use-surroundings'

const shanghai = { regionCode: '310115' } as PositionInfo
const hangzhou = { regionCode: '330106' } as PositionInfo

test.each<[string, { place?: PositionInfo; isLeft?: boolean; isMissed?: boolean }, boolean]>([
  ['what has come is not asked for again', {}, false],
  ['in another region all of it is', { place: hangzhou }, true],
  ['and so it is on return from another page', { isLeft: true }, true],
  ['or when a part was missed', { isMissed: true }, true],
])('around a product, %s', async (_, { place = shanghai, isLeft = false, isMissed = false }, isAsked) => {
  const get = vi.spyOn(minRequest, 'get').mockReset().mockResolvedValue({ code: '0', data: null })
  // Only the first request fails; later ones get the resolved value again.
  if (isMissed) get.mockRejectedValueOnce(new Error('lost'))
  // Replaced by the handler that is registered for `hide`, so that the test can leave the page
  // itself.
  let hide = () => {}
  const page = { on: (event: string, handler: () => void) => event === 'hide' && (hide = handler) && undefined }
  const product = { mpId: ref(1), productInfo: ref({ productVO: { storeId: 2 } }), isPoints: false }
  let load!: (place: PositionInfo) => Promise<void>
  const setup = () => {
    load = useSurroundings(product as unknown as Product).loadAround
    return () => null
  }
  mount({ setup }, { global: { provide: { [pageKey as symbol]: page } } })

  await load(shanghai)
  const all = get.mock.calls.map(([path]) => path)
  // Empties the recorded calls but keeps the stubbed response for the second load.
  get.mockClear()
  if (isLeft) hide()
  await load(place)
  expect(get.mock.calls.map(([path]) => path)).toEqual(isAsked ? all : [])
  // Without this, two empty lists would pass as equal in the rows that expect new requests.
  expect(all).toContain('/social-web/frontapi/productcommentlist/product/comment/list')
})
