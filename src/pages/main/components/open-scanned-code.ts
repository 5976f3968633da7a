import type { ScanResult } from '@/kit/scan'
import { navTo } from '@/router/nav-helper'
import { mainPages } from '@/router/pages'

/** A mini-program's code opens the page that it names, with its `scene` and nothing else; any other is looked up. */
export async function openScannedCode({ errMsg, scanType, path, result }: ScanResult): Promise<void> {
  if (errMsg !== 'scanCode:ok') return
  const [page, query] = `/${path.replace(/^\//, '')}`.split('?')
  if (scanType !== 'WX_CODE' || !(await isPage(page))) return navTo('/pages/search/scan-result', { id: result })
  const scene = new URLSearchParams(query).get('scene')
  navTo(page, scene ? { scene } : {})
}

async function isPage(path: string) {
  const { morePages } = await import('@/router/more-pages')
  return [...mainPages, ...morePages].some((page) => page.path === path)
}
