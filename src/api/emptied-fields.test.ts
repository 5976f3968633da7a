/*
 * Checks that a text the member has emptied still reaches the server as `''`. Each update call
 * runs down to the mocked `send`, and the data that arrives there is compared with what was put
 * in.
 */
import { expect, test, vi } from 'vitest'
import { addActivityRegistration } from './activity-registration'
import { addressUpdate } from './address'
import { captainInfoUpdate } from './captain'
import { deliveryUpdate, remarkUpdate } from './checkout'
import { infoUpdate as titleUpdate } from './invoice-title'
import { addMakerApplyInfo } from './maker'
import { update as merchantUpdate } from './merchant-entry'
import { infoUpdate as postUpdate } from './post'
import { saveGeneInfo } from './sample'
import { updateTrialReport } from './trial'

/**
 * `vi.mock` is moved above the imports and its factory runs while they load, so `send` has to be
 * hoisted too, or it wouldn't exist yet.
 */
const send = vi.hoisted(() =>
  vi.fn(async (_call: { data: object }) => ({ data: { code: '0' }, header: {}, cookies: [] })),
)
vi.mock('@/kit/http', () => ({ send }))
// Passes the data through unchanged, so that the texts can be compared as they were given.
vi.mock('@/utils/encrypt-field', () => ({ encryptFields: async (data: object) => data }))

test.each<[what: string, change: (data: any) => Promise<unknown>, emptied: object]>([
  ['an address’s label', addressUpdate, { addressLabel: '' }],
  ['the note to a store', remarkUpdate, { note: '' }],
  ['the pickup phone', deliveryUpdate, { pickupMobile: '' }],
  ['an invoice title’s bank', titleUpdate, { bankDeposit: '' }],
  ['a sample’s waybill', saveGeneInfo, { deliveryExpressNbr: '' }],
  ['a registration’s remark', addActivityRegistration, { remark: '' }],
  ['a station’s picture', captainInfoUpdate, { selfStation: { logo: '' } }],
  ['a merchant’s other papers', merchantUpdate, { otherLicenceUrl: '' }],
  ['a maker’s business address', addMakerApplyInfo, { businessAddress: '' }],
  ['a post’s product', postUpdate, { mpId: '' }],
  ['a report’s film', updateTrialReport, { videoUrl: '' }],
])('clearing %s sends an empty text', async (_, change, emptied) => {
  await change({ id: 7, ...emptied })
  // Further fields such as `id` are ignored, but an emptied field that is left out or `undefined`
  // fails. Only the last request is looked at.
  expect(send.mock.lastCall![0].data).toMatchObject(emptied)
})
