import { computed } from 'vue'
import type { LiveInfo } from '@/api/live-room'
import type { ShownRecord } from '@/hooks'
import { onHide, onShow, useRouter } from '@/kit/pages'
import { showNightBars } from '@/kit/system-bars'
import { useAppStore } from '@/store/modules/app'

/** What a live and its replay have in common: a dark page, and the way out of it. */
export function useLivePage(live: ShownRecord<LiveInfo>) {
  const app = useAppStore()
  onShow(() => showNightBars(true).catch(console.error))
  onHide(() => showNightBars(app.nightMode).catch(console.error))

  /** While it is asked for again, too. */
  const isMissing = computed((wasMissing?: boolean) => !live.data && (live.state !== 'loading' || !!wasMissing))

  const router = useRouter()
  const close = () => router.pressBack() || router.pushTab('Index')
  return { isMissing, close }
}
