import { computed } from 'vue'
import { systemInfo } from '@/kit/system'

/** Returns the height in px of the navigation bar, including the status bar above it. */
export const useNavbarHeight = (): number => (systemInfo.platform === 'ios' ? 44 : 48) + systemInfo.statusBarHeight

/** Returns a margin that keeps a block below the status bar. */
export const useBatteryStyle = () => ({
  getBatteryHeight: computed(() => ({ marginTop: `${systemInfo.statusBarHeight}px` })),
})

/** Returns the distance in px from the top of the screen at which buttons over a picture begin. */
export const useWxBtnTop = (): number => (systemInfo.statusBarHeight || 32) + 10
