import { expect, it } from 'vitest'
import { codeFor, encrypted, newShopper, origin, proveBySms } from '../testing'
import { day, demo, moveClock } from '../world'

const member = '/membra-web/frontapi/member'
const captchas = '/membra-web/frontapi/captchas'

it('a profile can be saved with its avatar, but not with a new one that isn’t an uploaded picture', async () => {
  const owner = newShopper()
  await owner.logIn()
  const { headPicUrl } = (await owner.get('/crm-web/frontapi/member/info/get')).data
  const update = async (picture: string) =>
    (await owner.post('/crm-web/frontapi/member/info/update', { headPicUrl: picture, nickname: '小满' })).code
  expect(await update(headPicUrl)).toBe('0')
  expect(await update(`${origin}/membra-web/frontapi/myinvoicetitle/info/delete?id=9`)).not.toBe('0')
})

it('a birthday can be set only once, and the mobile number be changed twice a year', async () => {
  const owner = newShopper()
  await owner.logIn()
  const update = async (fields: object) => (await owner.post('/crm-web/frontapi/member/info/update', fields)).code
  expect([await update({ birthday: '1996-05-20', sex: 3 }), await update({ birthday: '2000-01-01' })]).toEqual([
    '0',
    '1',
  ])

  let mobile = demo.mobile
  const change = async (to: string) => {
    const identification = await proveBySms(owner, mobile, 5)
    await owner.post(`${captchas}/mobile/add`, { mobile: await encrypted(to), scene: 5 })
    const { code } = await owner.post(`${member}/modile/update`, {
      mobile: await encrypted(to),
      captchas: codeFor(to),
      identification,
    })
    if (code === '0') mobile = to
    return code
  }
  const codes = [await change('13900000000'), await change('13700000001'), await change('13700000002')]
  expect([...codes, await change('13700000003')]).toEqual(['1', '0', '0', '1'])
  moveClock(366 * day)
  expect(await change('13700000003')).toBe('0')
})
