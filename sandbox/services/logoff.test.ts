import { expect, it } from 'vitest'
import { encrypted, join, newShopper, proveBySms } from '../testing'
import { orders, outsideAccounts } from '../world'

const verifi = '/membra-web/frontapi/verifi'
const guest = newShopper()

it('an account can’t be closed with open orders, linked accounts or money, and frees its mobile number once closed', async () => {
  const owner = newShopper()
  await owner.logIn()
  const hurdle = async () => (await owner.post('/membra-web/frontapi/logoff/apply/add')).data.errorCode
  expect(await hurdle()).toBe(2)
  orders.splice(0)
  outsideAccounts.push({ provider: 'qq', openId: 'someone', memberId: 10001 })
  expect(await hurdle()).toBe(3)
  outsideAccounts.splice(0)
  expect(await hurdle()).toBe(4)

  const mobile = '13700000001'
  const other = await join(mobile)
  const identification = await proveBySms(other, mobile, 3)
  await other.post('/membra-web/frontapi/logoff/account/update', { logoffReason: '1', identification })
  expect((await other.get('/crm-web/frontapi/member/info/get')).statusCode).toBe(401)
  const mobileField = { mobile: await encrypted(mobile) }
  expect((await guest.get(`${verifi}/way/logout/list`, mobileField)).data).toEqual([])
})
