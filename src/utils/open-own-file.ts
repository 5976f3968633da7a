import { openInBrowser } from '@/kit/apps'
import { showToast } from '@/kit/feedback'
import { apiBaseUrl } from './settings'

/** Opens a document in the phone's viewer. Only the shop's own files: an address of the server could name any other. */
export function openOwnFile(url: string): void {
  if (URL.canParse(url, apiBaseUrl) && new URL(url, apiBaseUrl).origin === new URL(apiBaseUrl).origin)
    openInBrowser(new URL(url, apiBaseUrl).href)
  else showToast({ title: '打开失败，请稍后重试' })
}
