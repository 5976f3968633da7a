import { describe, expect, it } from 'vitest'
import { codeFor, encrypted, newShopper } from '../testing'

const captchas = '/membra-web/frontapi/captchas'
const guest = newShopper()

describe('SMS codes', () => {
  const send = async (mobile: string, scene: number) =>
    (await guest.post(`${captchas}/mobile/add`, { mobile: await encrypted(mobile), scene })).code

  it('are limited to ten for a mobile number, and only the latest is valid', async () => {
    const mobile = '13700000001'
    await send(mobile, 6)
    const first = codeFor(mobile)
    for (let more = 1; more < 10; more++) expect(await send(mobile, 6)).toBe('0')
    expect(await send(mobile, 6)).toBe('010021')
    expect(await send('13700000002', 6)).toBe('0')
    const fields = { mobile: await encrypted(mobile), captchas: first }
    expect((await guest.post('/membra-web/frontapi/login/captchas/update', fields)).code).not.toBe('0')
  })

  it('register only new mobile numbers, and save the maker who recommended the shop', async () => {
    const mobile = '13700000001'
    const register = async () => {
      await send(mobile, 8)
      const fields = { mobile: await encrypted(mobile), captchas: codeFor(mobile), parentMakerNum: '800002' }
      return guest.post('/membra-web/frontapi/register/captchas/add', fields)
    }
    const check = (fields: object) =>
      guest.post('/agent-web/frontapi/checkMakerNum', { makerMobile: mobile, ...fields })
    expect([(await check({})).data, (await check({ makerNum: '999999' })).code]).toEqual([null, '1'])
    expect((await register()).data).toMatchObject({ isNew: true, mobile })
    expect((await check({})).data).toBe('800002')
    expect((await register()).code).toBe('010124')
  })

  it('register new members with welcome coupons worth 88 yuan', async () => {
    const mobile = '13700000003'
    await send(mobile, 8)
    const fields = { mobile: await encrypted(mobile), captchas: codeFor(mobile) }
    const shopper = newShopper()
    shopper.use((await guest.post('/membra-web/frontapi/register/captchas/add', fields)).data.ut)
    const { data } = await shopper.get('/hermes-web/frontapi/mycoupon/coupon/list', { canUse: 1 })
    const values = data.map(({ faceValue }: { faceValue: string }) => Number(faceValue))
    expect(values.reduce((sum: number, value: number) => sum + value, 0)).toBe(88)
  })
})
