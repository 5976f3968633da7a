import { openInBrowser } from '@/kit/apps'
import { showToast } from '@/kit/feedback'
import { apiBaseUrl } from './settings'

/**
 * Opens a document in the phone's browser, which doesn't have the app's login. Files on other servers are accepted only
 * with https.
 */
export function openFile(url: string): void {
  const address = URL.canParse(url, apiBaseUrl) && new URL(url, apiBaseUrl)
  if (address && (address.protocol === 'https:' || address.origin === new URL(apiBaseUrl).origin))
    openInBrowser(address.href)
  else showToast({ title: '打开失败，请稍后重试' })
}
