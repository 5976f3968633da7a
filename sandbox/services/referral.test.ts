// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { verificationCodeFor, encrypted, logInOrRegister, logInMember, newShopper } from '../testing'
import { day, moveClock } from '../world'

const guest = newShopper()
const codesPath = '/hermes-web/frontapi/mydiscountcode'
const friend = '13900000000'

// Each test binds codes or moves the clock, so each starts from a reset sandbox.
beforeEach(() => guest.post('/sandbox/control/reset'))

/**
 * Only the code's text is sent. The first test shows that the amounts are added when the share is
 * read.
 */
const shareDiscountCode = async (referralCode: string) =>
  (await logInMember()).post('/social-web/frontapi/common/share/code/add', {
    type: 15,
    bizValue: JSON.stringify({ referralCode }),
  })

/**
 * Returns the code that was sent for the given scene. The default scene is the one that receiving
 * a shared code accepts.
 */
async function requestVerificationCode(scene = 15) {
  await guest.post('/membra-web/frontapi/captchas/mobile/add', { mobile: await encrypted(friend), scene })
  return verificationCodeFor(friend)
}
const receiveSharedCode = async (shareCode: string, captchas: string) =>
  guest.post(`${codesPath}/share/bind/add`, { shareCode, captchas, mobile: await encrypted(friend) })
/**
 * Logging in also registers the friend if needed, so from the first call on the number belongs to
 * a member.
 */
const loadUsableCodeCount = async () =>
  (await (await logInOrRegister(friend)).get(`${codesPath}/code/count/get`, { status: 1 })).data.total

test('a friend receives a shared discount code only once, by an SMS code to their mobile number', async () => {
  const { shareCode } = (await shareDiscountCode('HELLO5')).data
  const sharedInfo = await guest.get('/social-web/frontapi/common/share/param/get', { shareCode })
  expect(JSON.parse(sharedInfo.data.bizValue)).toMatchObject({
    referralCode: 'HELLO5',
    reductionAmount: 5,
    fullAmount: 39,
  })

  // A code requested for another scene is refused and binds nothing.
  expect((await receiveSharedCode(shareCode, await requestVerificationCode(14))).code).not.toBe('0')
  expect(await loadUsableCodeCount()).toBe(0)
  const captchas = await requestVerificationCode()
  // The first request uses up the SMS code, so the same request fails the second time.
  for (const code of ['0', '1']) expect((await receiveSharedCode(shareCode, captchas)).code).toBe(code)
  expect(await loadUsableCodeCount()).toBe(1)
  // A fresh SMS code gets past that check, so the refusal now comes from the discount code that
  // the friend already has.
  expect((await receiveSharedCode(shareCode, await requestVerificationCode())).message).toBe('您已领取过该优惠码')
  expect(await loadUsableCodeCount()).toBe(1)
})

test('members can share only their own usable discount codes, which can’t be received once they have expired', async () => {
  for (const other of ['LUMENO95', 'AUTUMN10', 'NONE']) expect((await shareDiscountCode(other)).code).not.toBe('0')
  const { shareCode } = (await shareDiscountCode('HELLO5')).data
  moveClock(61 * day)
  // Moving the clock past the end of the code must give the special expiry code, not the general
  // one.
  expect((await receiveSharedCode(shareCode, await requestVerificationCode())).code).toBe('050805')
})
