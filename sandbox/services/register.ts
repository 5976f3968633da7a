/*
 * Checks mobile numbers before sign-up and registers members, either with a captcha or through a
 * SIM card check. Each handler first obtains the mobile number and refuses it if a member already
 * has it. The two that register then pass the new member straight to `logIn`, so no separate login
 * follows.
 */
import { codeScene } from '@/api/codes/member'
import { validMakerNum, decryptMobile } from '../identity'
import { refuse, defineServices } from '../service'
import { memberByMobile } from '../world'
import { consumeCodeOrRefuse, logIn, verifiedSimCardMobile, registerMember } from './login'

const refuseRegisteredMobile = () => refuse('该手机号已注册，请直接登录', '010124')

export default defineServices({
  'POST /membra-web/frontapi/register/check/account/get': ({ body }) => {
    const mobile = decryptMobile(body.mobile)
    if (memberByMobile(mobile)) throw refuseRegisteredMobile()
    validMakerNum(body.parentMakerNum, mobile)
  },
  'POST /membra-web/frontapi/register/captchas/add': (call) => {
    const mobile = decryptMobile(call.body.mobile)
    consumeCodeOrRefuse(mobile, call.body.captchas, codeScene.login, codeScene.register)
    if (memberByMobile(mobile)) throw refuseRegisteredMobile()
    return logIn(call, registerMember(call, mobile), '注册', true)
  },
  'POST /membra-web/frontapi/register/operators/add': (call) => {
    const mobile = verifiedSimCardMobile(call)
    if (memberByMobile(mobile)) throw refuseRegisteredMobile()
    // `registerMember` gets the maker's number as `parentMakerNum`, but this request sends it as
    // `makerNum`. The copy leaves `call.body` unchanged for `logIn`.
    const body = { ...call.body, parentMakerNum: call.body.makerNum }
    return logIn(call, registerMember({ ...call, body }, mobile), '注册', true)
  },
})
