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
import { assertSameUser, currentUser, isSameUser } from '@/utils/current-user'
import { deviceInfoText } from '@/utils/device-info'
import { logUnlessRefused } from '@/utils/failures'
import { formHasValue } from '@/utils/form-has-value'
import { minCache } from '@/utils/min-cache'
import { offOnlineTime } from '@/utils/online-time'
import type { RequestOptions } from '@/utils/request/min-request'
import { sendInTurn } from '@/utils/send-in-turn'
import { useAppStore } from './app'
import { useCartStore } from './cart'

/**
 * The member's record, with the figures that the tab "我的" shows. `id` is empty for guests, and until the record is
 * loaded.
 */
export interface UserInfo extends MemberRecord {
  captain: boolean
  /** Number of the member's favourites. Empty until they are loaded. */
  favorite: Partial<FavoriteCount>
  /** Balances of the member's wallet. Empty until they are loaded. */
  wallet: Partial<WalletSummary>
  levelIn?: MemberLevel[]
  /** Number of unread messages. */
  message?: number
  /** QR code by which the member invites others, as a data URL. */
  qrImgBase64: string
}

/** Number of orders for each shortcut on the tab "我的", by the shortcut's label. */
type BadgeCount = Record<string, number | undefined>

const guestInfo = (): UserInfo => ({
  id: '',
  wallet: {},
  captain: false,
  favorite: {},
  qrImgBase64: '',
})

/**
 * Returns the member's new record, with the figures of the old one, which come from other services. Fields that are
 * missing in the new record are dropped, such as a signature that was deleted.
 */
function mergeMemberRecord(earlier: UserInfo, member?: MemberRecord): UserInfo {
  if (!member) return earlier
  const { wallet, favorite, levelIn, message, qrImgBase64 } = earlier
  return { ...guestInfo(), wallet, favorite, levelIn, message, qrImgBase64, ...member }
}

/** Cache entries that a logout doesn't change. They belong to the phone, or don't show which member they are from. */
const keptAtLogout = ['appInfo', 'theme', 'networkType', 'unsettledDeeds', 'position'] as const

/** For each field of the profile, the change that was made last. */
const latestChanges: { [field in keyof UserProfile]?: Partial<UserProfile> } = {}

