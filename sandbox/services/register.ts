import { codeScene } from '@/api/codes/member'
import { checkMakerNum, openMobile } from '../identity'
import { refuse, services } from '../service'
import { memberOf } from '../world'
import { checkCode, logIn, ownMobile, register } from './login'

const alreadyRegistered = () => refuse('该手机号已注册，请直接登录', '010124')

export default services({
  'POST /membra-web/frontapi/register/check/account/get': ({ body }) => {
    const mobile = openMobile(body.mobile)
    if (memberOf(mobile)) throw alreadyRegistered()
    checkMakerNum(body.parentMakerNum, mobile)
  },
  'POST /membra-web/frontapi/register/captchas/add': (call) => {
    const mobile = openMobile(call.body.mobile)
    checkCode(mobile, call.body.captchas, codeScene.login, codeScene.register)
    if (memberOf(mobile)) throw alreadyRegistered()
    return logIn(call, register(call, mobile), '注册', true)
  },
  'POST /membra-web/frontapi/register/operators/add': (call) => {
    const mobile = ownMobile(call)
    if (memberOf(mobile)) throw alreadyRegistered()
    const body = { ...call.body, parentMakerNum: call.body.makerNum }
    return logIn(call, register({ ...call, body }, mobile), '注册', true)
  },
})
