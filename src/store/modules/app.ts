import { defineStore } from 'pinia'
import { getAppInfo } from '@/api/app'
import { isSingleStore } from '@/store/shop'
import { minCache } from '@/utils/min-cache'
import { userBehaviorTrackAjax, type TrackEvent } from '@/utils/track'

/** What the mine tab knows of the member's level; empty for a guest. */
export interface MemberInfo {
  memberLevelName?: string
  makerFlagStr?: string
  [field: string]: unknown
}

/** An invitation to a community group purchase. */
export interface GroupPopupInfo {
  hermesId?: string | number
  groupCode?: string
  userId?: string | number
}

export const useAppStore = defineStore('app', {
  state: () => ({
    /** The retailer's settings. On the first run they come when pages are open already, which follow them. */
    appInfo: minCache.get('appInfo'),
    nightMode: false,
    memberInfo: {} as MemberInfo,
    groupPopupInfo: {} as GroupPopupInfo,
    /** An invitation waits for the home page to show it. */
    groupShow: false,
  }),
  getters: {
    /** The app shows one store instead of a whole market. */
    isSingleStore: ({ appInfo }) => isSingleStore(appInfo),
  },
  actions: {
    setAppNightMode(isNight: boolean) {
      this.nightMode = isNight
      minCache.set('theme', isNight)
    },
    setMemberInfo(info: MemberInfo) {
      this.memberInfo = info
    },
    setGroupPopupInfo(info: GroupPopupInfo) {
      this.groupPopupInfo = info
      this.groupShow = true
    },
    setCloseGroupPopup(isShown: boolean) {
      this.groupShow = isShown
    },
    /** Fetches the retailer's settings. A failure keeps those that the cache holds. */
    async getAppBaseInfo() {
      const { data } = await getAppInfo()
      if (!data) return
      minCache.set('appInfo', data)
      this.appInfo = data
    },
    async userBehaviorTrack(event: Partial<TrackEvent>) {
      userBehaviorTrackAjax(event)
    },
  },
})