export const useLoginStore = defineStore('login', {
  state: () => ({
    /** Id of a login with an outside account (such as that of WeChat) that isn't linked to a member yet. */
    unionLoginId: minCache.get('unionLoginId'),
    /** Login token, as a copy of the one in the cache. If the two differ, the token in the cache is the right one. */
    ut: minCache.get('ut'),
    isNew: true,
    oneClickLogin: true,
    mobile: minCache.get('mobile') ?? '',
    loginAPiInfo: {
      inviteUserId: '',
      deviceInfo: deviceInfoText(),
      merchantId: '',
      storeId: '',
      // The inviter's id comes from the cache, since an invited shopper may close the app before they register.
      agentUserId: minCache.get('loginAPiInfo')?.agentUserId ?? '',
    } as LoginApiInfo,
    /** The member's record as the server has it. Pages use `userInfo`. */
    member: guestInfo(),
    /** Changes of the profile that are being saved. */
    profileChanges: {} as Partial<UserProfile>,
    /** Whether the agreement is ticked on the login pages. */
    aggrement: false,
    badgeCount: {} as BadgeCount,
  }),
  getters: {
    isLoggedIn: ({ ut }) => !!ut,
    /** The member's record, with the changes that are being saved. */
    userInfo: ({ member, profileChanges }): UserInfo => ({ ...member, ...profileChanges }),
  },
  actions: {
    setReset() {
      this.member = guestInfo()
      this.profileChanges = {}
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
      this.setReset() // another member may have logged in
      const cart = useCartStore()
      cart.forgetRecords()
      // Updates the badges, since the pages beneath the login have loaded those of a guest.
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
    /**
     * Stores the member's mobile number. Some services send a masked number, such as "138****8000", which counts as
     * unknown.
     */
    setMobile(mobile: Id) {
      this.mobile = String(mobile).includes('*') ? '' : String(mobile)
      minCache.set('mobile', this.mobile)
    },
    saveMember(member: UserInfo) {
      this.member = member
      if (member.id) minCache.set('memberId', member.id)
      const lastDigitsOf = (mobile: unknown) => String(mobile).slice(-4)
      // Updates the mobile number, which may have been changed on another phone. Compares only the last digits, since
      // the rest may be masked.
      if (member.mobile && lastDigitsOf(member.mobile) !== lastDigitsOf(minCache.get('mobile')))
        this.setMobile(member.mobile)
    },

    /** Logs the member out, and clears everything personal. */
    logout() {
      const keptEntries = keptAtLogout.map((key) => [key, minCache.get(key)] as const)
      const location = minCache.get('location')
      offOnlineTime()
      minCache.clear()
      for (const [key, value] of keptEntries) if (value !== undefined) minCache.set(key, value)
      // A saved address is replaced by the phone's position, which never contains the member's data.
      const place = location?.id ? minCache.get('position') : location
      if (place) minCache.set('location', place)
      this.$reset()
      useAppStore().setMemberInfo({})
      useCartStore().forgetCarts()
      router.resetTabs()
    },

    /**
     * Loads the member's record. Never rejects. If the server has ended the login, the member is logged out by then. If
     * only the connection fails, they stay logged in.
     */
    async getUserInfo(options?: RequestOptions): Promise<UserInfo | undefined> {
      const ut = (this.ut = minCache.get('ut'))
      if (!ut) return
      try {
        const { data } = await infoGet(options)
        if (minCache.get('ut') !== ut) return
        this.saveMember(mergeMemberRecord(this.member, data))
        return this.userInfo
      } catch (error) {
        console.error('login getUserInfo', error)
      }
    },

    /**
     * Saves the given fields of the member's profile. The request contains the whole profile, so it is sent after the
     * earlier changes, and includes them.
     */
    setUserInfo(change: Partial<UserProfile>): Promise<UserInfo | undefined> {
      const saving = sendInTurn('profile', async (options) => {
        const by = currentUser()
        const { infoUpdate } = await import('@/api/profile')
        if (!this.member.id) await this.getUserInfo()
        assertSameUser(by)
        const { birthday, headPicUrl, nickname, constellation, sex, signature } = this.member
        await infoUpdate({ birthday, headPicUrl, nickname, constellation, sex, signature, ...change }, options)
        if (!isSameUser(by, currentUser())) return
        Object.assign(this.member, change)
        return this.getUserInfo()
      })
      return this.showWhileSaving(change, saving)
    },

    /** Shows changes of the profile on all pages until `saving` has ended. */
    async showWhileSaving<Result>(change: Partial<UserProfile>, saving: Promise<Result>): Promise<Result> {
      const fields = Object.keys(change) as (keyof UserProfile)[]
      Object.assign(this.profileChanges, change)
      for (const field of fields) latestChanges[field] = change
      try {
        return await saving
      } finally {
        for (const field of fields) if (latestChanges[field] === change) delete this.profileChanges[field]
      }
    },

    async getPersonData() {
      const ut = minCache.get('ut')
      if (!ut) return
      /** Returns the data of a request. If the request fails, the result is `undefined`, and the old figure stays. */
      const dataUnlessFailed = <Data>(call: Promise<{ data: Data }>) =>
        call.then(
          ({ data }) => data,
          (error) => void logUnlessRefused('figures of the member', error),
        )
      const [member, levelIn, favorite, message, wallet] = await Promise.all([
        dataUnlessFailed(infoGet()),
        dataUnlessFailed(levelInfo()),
        dataUnlessFailed(favoriteCount()),
        dataUnlessFailed(msgSummaryGet()),
        dataUnlessFailed(myWalletDetail({ limit: 10, page: 1 })),
      ])
      const loadedFigures = formHasValue({ levelIn, wallet, favorite, message: message?.unReadMsgCount }, false)
      const userInfo: UserInfo = { ...mergeMemberRecord(this.member, member), ...loadedFigures }
      if (minCache.get('ut') !== ut) return
      this.saveMember(userInfo)
      if (userInfo.id && !userInfo.qrImgBase64)
        this.loadInvitationCode(userInfo.id).catch((error) => logUnlessRefused('invitation code', error))
    },

    async loadInvitationCode(userId: Id) {
      const bizValue = JSON.stringify({ userId })
      const { getQrImgBase64 } = await import('@/api/distribution')
      const { data } = await getQrImgBase64({
        bizType: ShareBizType.printedInvitation,
        bizValue,
        page: 'pages/main/wx-share-page',
      })
      if (data && this.member.id === userId) this.member.qrImgBase64 = `data:image/gif;base64,${data}`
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
