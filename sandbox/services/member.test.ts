/*
 * Tests what members may change in their own profile: the avatar, the birthday and the mobile
 * number. The test of the mobile number moves the sandbox's clock to get past the yearly limit.
 */
import { expect, it } from 'vitest'
import { verificationCodeFor, encrypted, newShopper, origin, proveIdentityBySms } from '../testing'
import { day, demoLogin, moveClock } from '../world'

const member = '/membra-web/frontapi/member'
const captchas = '/membra-web/frontapi/captchas'

it('a profile can be saved with its avatar, but not with a new one that isn’t an uploaded picture', async () => {
  const owner = newShopper()
  await owner.logIn()
  const { headPicUrl } = (await owner.get('/crm-web/frontapi/member/info/get')).data
  const updatePicture = async (picture: string) =>
    (await owner.post('/crm-web/frontapi/member/info/update', { headPicUrl: picture, nickname: '小满' })).code
  expect(await updatePicture(headPicUrl)).toBe('0')
  // The link has the app's own origin but leads to a request, so checking the origin alone would
  // let it through.
  expect(await updatePicture(`${origin}/membra-web/frontapi/myinvoicetitle/info/delete?id=9`)).not.toBe('0')
})

it('a birthday can be set only once, and the mobile number be changed twice a year', async () => {
  const owner = newShopper()
  await owner.logIn()
  const updateProfile = async (fields: object) =>
    (await owner.post('/crm-web/frontapi/member/info/update', fields)).code
  expect([
    await updateProfile({ birthday: '1996-05-20', sex: 3 }),
    await updateProfile({ birthday: '2000-01-01' }),
  ]).toEqual(['0', '1'])

  // Follows the member's present number, because each change has to be proved with a code sent to
  // the old number as well as one sent to the new.
  let mobile = demoLogin.mobile
  const changeMobile = async (to: string) => {
    const identification = await proveIdentityBySms(owner, mobile, 5)
    await owner.post(`${captchas}/mobile/add`, { mobile: await encrypted(to), scene: 5 })
    const { code } = await owner.post(`${member}/modile/update`, {
      mobile: await encrypted(to),
      captchas: verificationCodeFor(to),
      identification,
    })
    if (code === '0') mobile = to
    return code
  }
  // The first number already belongs to another member. That refusal doesn't use up one of the two
  // yearly changes, so the next two succeed and the fourth attempt fails.
  const codes = [
    await changeMobile('13900000000'),
    await changeMobile('13700000001'),
    await changeMobile('13700000002'),
  ]
  expect([...codes, await changeMobile('13700000003')]).toEqual(['1', '0', '0', '1'])
  // 366 days are more than a year even if it is a leap year.
  moveClock(366 * day)
  expect(await changeMobile('13700000003')).toBe('0')
})
