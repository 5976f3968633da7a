import { expect, test } from 'vitest'
import { closeCheckout, keepCheckout, keptParams } from './earlier-orders'

const pan = { mpList: [{ storeMpId: 1, num: 1 }] }

test('who sets a pay password on the way isn’t asked again what they have agreed to, until it is ordered', () => {
  keepCheckout(pan, { sessionId: 'A', skipNoDelivery: true, ignore: true })
  expect(keptParams(structuredClone(pan))).toMatchObject({ sessionId: 'A', skipNoDelivery: true, ignore: true })
  expect(keptParams({ mpList: [{ storeMpId: 1, num: 2 }] })).toEqual({})
  closeCheckout(pan, 'A')
  expect(keptParams(pan)).toEqual({})
})
