/*
 * Requests SMS codes and spends them on login and registration, as a guest would. Codes are read
 * from the sandbox with verificationCodeFor instead of a phone. The tests use the same mobile
 * number, and the first uses up its limit, so they rely on fresh data for each test.
 */
import { describe, expect, it } from 'vitest'
import { verificationCodeFor, encrypted, newShopper } from '../testing'

const captchas = '/membra-web/frontapi/captchas'
const guest = newShopper()

describe('SMS codes', () => {
  const requestCode = async (mobile: string, scene: number) =>
    (await guest.post(`${captchas}/mobile/add`, { mobile: await encrypted(mobile), scene })).code

  it('are limited to ten for a mobile number, and only the latest is valid', async () => {
    const mobile = '13700000001'
    await requestCode(mobile, 6)
    const first = verificationCodeFor(mobile)
    // With the code requested above, these nine make ten; the eleventh is refused.
    for (let more = 1; more < 10; more++) expect(await requestCode(mobile, 6)).toBe('0')
    expect(await requestCode(mobile, 6)).toBe('010021')
    // Another number still gets a code, so the limit isn't shared.
    expect(await requestCode('13700000002', 6)).toBe('0')
    const fields = { mobile: await encrypted(mobile), captchas: first }
    expect((await guest.post('/membra-web/frontapi/login/captchas/update', fields)).code).not.toBe('0')
  })

  it('register only new mobile numbers, and save the maker who recommended the shop', async () => {
    const mobile = '13700000001'
    // Requests a fresh code each time, so the second registration fails because the number is
    // taken and not because its code is used up.
    const register = async () => {
      await requestCode(mobile, 8)
      const fields = {
        mobile: await encrypted(mobile),
        captchas: verificationCodeFor(mobile),
        parentMakerNum: '800002',
      }
      return guest.post('/membra-web/frontapi/register/captchas/add', fields)
    }
    const checkMakerNumber = (fields: object) =>
      guest.post('/agent-web/frontapi/checkMakerNum', { makerMobile: mobile, ...fields })
    // Without a maker number the call returns the saved one, null before registration. With a
    // number it checks it, and an unknown one is refused.
    expect([(await checkMakerNumber({})).data, (await checkMakerNumber({ makerNum: '999999' })).code]).toEqual([
      null,
      '1',
    ])
    expect((await register()).data).toMatchObject({ isNew: true, mobile })
    expect((await checkMakerNumber({})).data).toBe('800002')
    expect((await register()).code).toBe('010124')
  })

  it('register new members with welcome coupons worth 88 yuan', async () => {
    const mobile = '13700000003'
    await requestCode(mobile, 8)
    const fields = { mobile: await encrypted(mobile), captchas: verificationCodeFor(mobile) }
    const shopper = newShopper()
    shopper.useToken((await guest.post('/membra-web/frontapi/register/captchas/add', fields)).data.ut)
    const { data } = await shopper.get('/hermes-web/frontapi/mycoupon/coupon/list', { canUse: 1 })
    // Face values arrive as text, and adding them unconverted would join the strings.
    const values = data.map(({ faceValue }: { faceValue: string }) => Number(faceValue))
    expect(values.reduce((sum: number, value: number) => sum + value, 0)).toBe(88)
  })
})
