import { computed } from 'vue'
import type { Id } from '@/api/types'
import { useRouter } from '@/kit/pages'

interface Entered {
  id: Id
  status: number
  title?: string
  coverImg?: string
}

/** The way into a live, or into what was filmed of it. An announced one can't be entered yet. */
export function useLiveEntry(read: () => Entered) {
  const pageName = computed(() => ({ 2: 'Livestream', 3: 'LiveBack' } as const)[read().status])
  const router = useRouter()
  return {
    pageName,
    enter() {
      const { id: liveId, title, coverImg } = read()
      if (pageName.value) void router.push({ name: pageName.value, params: { liveId }, given: { title, coverImg } })
    },
  }
}
