import { defineStore } from 'pinia'
import { getAppInfo } from '@/api/app'
import { isSingleStore } from '@/store/shop'
import { minCache } from '@/utils/min-cache'
import { userBehaviorTrackAjax, type TrackEvent } from '@/utils/track'

/**
 * Data about the member that the tab "我的" shows: the level, and whether the member is a gold maker. Empty for guests.
 */
export interface MemberInfo {
  memberLevelName?: string
  makerFlagStr?: string
  [field: string]: unknown
}

/** Invitation to a neighbours' purchase. */
export interface GroupPopupInfo {
  hermesId?: string | number
  groupCode?: string
  userId?: string | number
}

export const useAppStore = defineStore('app', {
  state: () => ({
    /**
     * The retailer's settings. When the app runs for the first time, they arrive after the first pages have opened.
     * These pages then update themselves.
     */
    appInfo: minCache.get('appInfo'),
    nightMode: false,
    memberInfo: {} as MemberInfo,
    groupPopupInfo: {} as GroupPopupInfo,
    /** Whether the invitation to a neighbours' purchase still has to be shown on the home page. */
    groupShow: false,
  }),
  getters: {
    /** Whether the app shows a single store instead of the whole mall. */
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
    /** Loads the retailer's settings. If that fails, the settings in the cache stay. */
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
