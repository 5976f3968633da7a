import { computed } from 'vue'
import type { LiveShow } from '@/api/live-room'
import type { ShownRecord } from '@/hooks'
import { useRouter } from '@/kit/pages'

/** What a live and its replay have in common: perhaps there is none, and the way out. */
export function useLivePage(live: ShownRecord<LiveShow>) {
  /** While it is asked for again, too. */
  const isMissing = computed((wasMissing?: boolean) => !live.data && (live.state !== 'loading' || !!wasMissing))

  const router = useRouter()
  const close = () => router.pressBack() || router.pushTab('Index')
  return { isMissing, close }
}
