import { router } from '@/kit/pages'
import { scanCode } from '@/kit/scan'
import { navToPhotograph } from '@/router/picture-search'

async function scanAndOpenResult(pageType: number) {
  const { errMsg, result } = await scanCode()
  if (errMsg === 'scanCode:ok') void router.push({ name: 'SearchScanResult', params: { id: result, pageType } })
}

/** Actions of the icons in search fields, by the icon's name. */
export const searchActions: Partial<Record<string, (pageType: number) => Promise<void>>> = {
  photograph: navToPhotograph,
  scan: scanAndOpenResult,
}
