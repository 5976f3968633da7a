import { computed } from 'vue'
import { systemInfo } from '@/kit/system'

/** The navigation bar with the status bar above it, in px. */
export const useNavbarHeight = (): number => (systemInfo.platform === 'ios' ? 44 : 48) + systemInfo.statusBarHeight

/** Keeps a block clear of the status bar. */
export const useBatteryStyle = () => ({
  getBatteryHeight: computed(() => ({ marginTop: `${systemInfo.statusBarHeight}px` })),
})

/** Where buttons start that lie over a picture at the top of a page, in px. */
export const useWxBtnTop = (): number => (systemInfo.statusBarHeight || 32) + 10
