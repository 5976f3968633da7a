import * as bindApi from '@/api/bind'
import * as loginApi from '@/api/login'
import { deviceTypes, loginPlatforms, loginTypes } from '@/api/login'
import { storeForRegistration, withLoginInfo, type LoginResult } from '@/api/login-info'
import { loadCarrierLogin } from '@/kit/carrier-login'
import { hideLoading, showLoading } from '@/kit/feedback'
import { type Query, usePage, useRoute, useRouter } from '@/kit/pages'
import { getProviderUser, logInWithProvider, type Provider } from '@/kit/provider-login'
import { systemInfo } from '@/kit/system'
import { awaitsSameMember, continueAfterLogin } from '@/router/expired-login'
import { useLoginStore } from '@/store/modules/login'
import { showModal } from '@/store/modules/modal'
import { onOnlineTime } from '@/utils/online-time'
import { pause } from '@/utils/pause'
import type { ServerReply } from '@/utils/request/min-request'
import { showError } from '@/utils/failures'
import { carrierAppIds, settings } from '@/utils/settings'

/** The phone's own mobile number, with the carrier's token for a login by this number. */
export interface LocalNumber extends loginApi.OperatorToken {
  mobile: string
}

interface LoginOptions {
  /**
   * Called with the server's response. The usual steps are then left out: the shopper isn't logged in, and no page
   * opens.
   */
  success?: (result: LoginResult) => unknown
}

interface AppletLoginOptions extends LoginOptions {
  userInfo?: { avatarUrl: string; nickName: string }
  parentMakerNum?: string
  /** Called when the login has succeeded or failed. After a failure, `result` is empty. */
  ok?: (result: Partial<LoginResult>) => unknown
}

async function getProviderAccount(provider: Provider) {
  try {
    const login = await logInWithProvider(provider)
    const user = await getProviderUser(provider).catch(() => undefined)
    return { ...login.authResult, ...login, ...user }
  } catch {
    // Returns nothing if the other app has refused the login, or if the shopper has cancelled it there.
  }
}
type Account = NonNullable<Awaited<ReturnType<typeof getProviderAccount>>>

/**
 * Returns functions for the ways of logging in, such as `login_qq` with a QQ account. Each login ends in `goNext`,
 * which logs the member in or first asks for a mobile number.
 */
