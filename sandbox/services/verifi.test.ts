/*
 * Checks the proofs of identity that sensitive account changes need, and the check of the pay
 * password. A proof is obtained with an SMS code and then sent along with the change as
 * `identification`. The same series of tries runs for each kind of change, so a new kind needs
 * only another row in the table.
 */
import { describe, expect, it } from 'vitest'
import {
  verificationCodeFor,
  encrypted,
  logInOrRegister,
  newShopper,
  proveIdentityBySms,
  setPayPassword,
} from '../testing'
import { hour, moveClock } from '../world'

const member = '/membra-web/frontapi/member'
const verifi = '/membra-web/frontapi/verifi'
const captchas = '/membra-web/frontapi/captchas'
const guest = newShopper()

describe('proofs of identity', () => {
  const [mobile, other] = ['13700000001', '13700000002']

  // Each row holds a label, the scene of the proof, the path of the change and a function that
  // makes the other fields. The function runs anew for each try, so the mobile and e-mail rows
  // request a new code every time.
  const changes: [string, number, string, () => Promise<object>][] = [
    [
      'login password',
      1,
      `${member}/password/update`,
      async () => {
        const password = await encrypted('Lumeno456')
        return { password, confirmPassword: password }
      },
    ],
    [
      'pay password',
      4,
      `${member}/password/pay/update`,
      async () => ({ payPassword: await encrypted('135790'), confirmPayPassword: await encrypted('135790') }),
    ],
    [
      'mobile',
      5,
      `${member}/modile/update`,
      async () => {
        // This code goes to the new number and comes on top of the proof of identity, which is
        // obtained through the old one.
        await guest.post(`${captchas}/mobile/add`, { mobile: await encrypted('13700000009'), scene: 5 })
        return { mobile: await encrypted('13700000009'), captchas: verificationCodeFor('13700000009') }
      },
    ],
    [
      'e-mail',
      7,
      '/membra-web/frontapi/bind/email/update',
      async () => {
        // The other member requests this code and the owner uses it, so the change must not depend
        // on who asked for the code.
        await (
          await logInOrRegister(other)
        ).post(`${captchas}/email/add`, { email: await encrypted('a@b.cn'), scene: 7 })
        return { email: await encrypted('a@b.cn'), captchas: verificationCodeFor('a@b.cn') }
      },
    ],
    ['deletion', 3, '/membra-web/frontapi/logoff/account/update', async () => ({ logoffReason: '1' })],
  ]

  it.each(changes)(
    'are accepted only once, within an hour, for the right member and purpose: %s',
    async (_, scene, path, fields) => {
      const [owner, stranger] = [await logInOrRegister(mobile), await logInOrRegister(other)]
      const requestChange = async (identification?: string) =>
        (await owner.post(path, { ...(await fields()), identification })).code
      expect(await requestChange()).not.toBe('0')
      expect(await requestChange('made-up')).not.toBe('0')
      // The proof is for another scene than the one tested: 4 for the login password, 1 for the
      // rest. Apart from its purpose it is valid.
      expect(await requestChange(await proveIdentityBySms(owner, mobile, scene === 1 ? 4 : 1))).not.toBe('0')
      expect(await requestChange(await proveIdentityBySms(stranger, other, scene))).not.toBe('0')
      const identification = await proveIdentityBySms(owner, mobile, scene)
      // Moves the clock by the full lifetime, so a proof that is exactly an hour old must already
      // be refused.
      moveClock(hour)
      expect(await requestChange(identification)).not.toBe('0')

      // The earlier proof has expired, so a new one is needed. Its first use must succeed, which
      // shows that the refusals above weren't caused by the other fields, and its second use must
      // fail.
      const fresh = await proveIdentityBySms(owner, mobile, scene)
      expect(await requestChange(fresh)).toBe('0')
      expect(await requestChange(fresh)).not.toBe('0')
    },
  )

  it.each([1, 3, 4, 5, 7])('aren’t given for a mobile number that isn’t the member’s, in scene %i', async (scene) => {
    const owner = await logInOrRegister(mobile)
    await owner.post(`${captchas}/mobile/add`, { mobile: await encrypted(other), scene })
    const check = { mobile: await encrypted(other), captchas: verificationCodeFor(other), scene }
    // The code itself is right. The refusal comes from the scene, because this route gives proofs
    // only for adding a bank card.
    expect((await owner.post(`${verifi}/mobile/notlogin/universal/get`, check)).code).not.toBe('0')
  })

  it('are given only for SMS codes that were sent to the member’s own number and for the same purpose', async () => {
    const owner = await logInOrRegister(mobile)
    await owner.post(`${captchas}/mobile/login/add`, { scene: 4 })
    const verifyBySms = (scene: number) =>
      owner.post(`${verifi}/mobile/login/get`, { captchas: verificationCodeFor(mobile), scene })
    // The code was sent for scene 4. The failed try for scene 3 must not use it up, as the next
    // line still needs it.
    expect((await verifyBySms(3)).code).not.toBe('0')
    expect((await verifyBySms(4)).code).toBe('0')
    const foreign = { mobile: await encrypted(other), scene: 4 }
    expect((await owner.post(`${captchas}/mobile/login/add`, foreign)).code).not.toBe('0')
  })
})

it('a new pay password works at once, and is blocked after five wrong tries', async () => {
  const mobile = '13700000001'
  const owner = await logInOrRegister(mobile)
  const validatePayPassword = async (digits: string) =>
    (await owner.post(`${verifi}/paypassword/validate/get`, { password: await encrypted(digits) })).data?.validated
  const loadVerificationMethods = async () =>
    (await owner.get(`${verifi}/way/list`, { scene: 4 })).data.map(({ type }: any) => type)
  // 2 means that no pay password is set, and SMS, type 1, is then the only way to prove one's
  // identity in this scene.
  expect([await validatePayPassword('135790'), await loadVerificationMethods()]).toEqual([2, [1]])

  expect((await setPayPassword(owner, mobile, '135790')).code).toBe('0')
  expect((await owner.get('/crm-web/frontapi/member/password/pay/get')).data.hasSet).toBe(1)
  // With the pay password set, the right digits give 1, and type 4 joins the ways of proving one's
  // identity.
  expect([await validatePayPassword('135790'), await loadVerificationMethods()]).toEqual([1, [1, 4]])
  for (const _ of [1, 2, 3, 4, 5]) expect(await validatePayPassword('000000')).toBe(0)
  // Even the right password is refused after five wrong tries. The answer then carries no
  // `validated` at all, unlike the 0 for a wrong password.
  expect(await validatePayPassword('135790')).toBeUndefined()
})
