import { getMoudleInfo } from '@/api/cms'
import { useAction } from '@/hooks'
import { useRouter } from '@/kit/pages'
import { minCache } from '@/utils/min-cache'

/** Sends the player to look around the shop. The page that they come to counts the seconds and claims the reward. */
export function useBrowseTask(fromKey: 'chickenGameConfig' | 'waterGameConfig') {
  const router = useRouter()
  const { run: toLiulan } = useAction(async () => {
    const { data } = await getMoudleInfo({ key: fromKey })
    const [mode, pageId, resetTime] = String(data ?? '').split(',')
    if (Number(mode) === 1) {
      minCache.set('cacheTime', resetTime ?? '')
      minCache.set('fromKey', fromKey)
      router.back()
    } else if (Number(mode) === 2)
      await router.push({ name: 'ExampleMarketing', params: { type: 2, pageId, resetTime, fromKey } })
  })
  return { toLiulan }
}