export function useLogin() {
  const login = useLoginStore()
  const router = useRouter()
  const route = useRoute()
  const page = usePage()
  const addLoginInfo = <T extends object>(own: T) => withLoginInfo(own, login.loginAPiInfo)

  async function goNext(result: LoginResult, { success }: LoginOptions = {}, isOther = false): Promise<void> {
    if (page?.isClosed) return // the shopper has given up this login, and another member may have logged in meanwhile
    if (success) return void (await success(result))
    if (!result.needBind) return loginSuccess(result)
    login.setUnionLoginId(result.unionLoginId!)
    const params = route.value
    await (isOther
      ? router.push({ name: 'UserBindOtherMobile', params, given: { my: true } })
      : router.push({ name: 'UserBindMobile', params }))
  }

  async function loginSuccess({ ut, isNew = false, mobile }: LoginResult): Promise<void> {
    login.setUt(ut)
    login.setIsNew(isNew)
    onOnlineTime()
    login.setMobile(mobile ?? '')
    // Waits up to 1 second for the member's data. If they come later, pages show them then. If the server had ended the
    // last login, waits up to 10 seconds, since the pages that are still open may be shown again only to the same
    // member.
    await Promise.race([loadMember(), pause(awaitsSameMember() ? 10_000 : 1000)])
    continueAfterLogin(page)
  }

  async function loadMember() {
    const member = await login.getUserInfo()
    if (member?.id || !awaitsSameMember() || !login.isLoggedIn) return
    await pause(1000)
    await loadMember()
  }

  async function completeLogin(request?: Promise<ServerReply<LoginResult>>, options?: LoginOptions, isOther?: boolean) {
    try {
      const response = await request?.catch(showError)
      if (page?.isClosed) return
      if (response) await goNext(response.data, options, isOther)
      return response?.data
    } finally {
      hideLoading()
    }
  }

  /** Logs in with an account of another app. */
  async function logInWithAccount(
    provider: Provider,
    sendLogin: (account: Account) => Promise<ServerReply<LoginResult>> | undefined,
    options?: LoginOptions,
  ) {
    showLoading('加载中...', true)
    const account = await getProviderAccount(provider)
    return completeLogin(account && !page?.isClosed ? sendLogin(account) : undefined, options)
  }

  const oneLoginInit = () => loadCarrierLogin(carrierAppIds[systemInfo.platform] ?? '')

  const accountFields = ({ userInfo, code }: Account) => ({
    headImgUrl: userInfo!.headimgurl,
    nickname: userInfo!.nickname,
    code,
    platformType: loginPlatforms.app,
  })

  return {
    goNext,
    loginSuccess,

    login_wx: (options?: LoginOptions) =>
      logInWithAccount(
        'weixin',
        ({ openid, access_token }) => loginApi.wechatApp(addLoginInfo({ openId: openid, token: access_token })),
        options,
      ),
    login_qq: (options?: LoginOptions) =>
      logInWithAccount(
        'qq',
        (account) =>
          account.userInfo && loginApi.qq(addLoginInfo({ ...accountFields(account), openId: account.openid })),
        options,
      ),
    login_wb: (options?: LoginOptions) =>
      logInWithAccount(
        'sinaweibo',
        (account) =>
          account.userInfo && loginApi.weibo(addLoginInfo({ ...accountFields(account), openId: account.uid })),
        options,
      ),
    login_IOS: () =>
      logInWithAccount('apple', ({ userInfo }) =>
        userInfo?.identityToken ? loginApi.ios(addLoginInfo({ identityToken: userInfo.identityToken })) : undefined,
      ),

    /** Returns the ways of logging in that the back end offers. */
    async getLoginList() {
      const deviceType = systemInfo.platform === 'ios' ? deviceTypes.ios : deviceTypes.android
      const { data } = await loginApi.type({ deviceType })
      login.setOneClickLogin(data.some(({ type }) => type === loginTypes.carrier))
      return data
    },

    oneLoginInit,
    /** Returns the phone's own number, or `undefined` if the carrier or the back end doesn't offer a login by it. */
    async getNumberOfThisPhone(): Promise<LocalNumber | undefined> {
      const carrier = login.oneClickLogin && (await oneLoginInit())
      if (!carrier) return
      try {
        const { accessCode, operatorType } = await carrier.getAccessCode()
        const appType = systemInfo.platform === 'ios' ? 'iOS' : 'Android'
        const token = { accessCode, operatorType, appType } as const
        const { data } = await loginApi.operatorsMobileGet(token)
        return data?.mobile ? { ...token, mobile: data.mobile } : undefined
      } catch {
        // Returns `undefined`, and the shopper enters a number instead.
      }
    },

    // This app doesn't call the functions below. They are for the retailer's mini-program and web builds.
    async weiXin_login(options: AppletLoginOptions) {
      const { userInfo, parentMakerNum, ok } = options
      const own = { appId: settings.appletAppId, headImgUrl: userInfo?.avatarUrl, nickname: userInfo?.nickName }
      const result = await logInWithAccount(
        'weixin',
        ({ code, iv = '', encryptedData = '' }) =>
          loginApi.wechatApplet({ ...addLoginInfo({ ...own, code, iv, encryptedData }), parentMakerNum }),
        options,
      )
      ok?.(result ?? {})
    },
    async getWechatMobile({ detail: { code } }: { detail: { code?: string } }) {
      if (!code) return showModal({ title: '提示', content: '绑定失败,请尝试升级到微信最新版本。' })
      const unionLoginId = login.unionLoginId ?? ''
      await logInWithAccount('weixin', ({ iv = '', encryptedData = '' }) =>
        bindApi.mobileWechat({ ...addLoginInfo({ code, encryptedData, iv, unionLoginId }), ...storeForRegistration() }),
      )
    },
    h5WeixinLogin: (fields: Query, options?: LoginOptions) =>
      completeLogin(loginApi.wechat(addLoginInfo(fields)), options),
    h5QQLogin: (code: string, options?: LoginOptions) =>
      completeLogin(
        loginApi.qq(addLoginInfo({ openId: '', code, platformType: loginPlatforms.phoneBrowser })),
        options,
        true,
      ),
    h5AppleLogin: (code: string) => completeLogin(loginApi.IosH5(addLoginInfo({ code }))),
    h5WeiboLogin() {},
  }
}
