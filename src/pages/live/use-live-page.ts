import { computed } from 'vue'
import type { LiveShow } from '@/api/live-room'
import type { ShownRecord } from '@/hooks'
import { useRouter } from '@/kit/pages'

/** Logic that live rooms and replays share: whether the live stream is missing, and how its page is closed. */
export function useLivePage(live: ShownRecord<LiveShow>) {
  /**
   * Whether the live stream doesn't exist or couldn't be loaded. The value stays `true` during another attempt to load
   * the stream.
   */
  const isMissing = computed((wasMissing?: boolean) => !live.data && (live.state !== 'loading' || !!wasMissing))

  const router = useRouter()
  const close = () => router.pressBack() || router.pushTab('Index')
  return { isMissing, close }
}
