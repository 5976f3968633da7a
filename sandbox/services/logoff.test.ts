/*
 * Checks the obstacles to closing an account in the order in which the service reports them,
 * removing one after the other, and then closes a second account that has none. Orders and linked
 * accounts are changed directly in the shared arrays.
 */
import { expect, it } from 'vitest'
import { encrypted, logInOrRegister, newShopper, proveIdentityBySms } from '../testing'
import { orders, providerAccounts } from '../world'

const verifi = '/membra-web/frontapi/verifi'
const guest = newShopper()

it('an account can’t be closed with open orders, linked accounts or money, and frees its mobile number once closed', async () => {
  const owner = newShopper()
  await owner.logIn()
  const loadObstacleCode = async () => (await owner.post('/membra-web/frontapi/logoff/apply/add')).data.errorCode
  expect(await loadObstacleCode()).toBe(2)
  // Emptied in place, since the service reads the same array.
  orders.splice(0)
  providerAccounts.push({ provider: 'qq', openId: 'someone', memberId: 10001 })
  expect(await loadObstacleCode()).toBe(3)
  providerAccounts.splice(0)
  expect(await loadObstacleCode()).toBe(4)

  // A new member has no orders, links or money, so the closing goes through.
  const mobile = '13700000001'
  const other = await logInOrRegister(mobile)
  const identification = await proveIdentityBySms(other, mobile, 3)
  await other.post('/membra-web/frontapi/logoff/account/update', { logoffReason: '1', identification })
  expect((await other.get('/crm-web/frontapi/member/info/get')).statusCode).toBe(401)
  const mobileField = { mobile: await encrypted(mobile) }
  // No way of verification is left, so the number no longer leads to a member.
  expect((await guest.get(`${verifi}/way/logout/list`, mobileField)).data).toEqual([])
})
