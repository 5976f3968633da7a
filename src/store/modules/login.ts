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
import { assertSameUser, currentUser } from '@/utils/current-user'
import { deviceInfoText } from '@/utils/device-info'
import { logUnlessRefused } from '@/utils/failures'
import { minCache } from '@/utils/min-cache'
import { offOnlineTime } from '@/utils/online-time'
import type { RequestOptions } from '@/utils/request/min-request'
import { loadAfterChanges, sendInTurn } from '@/utils/send-in-turn'
import { useAppStore } from './app'
import { useCartStore } from './cart'

/** Figures of the tab "我的", which come from several services. Each is missing or empty until it is loaded. */
interface MemberFigures {
  favorite: Partial<FavoriteCount>
  wallet: Partial<WalletSummary>
  levelIn?: MemberLevel[]
  /** Number of unread messages. */
  message?: number
  /** QR code by which the member invites others, as a data URL. */
  qrImgBase64: string
}

/** The member's record, with the figures. `id` is empty for guests, and until the record is loaded. */
export interface UserInfo extends MemberRecord, MemberFigures {
  captain: boolean
}

/** Number of orders for each shortcut on the tab "我的", by the shortcut's label. */
type BadgeCount = Record<string, number | undefined>

const guest = (): MemberRecord => ({ id: '', captain: false })
const noFigures = (): MemberFigures => ({ wallet: {}, favorite: {}, qrImgBase64: '' })

/** Cache entries that a logout doesn't change. They belong to the phone, or don't show which member they are from. */
const keptAtLogout = ['appInfo', 'theme', 'networkType', 'unsettledDeeds', 'position'] as const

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
    member: guest(),
    /** Changes of the profile that are being saved. The latest is the last. */
    profileChanges: new Set<Partial<UserProfile>>(),
    figures: noFigures(),
    /** Whether the agreement is ticked on the login pages. */
    aggrement: false,
    badgeCount: {} as BadgeCount,
  }),
  getters: {
    isLoggedIn: ({ ut }) => !!ut,
    /** The member's record and figures, with the changes that are being saved. */
    userInfo: ({ member, profileChanges, figures }): UserInfo => Object.assign({}, member, ...profileChanges, figures),
  },
  actions: {
    setReset() {
      this.member = guest()
      this.profileChanges = new Set()
      this.figures = noFigures()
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
    saveMember(member: MemberRecord) {
      this.member = { ...guest(), ...member }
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
        const { data } = await loadAfterChanges('profile', () => infoGet(options))
        if (minCache.get('ut') !== ut) return
        this.saveMember(data)
        return this.userInfo
      } catch (error) {
        console.error('login getUserInfo', error)
      }
    },

    /**
     * Saves the given fields of the member's profile, which all pages show at once. The request contains the whole
     * profile, as the earlier changes have left it. `headPicUrl` is the local address of a new picture.
     */
    async setUserInfo(change: Partial<UserProfile>): Promise<UserInfo | undefined> {
      this.profileChanges.add(change)
      try {
        await sendInTurn('profile', async (options) => {
          const by = currentUser()
          const { infoUpdate, uploadAvatar } = await import('@/api/profile')
          const saved = { ...change }
          if (saved.headPicUrl) saved.headPicUrl = await uploadAvatar(saved.headPicUrl, options)
          const loaded = this.member.id ? undefined : await infoGet(options)
          assertSameUser(by)
          if (loaded) this.saveMember(loaded.data)
          const { member } = this
          const { birthday, headPicUrl, nickname, constellation, sex, signature } = member
          await infoUpdate({ birthday, headPicUrl, nickname, constellation, sex, signature, ...saved }, options)
          Object.assign(member, saved)
        })
      } finally {
        this.profileChanges.delete(change)
      }
      return this.getUserInfo()
    },

    /**
     * Loads the member's record and figures. Each of them is shown when it arrives. If a request fails, the old figure
     * stays.
     */
    async getPersonData() {
      if (!minCache.get('ut')) return
      this.figures = { ...this.figures }
      const { figures } = this // a late response to an earlier call changes only the object of that call
      const load = <Name extends keyof MemberFigures>(name: Name, request: Promise<{ data: MemberFigures[Name] }>) =>
        request.then(
          ({ data }) => void (figures[name] = data),
          (error) => logUnlessRefused('figures of the member', error),
        )
      await Promise.all([
        this.getUserInfo().then(() => void this.loadInvitationCode()),
        load('levelIn', levelInfo()),
        load('favorite', favoriteCount()),
        load('wallet', myWalletDetail({ limit: 10, page: 1 })),
        load(
          'message',
          msgSummaryGet().then(({ data }) => ({ data: data.unReadMsgCount })),
        ),
      ])
    },

    async loadInvitationCode() {
      const { id: userId } = this.member
      if (!userId || this.figures.qrImgBase64) return
      try {
        const { getQrImgBase64 } = await import('@/api/distribution')
        const { data } = await getQrImgBase64({
          bizType: ShareBizType.printedInvitation,
          bizValue: JSON.stringify({ userId }),
          page: 'pages/main/wx-share-page',
        })
        if (data && this.member.id === userId) this.figures.qrImgBase64 = `data:image/gif;base64,${data}`
      } catch (error) {
        logUnlessRefused('invitation code', error)
      }
    },

    async getOrderCount({ source }: { source?: number } = {}) {
      if (!minCache.get('ut')) return this.setBadgeCount({})
      this.setBadgeCount({ ...this.badgeCount })
      const { badgeCount } = this // a late response to an earlier call changes only the object of that call
      const { getOrderCount } = await import('@/api/my-order')
      const { data } = await getOrderCount(source)
      Object.assign(badgeCount, {
        待付款: data?.unPay,
        待发货: data?.unDelivery,
        待收货: data?.unReceive,
        待评价: data?.unEvaluate,
        '退款/售后': data?.isAfter,
      })
    },
  },
})
