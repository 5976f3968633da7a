import type { ScanResult } from '@/kit/scan'
import { router } from '@/kit/pages'
import { navTo } from '@/router/nav-helper'
import { ownPage } from '@/router/open-address'
import { mainPages } from '@/router/pages'

/** A mini-program's code opens the page that it names, with its `scene` and nothing else; what isn't ours is looked up. */
export async function openScannedCode({ errMsg, scanType, path, result }: ScanResult): Promise<void> {
  if (errMsg !== 'scanCode:ok') return
  // The codes on our posters are links to the shop, so that any camera can open them.
  const own = ownPage(result)
  if (own) return void router.push(own)
  const [page, query] = `/${path.replace(/^\//, '')}`.split('?')
  if (scanType !== 'WX_CODE' || !(await isPage(page))) return navTo('/pages/search/scan-result', { id: result })
  const scene = new URLSearchParams(query).get('scene')
  navTo(page, scene ? { scene } : {})
}

async function isPage(path: string) {
  const { morePages } = await import('@/router/more-pages')
  return [...mainPages, ...morePages].some((page) => page.path === path)
}
