import { defineStore } from 'pinia'
import { levelInfo, type MemberLevel } from '@/api/level'
import type { LoginApiInfo } from '@/api/login-info'
import {
  favoriteCount,
  infoGet,
  type FavoriteCount,
  type UserInfo as MemberRecord,
  type UserProfile,
} from '@/api/member'
import { msgSummaryGet } from '@/api/message'
import { ShareBizType } from '@/api/codes/share'
import { myWalletDetail, type WalletSummary } from '@/api/wallet'
import type { Id } from '@/api/types'
import { router } from '@/kit/pages'
import { deviceInfoText } from '@/utils/device-info'
import { noteFailure } from '@/utils/failures'
import { formHasValue } from '@/utils/form-has-value'
import { minCache } from '@/utils/min-cache'
import { offOnlineTime } from '@/utils/online-time'
import type { RequestOptions } from '@/utils/request/min-request'
import { useAppStore } from './app'
import { useCartStore } from './cart'
import { withoutMember } from '@/store/place'

/** The member record with the figures that the mine tab shows. Without an `id` nobody is logged in. */
export interface UserInfo extends MemberRecord {
  captain: boolean
  /** Empty until they have been told. */
  favorite: Partial<FavoriteCount>
  wallet: Partial<WalletSummary>
  levelIn?: MemberLevel[]
  /** Unread messages. */
  message?: number
  /** The member's own invitation code, as a data URL. */
  qrImgBase64: string
}

/** How many orders stand behind each shortcut, by its label. */
type BadgeCount = Record<string, number | undefined>

const nobody = (): UserInfo => ({
  id: '',
  wallet: {},
  captain: false,
  favorite: {},
  qrImgBase64: '',
})

/** What the newest record leaves out is gone, such as a signature. The figures come from elsewhere. */
function renewed(held: UserInfo, member?: MemberRecord): UserInfo {
  if (!member) return held
  const { wallet, favorite, levelIn, message, qrImgBase64 } = held
  return { ...nobody(), wallet, favorite, levelIn, message, qrImgBase64, ...member }
}

/** These belong to the phone, not to the member, or don't tell whose they are. */
const keptAtLogout = ['appInfo', 'theme', 'networkType', 'unsettledDeeds'] as const

