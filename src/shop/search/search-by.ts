import { router } from '@/kit/pages'
import { scanCode } from '@/kit/scan'
import { navToPhotograph } from '@/router/picture-search'

async function scan(pageType: number) {
  const { errMsg, result } = await scanCode()
  if (errMsg === 'scanCode:ok') void router.push({ name: 'SearchScanResult', params: { id: result, pageType } })
}

/** What the icons of these names do in every search bar. */
export const searchBy: Partial<Record<string, (pageType: number) => Promise<void>>> = {
  photograph: navToPhotograph,
  scan,
}
