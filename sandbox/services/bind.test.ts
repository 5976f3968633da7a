import { expect, it } from 'vitest'
import { bindEmail, codeFor, encrypted, join, newShopper } from '../testing'

const captchas = '/membra-web/frontapi/captchas'
const guest = newShopper()

it('a WeChat account is bound to a member by an SMS code once, and then logs in directly', async () => {
  const mobile = '13700000001'
  const login = async (openId: string) =>
    (await guest.post('/membra-web/frontapi/login/wechat/app/update', { openId, token: openId })).data
  const bind = async (unionLoginId: string) => {
    await guest.post(`${captchas}/mobile/add`, { mobile: await encrypted(mobile), scene: 9 })
    const fields = { mobile: await encrypted(mobile), captchas: codeFor(mobile), unionLoginId }
    return guest.post('/membra-web/frontapi/bind/mobile/captchas/update', fields)
  }
  const first = await login('someone')
  expect(first).toMatchObject({ needBind: true, ut: '' })
  expect((await bind('made-up')).code).not.toBe('0')
  expect((await bind(first.unionLoginId)).data).toMatchObject({ isNew: true, mobile })
  expect((await bind((await login('another')).unionLoginId)).code).not.toBe('0')

  const again = await login('someone')
  expect(again).toMatchObject({ needBind: false, mobile })
  const shopper = newShopper()
  shopper.use(again.ut)
  expect((await shopper.get('/membra-web/frontapi/bind/account/list')).data).toEqual([{ oauthSourceSystem: 1 }])
  expect((await shopper.get('/membra-web/frontapi/login/log/list')).data.listObj[0].memberLoginLogs).toHaveLength(2)
  await shopper.post('/membra-web/frontapi/bind/account/delete', { unionType: 1 })
  expect((await login('someone')).needBind).toBe(true)
})

it('a new e-mail address ends the member’s other logins', async () => {
  const mobile = '13700000002'
  const [phone, tablet] = [await join(mobile), await join(mobile)]
  expect((await bindEmail(phone, mobile, 'xiaotao@lumeno.cn')).code).toBe('0')
  const info = '/crm-web/frontapi/member/info/get'
  expect([(await phone.get(info)).code, (await tablet.get(info)).statusCode]).toEqual(['0', 401])
})
