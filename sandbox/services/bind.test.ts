/*
 * Checks how a WeChat account and an e-mail address become linked to a member. Each test uses its
 * own mobile number. In the first one a shared guest makes the WeChat requests, and the session it
 * obtains is handed to a fresh shopper for the calls that need a login.
 */
import { expect, it } from 'vitest'
import { bindEmail, verificationCodeFor, encrypted, logInOrRegister, newShopper } from '../testing'

const captchas = '/membra-web/frontapi/captchas'
const guest = newShopper()

it('a WeChat account is bound to a member by an SMS code once, and then logs in directly', async () => {
  const mobile = '13700000001'
  const logInByWeChat = async (openId: string) =>
    (await guest.post('/membra-web/frontapi/login/wechat/app/update', { openId, token: openId })).data
  const bindMobile = async (unionLoginId: string) => {
    // Every attempt requests a new code, so a code spent earlier can't be the cause of a refusal.
    await guest.post(`${captchas}/mobile/add`, { mobile: await encrypted(mobile), scene: 9 })
    const fields = { mobile: await encrypted(mobile), captchas: verificationCodeFor(mobile), unionLoginId }
    return guest.post('/membra-web/frontapi/bind/mobile/captchas/update', fields)
  }
  const first = await logInByWeChat('someone')
  expect(first).toMatchObject({ needBind: true, ut: '' })
  expect((await bindMobile('made-up')).code).not.toBe('0')
  expect((await bindMobile(first.unionLoginId)).data).toMatchObject({ isNew: true, mobile })
  // The number already has a WeChat account, so a second one is refused despite the correct code.
  expect((await bindMobile((await logInByWeChat('another')).unionLoginId)).code).not.toBe('0')

  const again = await logInByWeChat('someone')
  expect(again).toMatchObject({ needBind: false, mobile })
  const shopper = newShopper()
  shopper.useToken(again.ut)
  expect((await shopper.get('/membra-web/frontapi/bind/account/list')).data).toEqual([{ oauthSourceSystem: 1 }])
  // Binding logged the member in once, and the direct WeChat login was the second time.
  expect((await shopper.get('/membra-web/frontapi/login/log/list')).data.listObj[0].memberLoginLogs).toHaveLength(2)
  await shopper.post('/membra-web/frontapi/bind/account/delete', { unionType: 1 })
  expect((await logInByWeChat('someone')).needBind).toBe(true)
})

it('a new e-mail address ends the member’s other logins', async () => {
  const mobile = '13700000002'
  const [phone, tablet] = [await logInOrRegister(mobile), await logInOrRegister(mobile)]
  expect((await bindEmail(phone, mobile, 'xiaotao@lumeno.cn')).code).toBe('0')
  const info = '/crm-web/frontapi/member/info/get'
  // The phone made the change and keeps its session, while the tablet gets status 401.
  expect([(await phone.get(info)).code, (await tablet.get(info)).statusCode]).toEqual(['0', 401])
})