export const useLoginStore = defineStore('login', {
  state: () => ({
    /** An outside login that still has to be bound to a member. */
    unionLoginId: minCache.get('unionLoginId'),
    /** Mirrors the cache, which decides. */
    ut: minCache.get('ut'),
    isNew: true,
    oneClickLogin: true,
    mobile: '',
    loginAPiInfo: {
      inviteUserId: '',
      deviceInfo: deviceInfoText(),
      merchantId: '',
      storeId: '',
      // Whoever was invited may close the app before they register.
      agentUserId: minCache.get('loginAPiInfo')?.agentUserId ?? '',
    } as LoginApiInfo,
    userInfo: nobody(),
    /** The agreement's tick on the login pages. */
    aggrement: false,
    badgeCount: {} as BadgeCount,
  }),
  getters: {
    isLoggedIn: ({ ut }) => !!ut,
  },
  actions: {
    setReset() {
      this.userInfo = nobody()
      minCache.delete('memberId')
    },
    setUnionLoginId(id: string) {
      this.unionLoginId = id
      if (id) minCache.set('unionLoginId', id)
      else minCache.delete('unionLoginId')
    },
    setUt(token: string) {
      minCache.set('ut', token)
      this.ut = token
      this.setReset() // it may be somebody else's, who has logged in over the last one
      const cart = useCartStore()
      cart.forgetRecords()
      // The pages beneath the login have asked for the guest's.
      void cart.getCount()
      void cart.getCount2()
    },
    setIsNew(isNew: boolean) {
      this.isNew = isNew
    },
    setOneClickLogin(isOffered: boolean) {
      this.oneClickLogin = isOffered
    },
    setLoginAgreement(isAgreed: boolean) {
      this.aggrement = isAgreed
    },
    setBadgeCount(count: BadgeCount) {
      this.badgeCount = count
    },
    setLoginAPiInfo(fields: Partial<LoginApiInfo>) {
      this.loginAPiInfo = { ...this.loginAPiInfo, ...fields }
      minCache.set('loginAPiInfo', this.loginAPiInfo)
    },
    /** Some services mask the member's number: then it isn't known. */
    setMobile(mobile: Id) {
      this.mobile = String(mobile).includes('*') ? '' : String(mobile)
      minCache.set('mobile', this.mobile)
    },
    keepMember(member: UserInfo) {
      this.userInfo = member
      if (member.id) minCache.set('memberId', member.id)
      const end = (mobile: unknown) => String(mobile).slice(-4)
      // It may have been changed on another phone.
      if (member.mobile && end(member.mobile) !== end(minCache.get('mobile'))) this.setMobile(member.mobile)
    },

    /** Clears everything personal. */
    logout() {
      const kept = keptAtLogout.map((key) => [key, minCache.get(key)] as const)
      const position = minCache.get('position')
      const location = minCache.get('location')
      offOnlineTime()
      minCache.clear()
      for (const [key, value] of kept) if (value !== undefined) minCache.set(key, value)
      // An address is its member's own, also where it has become the phone's position.
      if (position) minCache.set('position', withoutMember(position))
      const place = location?.id ? position : location
      if (place) minCache.set('location', withoutMember(place))
      this.$reset()
      useAppStore().setMemberInfo({})
      useCartStore().forget()
      router.forgetTabs()
    },

    /** Never rejects. A login that the server has ended is logged out by then; a lost connection keeps it. */
    async getUserInfo(options?: RequestOptions): Promise<UserInfo | undefined> {
      const ut = (this.ut = minCache.get('ut'))
      if (!ut) return
      try {
        const { data } = await infoGet(options)
        if (minCache.get('ut') !== ut) return
        this.keepMember(renewed(this.userInfo, data))
        return this.userInfo
      } catch (error) {
        console.error('login getUserInfo', error)
      }
    },

    /** Saves the profile. */
    async setUserInfo(profile: Partial<UserProfile>): Promise<UserInfo | undefined> {
      const ut = minCache.get('ut')
      const { infoUpdate } = await import('@/api/profile')
      await infoUpdate(profile)
      if (minCache.get('ut') !== ut) return
      Object.assign(this.userInfo, profile)
      return this.getUserInfo()
    },

    async getPersonData() {
      const ut = minCache.get('ut')
      if (!ut) return
      /** A figure that can't be had stays as it was. */
      const figure = <Data>(call: Promise<{ data: Data }>) =>
        call.then(
          ({ data }) => data,
          (error) => void noteFailure('figures of the member', error),
        )
      const [member, levelIn, favorite, message, wallet] = await Promise.all([
        figure(infoGet()),
        figure(levelInfo()),
        figure(favoriteCount()),
        figure(msgSummaryGet()),
        figure(myWalletDetail({ limit: 10, page: 1 })),
      ])
      const told = formHasValue({ levelIn, wallet, favorite, message: message?.unReadMsgCount }, false)
      const userInfo: UserInfo = { ...renewed(this.userInfo, member), ...told }
      if (minCache.get('ut') !== ut) return
      this.keepMember(userInfo)
      if (userInfo.id && !userInfo.qrImgBase64)
        this.drawInvitation(userInfo.id).catch((error) => noteFailure('invitation code', error))
    },

    async drawInvitation(userId: Id) {
      const bizValue = JSON.stringify({ userId })
      const { getQrImgBase64 } = await import('@/api/distribution')
      const { data } = await getQrImgBase64({
        bizType: ShareBizType.printedInvitation,
        bizValue,
        page: 'pages/main/wx-share-page',
      })
      if (data && this.userInfo.id === userId) this.userInfo.qrImgBase64 = `data:image/gif;base64,${data}`
    },

    async getOrderCount({ source }: { source?: number } = {}) {
      const ut = minCache.get('ut')
      if (!ut) return this.setBadgeCount({})
      const { getOrderCount } = await import('@/api/my-order')
      const { data } = await getOrderCount(source)
      if (minCache.get('ut') !== ut) return
      this.setBadgeCount({
        待付款: data?.unPay,
        待发货: data?.unDelivery,
        待收货: data?.unReceive,
        待评价: data?.unEvaluate,
        '退款/售后': data?.isAfter,
      })
    },
  },
})
