import type { ScanResult } from '@/kit/scan'
import { navTo } from '@/router/nav-helper'
import { mainPages } from '@/router/pages'
import { apiBaseUrl } from '@/utils/settings'

/** A code of ours opens the page that it names, with its `scene` and nothing else; any other is looked up. */
export async function openScannedCode({ errMsg, scanType, path, result }: ScanResult): Promise<void> {
  if (errMsg !== 'scanCode:ok') return
  const shareCode = shareCodeOf(result)
  if (shareCode) return navTo('/pages/main/wx-share-page', { scene: shareCode })
  const [page, query] = `/${path.replace(/^\//, '')}`.split('?')
  if (scanType !== 'WX_CODE' || !(await isPage(page))) return navTo('/pages/search/scan-result', { id: result })
  const scene = new URLSearchParams(query).get('scene')
  navTo(page, scene ? { scene } : {})
}

/** The codes on our posters are links to the shop, so that any camera can open them. */
function shareCodeOf(text: string) {
  const home = `${new URL(apiBaseUrl).origin}/?`
  return text.startsWith(home) ? new URL(text).searchParams.get('shareCode') : null
}

async function isPage(path: string) {
  const { morePages } = await import('@/router/more-pages')
  return [...mainPages, ...morePages].some((page) => page.path === path)
}
