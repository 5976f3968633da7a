import * as bindApi from '@/api/bind'
import * as loginApi from '@/api/login'
import { storeForRegister, withLoginInfo, type LoginResult } from '@/api/login-info'
import { loadCarrierLogin } from '@/kit/carrier-login'
import { hideLoading, showLoading } from '@/kit/feedback'
import { type Page, type PageName, type Query, router as pageStack, usePage, useRoute, useRouter } from '@/kit/pages'
import { getProviderUser, loginWith, type Provider } from '@/kit/provider-login'
import { systemInfo } from '@/kit/system'
import { useLoginStore } from '@/store/modules/login'
import { showModal } from '@/store/modules/modal'
import { onOnlineTime } from '@/utils/online-time'
import { pause } from '@/utils/pause'
import { guidActivityPlatform } from '@/utils/platform'
import type { ServerReply } from '@/utils/request/min-request'
import { quietly } from '@/utils/request/quietly'
import { tellFailure } from '@/utils/failures'
import { carrierAppIds, settings } from '@/utils/settings'

/** The phone's own number with what lets a member log in by it. */
export interface LocalNumber extends loginApi.OperatorToken {
  mobile: string
}

interface LoginOptions {
  /** Takes the result instead: nobody is logged in, and no page opens. */
  success?: (result: LoginResult) => unknown
}

interface AppletLoginOptions extends LoginOptions {
  userInfo?: { avatarUrl: string; nickName: string }
  parentMakerNum?: string
  /** Hears of the end in any case; after a failure the record is empty. */
  ok?: (result: Partial<LoginResult>) => unknown
}

const carrierType = 10
/** Once the shopper is logged in, no way leads back to these. */
const loginPages = /^User(Login|Verification|Registration|OtherRegistration|Bind|Password|Auth|SetSuccess)/

const isLoginPage = ({ record }: Page) => loginPages.test(record.name)

/** What the login was asked for. Not every page on the way hands it on, but the login page beneath still knows it. */
function wantedPage() {
  for (const { route } of pageStack.pages.filter(isLoginPage).reverse()) {
    const { redirect, ...params } = route.value.query
    if (redirect && !loginPages.test(redirect)) return { name: redirect as PageName, params }
  }
}

/** It opens anew, as the member sees it. */
const isAskedFor = ({ route }: Page, target?: { name: PageName; params: Query }) =>
  route.value.name === target?.name && JSON.stringify(route.value.query) === JSON.stringify(target.params)

async function providerLogin(provider: Provider) {
  try {
    const login = await loginWith(provider)
    const user = await getProviderUser(provider).catch(() => undefined)
    return { ...login.authResult, ...login, ...user }
  } catch {
    // Refused over there: everything stays as it is.
  }
}
type Account = NonNullable<Awaited<ReturnType<typeof providerLogin>>>

