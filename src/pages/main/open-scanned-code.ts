import type { ScanResult } from '@/kit/scan'
import { router } from '@/kit/pages'
import { navTo } from '@/router/nav-helper'
import { findAppPage } from '@/router/open-url'
import { mainPages } from '@/router/pages'

/**
 * Opens the page to which a scanned code leads:
 * - The code may be a link to a page of this app.
 * - A mini-program's code names a page, which gets `scene` as its only parameter.
 * - Any other code is looked up by the server.
 */
export async function openScannedCode({ errMsg, scanType, path, result }: ScanResult): Promise<void> {
  if (errMsg !== 'scanCode:ok') return
  // Recognises links to the app's pages. Codes on the shop's own posters are such links, so that any camera app can
  // open them.
  const ownTarget = findAppPage(result)
  if (ownTarget) return void router.push(ownTarget)
  const [page, query] = `/${path.replace(/^\//, '')}`.split('?')
  if (scanType !== 'WX_CODE' || !(await isPagePath(page))) return navTo('/pages/search/scan-result', { id: result })
  const scene = new URLSearchParams(query).get('scene')
  navTo(page, scene ? { scene } : {})
}

async function isPagePath(path: string) {
  const { morePages } = await import('@/router/more-pages')
  return [...mainPages, ...morePages].some((page) => page.path === path)
}
