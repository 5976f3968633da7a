import { getMoudleInfo } from '@/api/cms'
import { CmsPageType } from '@/api/codes/page'
import { browseTaskPages } from '@/api/game'
import { useRouter } from '@/kit/pages'
import { minCache } from '@/utils/min-cache'

/**
 * Returns an action that leads the player to the page to visit for a reward: a marketing page or the home page. The
 * visited page counts the seconds and claims the reward.
 */
export function useBrowseTask(fromKey: 'chickenGameConfig' | 'waterGameConfig') {
  const router = useRouter()
  async function toLiulan() {
    const { data } = await getMoudleInfo({ key: fromKey })
    const [pageKind, pageId, resetTime] = String(data ?? '').split(',')
    if (Number(pageKind) === browseTaskPages.home) {
      minCache.set('cacheTime', resetTime ?? '')
      minCache.set('fromKey', fromKey)
      router.back()
    } else if (Number(pageKind) === browseTaskPages.marketingPage)
      await router.push({
        name: 'ExampleMarketing',
        params: { type: CmsPageType.marketing, pageId, resetTime, fromKey },
      })
  }
  return { toLiulan }
}