/** Every way of logging in ends here: in `goNext`. */
export function useLogin() {
  const login = useLoginStore()
  const router = useRouter()
  const route = useRoute()
  const page = usePage()
  const withInfo = <T extends object>(own: T) => withLoginInfo(own, login.loginAPiInfo)

  async function goNext(result: LoginResult, { success }: LoginOptions = {}, isOther = false): Promise<void> {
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
    if (mobile) login.setMobile(mobile)
    const asked = login.getUserInfo(quietly).then((member) => {
      if (!mobile && member?.mobile) login.setMobile(member.mobile)
    })
    await Promise.race([asked, pause(1000)]) // the pages follow when it comes later
    leave(login.resume())
  }

  /** Whoever typed or chose something finds it again; another member than the one whose login had ended never does. */
  function leave(isAnother: boolean) {
    const target = wantedPage()
    // A shopper who has gone elsewhere meanwhile stays there.
    const isElsewhere = !page?.isTop.value && !isLoginPage(pageStack.pages.at(-1)!)
    const isRenewal = pageStack.pages.some(({ given }) => given.isRenewal)
    const waits = (beneath: Page) => !isAnother && (beneath.isFilled.value || isRenewal)
    if (isAnother) pageStack.closeBeneath(() => true)
    if (isElsewhere) return
    pageStack.closeBeneath((beneath) => isLoginPage(beneath) || (isAskedFor(beneath, target) && !waits(beneath)))
    const below = pageStack.pages.at(-2)
    if (below && waits(below) && isAskedFor(below, target)) pageStack.back()
    else if (target) void (isAnother ? pageStack.replaceAll(target) : pageStack.replace(target))
    else if (isAnother) void pageStack.pushTab('Index')
    else pageStack.back()
  }

  async function finish(asked?: Promise<ServerReply<LoginResult>>, options?: LoginOptions, isOther?: boolean) {
    const reply = await asked?.catch(tellFailure)
    if (reply) await goNext(reply.data, options, isOther)
    hideLoading()
    return reply?.data
  }

  /** Logs in by an account of another app. */
  async function logInBy(
    provider: Provider,
    ask: (account: Account) => Promise<ServerReply<LoginResult>> | undefined,
    options?: LoginOptions,
  ) {
    showLoading('加载中...', true)
    const account = await providerLogin(provider)
    return finish(account && ask(account), options)
  }

  const oneLoginInit = () => loadCarrierLogin(carrierAppIds[systemInfo.platform] ?? '')

  const accountFields = ({ userInfo, code }: Account) => ({
    headImgUrl: userInfo!.headimgurl,
    nickname: userInfo!.nickname,
    code,
    platformType: guidActivityPlatform,
  })

  return {
    goNext,
    loginSuccess,

    login_wx: (options?: LoginOptions) =>
      logInBy(
        'weixin',
        ({ openid, access_token }) => loginApi.wechatApp(withInfo({ openId: openid, token: access_token })),
        options,
      ),
    login_qq: (options?: LoginOptions) =>
      logInBy(
        'qq',
        (account) => account.userInfo && loginApi.qq(withInfo({ ...accountFields(account), openId: account.openid })),
        options,
      ),
    login_wb: (options?: LoginOptions) =>
      logInBy(
        'sinaweibo',
        (account) => account.userInfo && loginApi.weibo(withInfo({ ...accountFields(account), openId: account.uid })),
        options,
      ),
    login_IOS: () =>
      logInBy('apple', ({ userInfo }) =>
        userInfo?.identityToken ? loginApi.ios(withInfo({ identityToken: userInfo.identityToken })) : undefined,
      ),

    /** The ways of logging in that the back end offers. */
    async getLoginList() {
      const deviceType = systemInfo.platform === 'ios' ? 2 : 1
      const { data } = await loginApi.type({ deviceType })
      login.setOneClickLogin(data.some(({ type }) => type === carrierType))
      return data
    },

    oneLoginInit,
    /** Nothing where the carrier or the back end doesn't offer the login by the phone's own number. */
    async getLocalNumber(): Promise<LocalNumber | undefined> {
      const carrier = login.oneClickLogin && (await oneLoginInit())
      if (!carrier) return
      try {
        const { accessCode, operatorType } = await carrier.getAccessCode()
        const token = { accessCode, operatorType, appType: systemInfo.platform === 'ios' ? 'iOS' : 'Android' }
        const { data } = await loginApi.operatorsMobileGet(token)
        return data?.mobile ? { ...token, mobile: data.mobile } : undefined
      } catch {
        // The shopper types a number then.
      }
    },

    // The retailer's mini-program and web builds log in by these.
    async weiXin_login(options: AppletLoginOptions) {
      const { userInfo, parentMakerNum, ok } = options
      const own = { appId: settings.appletAppId, headImgUrl: userInfo?.avatarUrl, nickname: userInfo?.nickName }
      const result = await logInBy(
        'weixin',
        ({ code, iv = '', encryptedData = '' }) =>
          loginApi.wechatApplet({ ...withInfo({ ...own, code, iv, encryptedData }), parentMakerNum }),
        options,
      )
      ok?.(result ?? {})
    },
    async getWechatMobile({ detail: { code } }: { detail: { code?: string } }) {
      if (!code) return showModal({ title: '提示', content: '绑定失败,请尝试升级到微信最新版本。' })
      const unionLoginId = login.unionLoginId ?? ''
      await logInBy('weixin', ({ iv = '', encryptedData = '' }) =>
        bindApi.mobileWechat({ ...withInfo({ code, encryptedData, iv, unionLoginId }), ...storeForRegister() }),
      )
    },
    h5WeixinLogin: (fields: Query, options?: LoginOptions) => finish(loginApi.wechat(withInfo(fields)), options),
    h5QQLogin: (code: string, options?: LoginOptions) =>
      finish(loginApi.qq(withInfo({ openId: '', code, platformType: 3 })), options, true),
    h5AppleLogin: (code: string) => finish(loginApi.IosH5(withInfo({ code }))),
    h5WeiboLogin() {},
  }
}
